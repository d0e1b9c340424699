/**
 * Form field for a discounted price, as a percentage of the regular price. 95 means a discount of 5 %. Both 100 and 0
 * mean no discount.
 */
export const discountField = {
  label: '折扣',
  kind: 'number',
  required: '请输入正确的折扣',
  check: (text: string) => /^\d{1,3}$/.test(text) && Number(text) <= 100,
} as const
