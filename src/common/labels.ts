import type { Numeric } from './numeric'

/** What a code of the server means: `labelOf({ 1: '待支付', 2: '待发货' }, order.status)`; nothing for unknown codes. */
export const getLabel = (table: Readonly<Record<Numeric, string>>, code: Numeric | null | undefined) =>
  Object.hasOwn(table, code ?? '') ? table[code!]! : ''

/** The same table to choose from: `choices: toChoices({ 1: '个人', 2: '企业' })`. Numbers stand in rising order. */
export const toChoices = <Code extends Numeric>(table: Readonly<Record<Code, string>>) =>
  Object.entries<string>(table).map(([code, text]) => ({
    text,
    value: (/^(0|[1-9]\d*)$/.test(code) ? Number(code) : code) as Code,
  }))
