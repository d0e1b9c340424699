import { isSameNumber, type Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import type { DoorOrder } from '@/records/doorOrder'
import { OrderKind } from '@/records/orderKind'

/**
 * A supplier has two ids: the brand whose doors they are, and the shop that sells them. "0" as a brand means all brands of
 * the shop; that isn't the same as none.
 */
export interface Supplier {
  brand?: Numeric
  shop?: Numeric
}

/** From the address of a page, where the brand is called `merchantId` or `merchant_id`. */
export const supplierOf = (query: Partial<Record<'merchantId' | 'merchant_id' | 'shangjia', string>>): Supplier => ({
  brand: query.merchantId ?? query.merchant_id,
  shop: query.shangjia,
})

/** For the address of the next page. */
export const withSupplier = ({ brand, shop }: Supplier) => ({ merchantId: brand, shangjia: shop })

/** How requests about carts and orders name a supplier; the early stores have no brands. */
export interface SupplierParams {
  merchant_message_id: Numeric | undefined
  pinpai?: Numeric
}
/** For requests about carts and orders. Those for contracts and statistics name the brand `merchant_message_id`. */
export const fromSupplier = ({ brand, shop }: Supplier): SupplierParams => ({
  merchant_message_id: shop,
  pinpai: brand,
})

/** What a supplier sells by, his `merchant_type`. 1 gives credit; others reserve what one orders. */
export const givesCredit = (type: Numeric | null | undefined) => isSameNumber(type, 1)

/** The type of the supplier whose store was seen last: only where neither order nor goods name theirs. */
export const lastSupplierType = () => storage.get('merchant_type')

/** Orders carry the type of their supplier with them. */
export function getOrderSupplierType({ order_type }: DoorOrder) {
  const type = Number(order_type) - 29
  return type >= 1 && type <= 7 ? type : lastSupplierType()
}
export function orderTypeFor(supplierType: Numeric | null | undefined) {
  const type = Number(supplierType)
  return type >= 1 && type <= 7 ? 29 + type : OrderKind.doorsOnCredit
}

/** "赊账" or "预定": how the period, its tab and its amounts are called. */
export const getPurchaseTypeLabel = (type: Numeric | null | undefined) => (givesCredit(type) ? '赊账' : '预定')
export const periodText = (days: Numeric | null | undefined) => (Number(days) > 0 ? `${days}天` : '无账期')
