import { isSameNumber, type Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import type { DoorOrder } from '@/records/doorOrder'
import { OrderKind } from '@/records/orderKind'

/** Identifies a door supplier by a brand and the shop that sells it. */
export interface Supplier {
  /** Id of the brand, or 0 for all brands. */
  brandId?: Numeric
  /** Id of the shop. */
  shopId?: Numeric
}

/** Returns the supplier from a page's URL. Some pages call the brand `merchantId`, others `merchant_id`. */
export const getSupplierFromQuery = (
  query: Partial<Record<'merchantId' | 'merchant_id' | 'shangjia', string>>,
): Supplier => ({
  brandId: query.merchantId ?? query.merchant_id,
  shopId: query.shangjia,
})

/** Returns the URL parameters that pass a supplier on to the next page. */
export const toSupplierQuery = (supplier: Supplier) => ({ merchantId: supplier.brandId, shangjia: supplier.shopId })

/** The supplier, as API methods for carts and orders expect it. */
export interface SupplierParams {
  /** Id of the supplier's shop. */
  merchant_message_id: Numeric | undefined
  /** Id of the brand (pinpai). Older stores have no brands. */
  pinpai?: Numeric
}
/**
 * Converts a supplier to parameters for API methods about carts and orders. Methods about contracts and statistics
 * expect the brand in `merchant_message_id` instead.
 */
export const toSupplierParams = (supplier: Supplier): SupplierParams => ({
  merchant_message_id: supplier.shopId,
  pinpai: supplier.brandId,
})

/** Whether suppliers of this type (`merchant_type`) sell on credit. All other suppliers reserve doors for the buyer. */
export const canBuyOnCredit = (supplierType: Numeric | null | undefined) => isSameNumber(supplierType, 1)

/**
 * Returns the type of the supplier whose store the user visited last. Use it only if neither the order nor the product
 * contains the type.
 */
export const getLastVisitedSupplierType = () => storage.get('merchant_type')

/** The `order_type` of an order is this number plus the supplier's type, which is between 1 and 7. */
const orderTypeOffset = 29
const isKnownSupplierType = (type: number) => type >= 1 && type <= 7

/** Returns the type of the supplier that an order belongs to. */
export function getOrderSupplierType({ order_type }: DoorOrder) {
  const supplierType = Number(order_type) - orderTypeOffset
  return isKnownSupplierType(supplierType) ? supplierType : getLastVisitedSupplierType()
}

/** Returns the `order_type` for an order from a supplier of the given type. */
export function getDoorOrderType(supplierType: Numeric | null | undefined) {
  const type = Number(supplierType)
  return isKnownSupplierType(type) ? orderTypeOffset + type : OrderKind.doorsOnCredit
}

/** Returns "on credit" or "reserved", depending on how suppliers of this type sell. */
export const getPurchaseTypeLabel = (supplierType: Numeric | null | undefined) =>
  canBuyOnCredit(supplierType) ? '赊账' : '预定'

/** Formats the number of days that a buyer has for the final payment. */
export const formatPaymentPeriod = (days: Numeric | null | undefined) => (Number(days) > 0 ? `${days}天` : '无账期')
