const numerals = '零壹贰叁肆伍陆柒捌玖'
/** Units of the four digits in a group, from right to left: ones, tens, hundreds and thousands. */
const digitUnits = ['', '拾', '佰', '仟']
/** Units of the groups of four digits, from right to left: none, 10⁴, 10⁸ and 10¹². */
const groupUnits = ['', '万', '亿', '兆']

/** Converts the digits of a positive integer, such as "1050". */
function convertIntegerToNumerals(digits: string) {
  let text = ''
  let skippedZeros = 0
  for (const [index, digit] of [...digits].entries()) {
    const power = digits.length - 1 - index
    const positionInGroup = power % 4
    if (digit === '0') {
      skippedZeros++
    } else {
      if (skippedZeros) text += '零'
      text += `${numerals[Number(digit)]}${digitUnits[positionInGroup]}`
      skippedZeros = 0
    }
    const isGroupEmpty = skippedZeros >= 4
    if (positionInGroup === 0 && !isGroupEmpty) text += groupUnits[power / 4]
  }
  return text
}

/** Converts the part of an amount below one yuan. A jiao is a tenth of a yuan, and a fen is a hundredth. */
function convertDecimalsToNumerals(jiao: number, fen: number) {
  const fenText = fen ? `${numerals[fen]}分` : ''
  if (jiao) return `${numerals[jiao]}角${fenText}`
  return fen ? `零${fenText}` : ''
}

/**
 * Converts an amount in yuan to the numerals of Chinese contracts, which can't easily be altered on paper. For example,
 * "1050.5" becomes 壹仟零伍拾元伍角. Returns an empty string if the text isn't an amount below 10¹⁶ yuan.
 */
export function toFinancialNumerals(typedAmount: string): string {
  const withoutThousandsSeparators = typedAmount.trim().replace(/(\d)[,，](?=\d{3}(?!\d))/g, '$1')
  const number = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?/i.exec(withoutThousandsSeparators)?.[0]
  if (!number) return ''
  // Ignore units such as "元" after the number, but reject "万" and "亿", because they multiply the amount.
  const textAfterNumber = withoutThousandsSeparators.slice(number.length)
  if (/^\s*[万亿]/.test(textAfterNumber)) return ''

  const amount = Number(number)
  if (amount < 0) return `负${toFinancialNumerals(String(-amount))}`
  if (amount >= 1e16) return ''

  const [integer = '', decimals = ''] = amount.toFixed(2).split('.')
  const yuanText = Number(integer) ? `${convertIntegerToNumerals(integer)}元` : ''
  const decimalText = convertDecimalsToNumerals(Number(decimals[0]), Number(decimals[1]))
  if (!yuanText && !decimalText) return '零元整'
  return yuanText + (decimalText || '整')
}
