const numerals = '零壹贰叁肆伍陆柒捌玖'
/** Units within a group of four digits: none, ten, hundred and thousand. */
const digitUnits = ['', '拾', '佰', '仟']
/** Units that follow each group of four digits. */
const groupUnits = ['', '万', '亿', '兆']

/** Converts the digits of a positive integer, such as "1050". */
function convertInteger(digits: string) {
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
function convertDecimals(jiao: number, fen: number) {
  const fenText = fen ? `${numerals[fen]}分` : ''
  if (jiao) return `${numerals[jiao]}角${fenText}`
  return fen ? `零${fenText}` : ''
}

/**
 * Converts an amount in yuan to the Chinese numerals used in contracts, which are hard to forge: "1050.5" becomes
 * 壹仟零伍拾元伍角. Returns an empty string for text that isn't an amount, and for amounts of 10¹⁶ yuan or more.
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
  const yuanText = Number(integer) ? `${convertInteger(integer)}元` : ''
  const decimalText = convertDecimals(Number(decimals[0]), Number(decimals[1]))
  if (!yuanText && !decimalText) return '零元整'
  return yuanText + (decimalText || '整')
}
