const numerals = '零壹贰叁肆伍陆柒捌玖'
const places = ['', '拾', '佰', '仟']
const groups = ['', '万', '亿', '兆']

function wholeInCapitals(digits: string) {
  let text = ''
  let zeros = 0
  for (const [index, digit] of [...digits].entries()) {
    const power = digits.length - 1 - index
    if (digit === '0') zeros++
    else {
      text += (zeros ? '零' : '') + numerals[Number(digit)] + places[power % 4]
      zeros = 0
    }
    if (power % 4 === 0 && zeros < 4) text += groups[power / 4]
  }
  return text
}

/**
 * An amount in yuan the way that papers write it, so that nobody changes a digit: 1050.5 is 壹仟零伍拾元伍角. What
 * follows the number is left out, but what multiplies it makes it another one, and then nothing stands there.
 */
export function inCapitals(typed: string): string {
  const text = typed.trim().replace(/(\d)[,，](?=\d{3}(?!\d))/g, '$1')
  const number = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?/i.exec(text)?.[0]
  if (!number || /^\s*[万亿]/.test(text.slice(number.length))) return ''
  const amount = Number(number)
  if (amount < 0) return `负${inCapitals(String(-amount))}`
  if (amount >= 1e16) return ''

  const [whole = '', cents = ''] = amount.toFixed(2).split('.')
  const [jiao, fen] = [Number(cents[0]), Number(cents[1])]
  const yuan = Number(whole) ? `${wholeInCapitals(whole)}元` : ''
  const tenths = jiao ? `${numerals[jiao]}角` : fen ? '零' : ''
  const hundredths = fen ? `${numerals[fen]}分` : ''
  return yuan + tenths + hundredths ? yuan + (tenths + hundredths || '整') : '零元整'
}
