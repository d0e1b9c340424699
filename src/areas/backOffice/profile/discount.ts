/** How much of the price is paid, in percent: 95 takes off 5, 100 and 0 nothing. */
export const discount = {
  label: '折扣',
  kind: 'number',
  required: '请输入正确的折扣',
  check: (text: string) => /^\d{1,3}$/.test(text) && Number(text) <= 100,
} as const
