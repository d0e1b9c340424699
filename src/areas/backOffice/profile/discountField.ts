/** Form field for a discount. 95 means that customers pay 95 % of the regular price. 0 and 100 mean no discount. */
export const discountField = {
  label: '折扣',
  kind: 'number',
  required: '请输入正确的折扣',
  check: (text: string) => /^\d{1,3}$/.test(text) && Number(text) <= 100,
} as const
