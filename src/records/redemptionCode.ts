import { parseJson } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { OrderKind } from './orderKind'

/** What a shop scans to hand out what was paid for. */
export interface RedemptionCode {
  /** 0 is a voucher. */
  order_type: OrderKind | 0
  order_id?: Numeric
  /** Of vouchers: who holds it, and its code. */
  user_id?: Numeric
  code?: string
}

/** Reads such a code; any other text has no kind. */
export function parseRedemptionCode(text: string): Partial<RedemptionCode> {
  const check = parseJson<RedemptionCode>(text)
  const type = String(check?.order_type ?? '')
  return /^\d+$/.test(type) ? { ...check, order_type: Number(type) as OrderKind | 0 } : {}
}
