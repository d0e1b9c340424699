import type { Numeric } from './same'

/** What a code of the server means: `labelOf({ 1: '待支付', 2: '待发货' }, order.status)`; nothing for unknown codes. */
export const labelOf = (table: Readonly<Record<Numeric, string>>, code: Numeric | null | undefined) =>
  Object.hasOwn(table, code ?? '') ? table[code!]! : ''
