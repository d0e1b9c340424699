import { parseJson } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import type { OrderKind } from './orderKind'

/** Content of the QR code that a customer shows in a shop to redeem an order or a city voucher. */
export interface RedemptionCode {
  /** Order type. 0: the QR code belongs to a city voucher. */
  order_type: OrderKind | 0
  /** Id of the order or voucher. */
  order_id?: Numeric
  /** Vouchers only: id of the user who owns the voucher. */
  user_id?: Numeric
  /** Vouchers only: redemption code. */
  code?: string
}

/** Parses the JSON text of a scanned QR code. Returns an empty object if the text isn't a redemption code. */
export function parseRedemptionCode(text: string): Partial<RedemptionCode> {
  const content = parseJson<RedemptionCode>(text)
  const orderType = String(content?.order_type ?? '')
  const isRedemptionCode = /^\d+$/.test(orderType)
  if (!isRedemptionCode) return {}
  return { ...content, order_type: Number(orderType) as RedemptionCode['order_type'] }
}
