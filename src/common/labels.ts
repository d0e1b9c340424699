import type { Numeric } from './numeric'

/**
 * Returns the label for a code from the server, or an empty string for an unknown code:
 *
 *     getCodeLabel({ 1: '待支付', 2: '待发货' }, order.status)
 */
export function getCodeLabel(labels: Readonly<Record<Numeric, string>>, code: Numeric | null | undefined) {
  if (code === null || code === undefined) return ''
  return Object.hasOwn(labels, code) ? labels[code]! : ''
}

/**
 * Converts labels, keyed by their code, to choices for a form field. Numeric codes come first, in ascending order.
 *
 *     { name: 'type', kind: 'choice', choices: toChoices({ 1: '个人', 2: '企业' }) }
 */
export const toChoices = <Code extends Numeric>(labels: Readonly<Record<Code, string>>) =>
  Object.entries<string>(labels).map(([code, text]) => {
    // Object keys are always strings, so convert numeric codes back to numbers.
    const isNumber = /^(0|[1-9]\d*)$/.test(code)
    return { text, value: (isNumber ? Number(code) : code) as Code }
  })
