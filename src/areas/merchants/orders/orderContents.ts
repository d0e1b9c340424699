import { arrayOrEmpty } from '@/common/coerce'
import { toCents } from '@/common/money'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { api, toSuccessReply, isLikelySuccess, type Reply } from '@/api'
import {
  createOrderLines,
  getLinesTotalInCents,
  type PricedOrderLine,
  type PriceType,
} from '@/areas/merchants/shops/productPrices'
import type { MerchantProduct, ShopCartRow } from '@/records/merchantProduct'
import type { CouponRecord } from '@/records/coupon'

/** What the user is about to order: one or more products, or a single coupon. */
export interface OrderContents {
  lines: PricedOrderLine[]
  coupon?: CouponRecord
  /** Description of the coupon or of one of the products, as HTML. */
  details?: string
}

/** Returns the price in cents before all discounts. */
export const getOrderTotalInCents = ({ lines, coupon }: OrderContents) =>
  coupon ? toCents(coupon.price) : getLinesTotalInCents(lines)

/** Loads a coupon that the user wants to buy. `data` is undefined if the shop doesn't sell the coupon. */
export async function loadCouponForOrder(merchant_id: Numeric, couponId: Numeric) {
  const reply = await api.coupon.MerchantList({ merchant_id })
  const coupon = arrayOrEmpty(reply.data?.list).find(({ id }) => isSameNumber(id, couponId))
  const data: OrderContents | undefined = coupon && { lines: [], coupon, details: coupon.detail }
  return { ...reply, data }
}

/** Loads the products for an order. If `chosenRows` is undefined, the order contains the user's cart in this shop. */
export async function loadProductsForOrder(merchantId: Numeric, priceType: PriceType, chosenRows?: ShopCartRow[]) {
  const [productsReply, rowsReply] = await Promise.all([
    api.user.goodsList({ merchant_id: merchantId }),
    chosenRows ? toSuccessReply(chosenRows) : api.user.getShopCartList({ merchant_message_id: merchantId }),
  ])
  // Return an error reply as it is. Otherwise the user would see an empty order.
  const errorReply = [productsReply, rowsReply].find((reply: Reply) => !isLikelySuccess(reply))
  if (errorReply) return { ...errorReply, data: undefined }

  const products = arrayOrEmpty(productsReply.data)
  const lines = createOrderLines(products, arrayOrEmpty(rowsReply.data), priceType)
  const data: OrderContents | undefined = lines.length
    ? { lines, details: findLastProductDescription(products, lines) }
    : undefined
  return toSuccessReply(data)
}

/** Finds the description of the last ordered product without variants. */
function findLastProductDescription(products: MerchantProduct[], lines: PricedOrderLine[]) {
  const lastLine = lines.findLast(({ norm_id }) => !Number(norm_id))
  if (!lastLine) return undefined
  return products.find(({ id }) => isSameNumber(id, lastLine.id))?.good_details
}
