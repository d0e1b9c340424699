const pinyinCollator = new Intl.Collator('zh-Hans-CN-u-co-pinyin')

/**
 * The collator knows only one pronunciation of each character. At the beginning of a city name, these characters have
 * another one, so replace them with a character that sounds the same.
 */
const homophones: Record<string, string> = { 重: '虫', 长: '肠', 厦: '下' }
const toSortableName = (name: string) => name.replace(/^./u, (character) => homophones[character] ?? character)

/** The first character of each letter in pinyin order, from Z to A. No syllable begins with I, U or V. */
const firstCharacters = Object.entries({
  A: '阿',
  B: '八',
  C: '擦',
  D: '搭',
  E: '讹',
  F: '发',
  G: '旮',
  H: '哈',
  J: '讥',
  K: '咔',
  L: '垃',
  M: '妈',
  N: '拿',
  O: '噢',
  P: '趴',
  Q: '七',
  R: '然',
  S: '仨',
  T: '他',
  W: '挖',
  X: '夕',
  Y: '丫',
  Z: '匝',
}).reverse()

/** Compares two Chinese names by pronunciation, for sorting. */
export const comparePinyin = (a: string, b: string) => pinyinCollator.compare(toSortableName(a), toSortableName(b))

/** Returns the first letter of a Chinese name in pinyin, or "#" if the name begins with a digit or symbol. */
export function getPinyinInitial(name: string) {
  if (/^[a-z]/i.test(name)) return name[0]!.toUpperCase()
  if (!/^\p{Script=Han}/u.test(name)) return '#'
  const sortableName = toSortableName(name)
  const match = firstCharacters.find(([, character]) => pinyinCollator.compare(character, sortableName) <= 0)
  return match?.[0] ?? '#'
}
