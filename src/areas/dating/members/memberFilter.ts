/** Returns a filter that matches all members. An empty string matches any value. */
export const createEmptyMemberFilter = () => ({
  love_sex: '',
  love_age: '',
  love_height: '',
  love_weight: '',
  love_study: '',
  love_marry: '',
  love_constellation: '',
})

/**
 * Filters with a minimum and a maximum. `quantity` is the name of the filtered value (age, height or weight) in error
 * messages.
 */
export const rangeFilters = [
  { name: 'love_age', title: '年龄区间(岁)', quantity: '年龄', invalidMessage: '请输入正确的年龄区间' },
  { name: 'love_height', title: '身高区间(cm)', quantity: '身高', invalidMessage: '请输正确的身高区间' },
  { name: 'love_weight', title: '体重区间(kg)', quantity: '体重', invalidMessage: '请输正确的体重区间' },
] as const
type RangeName = (typeof rangeFilters)[number]['name']

/** The typed minimum and maximum of each range, such as `love_age_low` and `love_age_high`. */
export type RangeInputs = Record<`${RangeName}_${'low' | 'high'}`, string>

export const createEmptyMemberRangeInputs = (): RangeInputs => ({
  love_age_low: '',
  love_age_high: '',
  love_height_low: '',
  love_height_high: '',
  love_weight_low: '',
  love_weight_high: '',
})

/**
 * Converts the typed ranges to request params such as `love_age: '20|30'`. Returns an error message if one end of a
 * range is missing, or if its minimum is above its maximum.
 */
export function parseMemberRangeInputs(inputs: RangeInputs): Record<RangeName, string> | string {
  const params = { love_age: '', love_height: '', love_weight: '' }
  for (const { name, quantity, invalidMessage } of rangeFilters) {
    const low = inputs[`${name}_low`]
    const high = inputs[`${name}_high`]
    if (!low && high) return `请输入最低${quantity}`
    if (low && !high) return `请输入最高${quantity}`
    if (Number(low) > Number(high)) return invalidMessage
    if (low) params[name] = `${low}|${high}`
  }
  return params
}
