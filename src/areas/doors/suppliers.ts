import { isSameNumber, type Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import type { DoorOrder } from '@/records/doorOrder'
import { OrderKind } from '@/records/orderKind'

/** Identifies a door supplier by its brand and its shop. */
export interface Supplier {
  /** Id of the brand, or 0 for all brands. */
  brandId?: Numeric
  /** Id of the shop. */
  shopId?: Numeric
}

/**
 * Returns the supplier from a page's URL parameters. The brand's id is in `merchantId` on some pages, and in
 * `merchant_id` on others.
 */
export const getSupplierFromQuery = (
  query: Partial<Record<'merchantId' | 'merchant_id' | 'shangjia', string>>,
): Supplier => ({
  brandId: query.merchantId ?? query.merchant_id,
  shopId: query.shangjia,
})

/** Converts a supplier to URL parameters for the next page. */
export const toSupplierQuery = (supplier: Supplier) => ({ merchantId: supplier.brandId, shangjia: supplier.shopId })

/** Parameters that identify the supplier in API methods for carts and orders. */
export interface SupplierParams {
  /** Id of the supplier's shop. */
  merchant_message_id: Numeric | undefined
  /** Id of the brand (品牌). Older stores have no brands. */
  pinpai?: Numeric
}

/**
 * Converts a supplier to parameters for cart and order API methods. Don't use it for contracts: those methods expect
 * the brand's id in `merchant_message_id`.
 */
export const toSupplierParams = (supplier: Supplier): SupplierParams => ({
  merchant_message_id: supplier.shopId,
  pinpai: supplier.brandId,
})

/** Whether suppliers of this type (`merchant_type`) sell on credit. All other suppliers reserve doors for the buyer. */
export const canBuyOnCredit = (supplierType: Numeric | null | undefined) => isSameNumber(supplierType, 1)

/**
 * Returns the type of the supplier whose store the user visited last. Only use it as a fallback if the order or product
 * doesn't contain the supplier's type.
 */
export const getLastVisitedSupplierType = () => storage.get('merchant_type')

/** An order's `order_type` is this number plus the supplier's type. */
const orderTypeOffset = 29
/** Whether a number is a valid supplier type. The types are numbered from 1 to 7. */
const isSupplierType = (type: number) => type >= 1 && type <= 7

/**
 * Returns the type of an order's supplier. If the order doesn't contain a valid type, returns the type of the supplier
 * whose store the user visited last.
 */
export function getOrderSupplierType({ order_type }: DoorOrder) {
  const supplierType = Number(order_type) - orderTypeOffset
  return isSupplierType(supplierType) ? supplierType : getLastVisitedSupplierType()
}

/** Returns the `order_type` for an order from a supplier of the given type. */
export function getDoorOrderType(supplierType: Numeric | null | undefined) {
  const type = Number(supplierType)
  return isSupplierType(type) ? orderTypeOffset + type : OrderKind.doorsOnCredit
}

/** Returns how suppliers of this type sell: "赊账" (on credit) or "预定" (reserved). */
export const getPurchaseTypeLabel = (supplierType: Numeric | null | undefined) =>
  canBuyOnCredit(supplierType) ? '赊账' : '预定'

/** Formats the number of days that the buyer has for the final payment. */
export const formatPaymentPeriod = (days: Numeric | null | undefined) => (Number(days) > 0 ? `${days}天` : '无账期')
