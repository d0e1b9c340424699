/**
 * Validation rules for user input. A form field refers to a rule in its `check` option:
 *
 *     { name: 'phone', label: '手机号', kind: 'phone', required: '请输入正确的手机号', check: isMobileNumber }
 *     { name: 'card', label: '银行卡号', required: '请填写正确的银行卡号', check: createLengthCheck(16, 19) }
 */

/** Returns whether the text contains anything besides spaces. */
export const isNotBlank = (text: string) => text.trim() !== ''

/** Returns whether the text is a mobile phone number from mainland China. */
export const isMobileNumber = (text: string) => /^1[3-9]\d{9}$/.test(text)

/** Creates a rule for the length of a text. If only `minLength` is given, the text must have exactly this length. */
export const createLengthCheck =
  (minLength: number, maxLength = minLength) =>
  (text: string) =>
    text.length >= minLength && text.length <= maxLength

/** Returns whether the text is an amount of money greater than 0, with no more than two decimals. */
export const isPositiveAmount = (text: string) => /^\d+(\.\d{0,2})?$/.test(text) && Number(text) > 0

/** Weights of the first 17 digits of a Chinese ID card number. The last character is the checksum of these digits. */
const checksumWeights = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]
const checksumCharacters = '10X98765432'

/** Returns whether the text is a Chinese ID card number with a valid date of birth and a correct checksum. */
export function isIdCardNumber(text: string) {
  const match = /^\d{6}(\d{4})(\d\d)(\d\d)\d{3}[\dX]$/i.exec(text)
  if (!match) return false

  const [year, month, day] = match.slice(1).map(Number) as [number, number, number]
  const date = new Date(year, month - 1, day)
  // `Date` turns 31 February into a day in March.
  const isRealDate = date.getMonth() === month - 1
  const isInFuture = date > new Date()
  if (!isRealDate || isInFuture) return false

  const sum = checksumWeights.reduce((total, weight, index) => total + weight * Number(text[index]), 0)
  return checksumCharacters[sum % 11] === text[17]!.toUpperCase()
}
