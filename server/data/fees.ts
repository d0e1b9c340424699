import { hoursAgo, nextId, nowInSeconds, table } from '../tables.ts'
import { platformShopId } from './shops.ts'

/** Status codes that the app uses for fees. */
const FeeStatus = { unpaid: 1, paid: 2 }

/** Fee that users pay on a separate payment page after they have placed an order, such as a freight order. */
interface Fee {
  id: number
  /** ID of the shop that receives the money. */
  shopId: number
  /** Amount in yuan. */
  order_price: number
  /** A `FeeStatus`. */
  status: number
  /** Payment deadline in Unix seconds. Fees without a deadline never expire. */
  expiresAt?: number
}

export const fees = table('fees', (): Fee[] => [
  { id: 6001, shopId: 12, order_price: 36, status: 1 },
  { id: 6002, shopId: 12, order_price: 5000.01, status: 1 },
  // Fees of the sample freight orders
  { id: 6010, shopId: platformShopId, order_price: 20, status: 2 },
  { id: 6011, shopId: platformShopId, order_price: 20, status: 1, expiresAt: hoursAgo(0) + 1800 },
  { id: 6012, shopId: platformShopId, order_price: 20, status: 2 },
  { id: 6013, shopId: platformShopId, order_price: 280, status: 1 },
  { id: 6014, shopId: platformShopId, order_price: 14, status: 1 },
  { id: 6015, shopId: platformShopId, order_price: 380, status: 1 },
  { id: 6016, shopId: platformShopId, order_price: 19, status: 1 },
  { id: 6017, shopId: platformShopId, order_price: 120, status: 1 },
  { id: 6018, shopId: platformShopId, order_price: 6, status: 1 },
  { id: 6024, shopId: platformShopId, order_price: 20, status: 2 },
  { id: 6025, shopId: platformShopId, order_price: 20, status: 2 },
  { id: 6026, shopId: platformShopId, order_price: 20, status: 2 },
  // Payments for feed that a farmer has ordered
  { id: 6021, shopId: 31, order_price: 1384, status: 1 },
  { id: 6022, shopId: 32, order_price: 1440, status: 1 },
  { id: 6023, shopId: 33, order_price: 5125, status: 1 },
])

/** Returns whether the user missed the deadline for paying a fee. */
function isFeeExpired({ status, expiresAt }: Fee) {
  if (status === FeeStatus.paid || !expiresAt) return false
  return expiresAt <= nowInSeconds()
}

/** Finds a fee. Returns undefined if the user missed the payment deadline. */
export const findUnexpiredFee = (id: unknown) => fees.find((fee) => fee.id === Number(id) && !isFeeExpired(fee))

/** Adds an unpaid fee, and returns its ID. */
export function addFee(shopId: number, order_price: number, expiresAt?: number) {
  const fee = { id: nextId(), shopId, order_price, status: FeeStatus.unpaid, expiresAt }
  fees.push(fee)
  return fee.id
}
