import { arrayOrEmpty } from '@/common/coerce'
import { toast } from '@/common/feedback'
import { toCents } from '@/common/money'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { api, toSuccessReply, isLikelySuccess, type Reply } from '@/api'
import {
  createOrderLines,
  getOrderLinesTotalInCents,
  type PricedOrderLine,
  type PriceType,
} from '@/areas/merchants/shops/productPrices'
import type { MerchantProduct, ShopCartRow } from '@/records/merchantProduct'
import type { CouponRecord } from '@/records/coupon'

/** Contents of the user's order: either products or a single coupon. */
export interface OrderContents {
  lines: PricedOrderLine[]
  coupon?: CouponRecord
  /** HTML description of the coupon, or of one of the products. */
  details?: string
}

/** Returns the price of the order before all discounts. */
export const getOrderTotalInCents = ({ lines, coupon }: OrderContents) =>
  coupon ? toCents(coupon.price) : getOrderLinesTotalInCents(lines)

/** Loads the coupon that the user wants to buy in a shop. `data` is undefined if the shop doesn't sell this coupon. */
export async function loadCouponForOrder(merchant_id: Numeric, couponId: Numeric) {
  // Despite its name, `MerchantList` returns the coupons that the shop sells.
  const reply = await api.coupon.MerchantList({ merchant_id })
  const coupon = arrayOrEmpty(reply.data?.list).find(({ id }) => isSameNumber(id, couponId))
  const data: OrderContents | undefined = coupon && { lines: [], coupon, details: coupon.detail }
  return { ...reply, data }
}

/**
 * Creates a function that loads the products to order: those in `chosenRows`, or those in the user's cart if
 * `chosenRows` is undefined. If a product in the cart has become unavailable since the previous call, shows a message,
 * because the product silently disappears from the order.
 */
export function createOrderProductsLoader(merchantId: Numeric, priceType: PriceType, chosenRows?: ShopCartRow[]) {
  const loadCartRows = () => api.user.getShopCartList({ merchant_message_id: merchantId })
  let previousLines: PricedOrderLine[] = []

  return async () => {
    const [productsReply, rowsReply] = await Promise.all([
      api.user.goodsList({ merchant_id: merchantId }),
      chosenRows ? toSuccessReply(chosenRows) : loadCartRows(),
    ])
    // If a request has failed, return its reply with the error message. Otherwise the user would see an empty order.
    const errorReply = [productsReply, rowsReply].find((reply: Reply) => !isLikelySuccess(reply))
    if (errorReply) return { ...errorReply, data: undefined }

    const products = arrayOrEmpty(productsReply.data)
    const rows = arrayOrEmpty(rowsReply.data)
    const lines = createOrderLines(products, rows, priceType)
    if (!chosenRows && hasUnavailableLine(previousLines, rows, lines)) toast('有商品已下架，请核对订单', 4000)
    previousLines = lines
    const data: OrderContents | undefined = lines.length
      ? { lines, details: findLastProductDescription(products, lines) }
      : undefined
    return toSuccessReply(data)
  }
}

/** Returns whether one of the previous lines is missing in the order, although its row is still in the cart. */
function hasUnavailableLine(previousLines: PricedOrderLine[], rows: ShopCartRow[], lines: PricedOrderLine[]) {
  return previousLines.some(({ cart_id }) => {
    const isInCart = rows.some(({ id }) => isSameNumber(id, cart_id))
    return isInCart && !lines.some((line) => isSameNumber(line.cart_id, cart_id))
  })
}

/** Returns the description of the last product without a variant. The order page shows no other descriptions. */
function findLastProductDescription(products: MerchantProduct[], lines: PricedOrderLine[]) {
  const lastLineWithoutVariant = lines.findLast(({ norm_id }) => !Number(norm_id))
  if (!lastLineWithoutVariant) return undefined
  const lastProduct = products.find(({ id }) => isSameNumber(id, lastLineWithoutVariant.id))
  return lastProduct?.good_details
}
