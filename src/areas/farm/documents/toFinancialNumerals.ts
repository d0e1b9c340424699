const numerals = '零壹贰叁肆伍陆柒捌玖'
/** Chinese numbers have groups of four digits. These are the units within a group: ones, tens, hundreds, thousands. */
const digitUnits = ['', '拾', '佰', '仟']
/** Units of the groups, starting with the last four digits of the number: 1, 10⁴, 10⁸ and 10¹². */
const groupUnits = ['', '万', '亿', '兆']

/** Converts a positive integer: "1050" becomes 壹仟零伍拾. */
function convertIntegerToNumerals(digits: string) {
  let text = ''
  /** Number of consecutive zeros before the current digit. These zeros become a single 零 ("zero"). */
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
    // A group of four zeros has no unit.
    const isGroupEmpty = skippedZeros >= 4
    if (positionInGroup === 0 && !isGroupEmpty) text += groupUnits[power / 4]
  }
  return text
}

/** Converts the two decimal places of an amount in yuan: jiao (0.1 yuan) and fen (0.01 yuan). */
function convertDecimalsToNumerals(jiao: number, fen: number) {
  const fenText = fen ? `${numerals[fen]}分` : ''
  if (jiao) return `${numerals[jiao]}角${fenText}`
  // If there are only fen, a 零 ("zero") replaces the missing jiao.
  return fen ? `零${fenText}` : ''
}

/**
 * Converts an amount in yuan to Chinese financial numerals, which are hard to alter on paper: "1050.5" becomes
 * 壹仟零伍拾元伍角. Returns an empty string if the input isn't a number or is too large (10¹⁶ or more).
 */
export function toFinancialNumerals(typedAmount: string): string {
  // Chinese keyboards produce full-width digits, and "。" as a decimal point.
  const normalizedAmount = typedAmount.normalize('NFKC').replace('。', '.')
  const withoutThousandsSeparators = normalizedAmount.trim().replace(/(\d),(?=\d{3}(?!\d))/g, '$1')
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
