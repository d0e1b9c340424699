/**
 * What several forms ask of a text. A field names one in its `check`:
 *
 *     { name: 'phone', label: '手机号', kind: 'phone', ask: '请输入正确的手机号', check: isMobile }
 *     { name: 'card', label: '银行卡号', ask: '请填写正确的银行卡号', check: hasLength(16, 19) }
 */

/** More than blanks. */
export const isFilled = (text: string) => text.trim() !== ''

/** A mobile number of the mainland. */
export const isMobileNumber = (text: string) => /^1[3-9]\d{9}$/.test(text)

/** Exactly so many characters, or from `least` to `most`. */
export const hasLength =
  (least: number, most = least) =>
  (text: string) =>
    text.length >= least && text.length <= most

/** An amount above nothing, with at most two decimals. */
export const isMoney = (text: string) => /^\d+(\.\d{0,2})?$/.test(text) && Number(text) > 0

const weights = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]

/** An identity card's number: its birth date exists, and its last character fits the others. */
export function isIdCard(text: string) {
  const parts = /^\d{6}(\d{4})(\d\d)(\d\d)\d{3}[\dX]$/i.exec(text)
  if (!parts) return false
  const [year, month, day] = parts.slice(1).map(Number) as [number, number, number]
  const birth = new Date(year, month - 1, day)
  if (birth.getMonth() !== month - 1 || birth > new Date()) return false
  const sum = weights.reduce((total, weight, place) => total + weight * Number(text[place]), 0)
  return '10X98765432'[sum % 11] === text[17]!.toUpperCase()
}
