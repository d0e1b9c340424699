import { fromJson } from '@/common/given'
import type { Numeric } from '@/common/same'
import type { OrderKind } from './orderKind'

/** What a shop scans to hand out what was paid for. */
export interface OrderCheck {
  /** 0 is a voucher. */
  order_type: OrderKind | 0
  order_id?: Numeric
  /** Of vouchers: who holds it, and its code. */
  user_id?: Numeric
  code?: string
}

/** Reads such a code; any other text has no kind. */
export function readCheck(text: string): Partial<OrderCheck> {
  const check = fromJson<OrderCheck>(text)
  const type = String(check?.order_type ?? '')
  return /^\d+$/.test(type) ? { ...check, order_type: Number(type) as OrderKind | 0 } : {}
}
