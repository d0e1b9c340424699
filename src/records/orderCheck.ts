import { fromJson } from '@/common/given'
import type { Numeric } from '@/common/same'

/** What a shop scans to hand out what was paid for. */
export interface OrderCheck {
  /** 3 a coupon order, 0 a voucher, 6 a meal in a canteen, 9 a homestay. */
  order_type: number
  order_id?: Numeric
  /** Of vouchers: who holds it, and its code. */
  user_id?: Numeric
  code?: string
}

/** Reads such a code; any other text has no kind. */
export function readCheck(text: string): Partial<OrderCheck> {
  const check = fromJson<OrderCheck>(text)
  const type = String(check?.order_type ?? '')
  return /^\d+$/.test(type) ? { ...check, order_type: Number(type) } : {}
}
