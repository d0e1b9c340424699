/** Whom one looks for; an empty text is anybody. */
export const anybody = () => ({
  love_sex: '',
  love_age: '',
  love_height: '',
  love_weight: '',
  love_study: '',
  love_marry: '',
  love_constellation: '',
})

export const spans = [
  { name: 'love_age', title: '年龄区间(岁)', word: '年龄', wrong: '请输入正确的年龄区间' },
  { name: 'love_height', title: '身高区间(cm)', word: '身高', wrong: '请输正确的身高区间' },
  { name: 'love_weight', title: '体重区间(kg)', word: '体重', wrong: '请输正确的体重区间' },
] as const
type Span = (typeof spans)[number]['name']

/** What was typed for the spans, `love_age_low` and so on. */
export type Ends = Record<`${Span}_${'low' | 'high'}`, string>
export const noEnds = () =>
  Object.fromEntries(spans.flatMap(({ name }) => [`${name}_low`, `${name}_high`]).map((end) => [end, ''])) as Ends

/** The spans as the server wants them, "20|30"; or what is wrong with them. */
export function spansOf(ends: Ends): Record<Span, string> | string {
  const found = { love_age: '', love_height: '', love_weight: '' }
  for (const { name, word, wrong } of spans) {
    const [low, high] = [ends[`${name}_low`], ends[`${name}_high`]]
    if (!low && high) return `请输入最低${word}`
    if (low && !high) return `请输入最高${word}`
    if (Number(low) > Number(high)) return wrong
    if (low) found[name] = `${low}|${high}`
  }
  return found
}
