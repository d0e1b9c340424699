const pinyinCollator = new Intl.Collator('zh-Hans-CN-u-co-pinyin')

/**
 * These characters have two pronunciations. The collator uses the wrong one for city names that begin with them, so
 * replace them with characters that only have the right pronunciation.
 */
const homophones: Record<string, string> = { 重: '虫', 长: '肠', 厦: '下' }

/** Replaces the first character of a name if the collator would sort the name by the wrong pronunciation. */
const correctPronunciation = (name: string) => name.replace(/^./u, (character) => homophones[character] ?? character)

/** The first Chinese character in pinyin order for each letter, from Z to A. No syllable begins with I, U or V. */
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
export function compareByPinyin(a: string, b: string) {
  return pinyinCollator.compare(correctPronunciation(a), correctPronunciation(b))
}

/** Returns the first letter of a name, in pinyin if the name is Chinese. Returns "#" for digits and symbols. */
export function getPinyinInitial(name: string) {
  const isLatin = /^[a-z]/i.test(name)
  if (isLatin) return name[0]!.toUpperCase()
  const isChinese = /^\p{Script=Han}/u.test(name)
  if (!isChinese) return '#'
  // `firstCharacters` runs from Z to A, so the first character that doesn't sort after the name has the same initial.
  const match = firstCharacters.find(([, character]) => compareByPinyin(character, name) <= 0)
  return match ? match[0] : '#'
}
