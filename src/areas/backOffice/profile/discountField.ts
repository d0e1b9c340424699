/** Form field for a discount. 95 means that customers pay 95 % of the regular price. 0 and 100 mean no discount. */
export const discountField = {
  label: '折扣',
  kind: 'number',
  required: '请输入正确的折扣',
  check(text: string) {
    // A merchant who means 9折 (10 % off) may type 9. Customers would then only pay 9 % of the price.
    const isSingleDigit = /^[1-9]$/.test(text)
    if (isSingleDigit) return `${text}折请输入${text}0`
    return /^\d{1,3}$/.test(text) && Number(text) <= 100
  },
} as const
