/**
 * Form field for a discount. The value is the percentage of the regular price that customers still pay: 95 means 5 % off.
 * Both 100 and 0 mean no discount.
 */
export const discountField = {
  label: '折扣',
  kind: 'number',
  required: '请输入正确的折扣',
  check: (text: string) => /^\d{1,3}$/.test(text) && Number(text) <= 100,
} as const
