const pinyin = new Intl.Collator('zh-Hans-CN-u-co-pinyin')

/** Sorting knows one reading of each character. In names of cities these have the other one. */
const readAs: Record<string, string> = { 重: '虫', 长: '肠', 厦: '下' }
const read = (name: string) => name.replace(/^./u, (sign) => readAs[sign] ?? sign)

/** The first character of each letter; no reading begins with I, U or V. */
const starts = Object.entries({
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

/** The letter that a name's reading begins with, or "#". */
export function firstLetter(name: string) {
  if (/^[a-z]/i.test(name)) return name[0]!.toUpperCase()
  if (!/^\p{Script=Han}/u.test(name)) return '#'
  return starts.find(([, start]) => pinyin.compare(start, read(name)) <= 0)?.[0] ?? '#'
}

export const byReading = (a: string, b: string) => pinyin.compare(read(a), read(b))
