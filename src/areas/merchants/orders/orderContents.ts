import { priceChangeMessage } from '@/actions/payment/paymentSnapshot'
import { api, toSuccessReply, isLikelySuccess, type Reply } from '@/api'
import { loadShopCart } from '@/areas/merchants/shops/loadShopCart'
import {
  createOrderLines,
  getOrderLinesTotalInCents,
  type PricedOrderLine,
  type PriceType,
} from '@/areas/merchants/shops/productPrices'
import { arrayOrEmpty } from '@/common/coerce'
import { toast } from '@/common/feedback'
import { toCents } from '@/common/money'
import { isSameNumber, type Numeric } from '@/common/numeric'
import type { CouponRecord } from '@/records/coupon'
import type { MerchantProduct, ShopCartRow } from '@/records/merchantProduct'
import { persistCopy } from '@/runtime/persist'
import { store } from '@/store'

/** Contents of the user's order: either products or a single coupon. */
export interface OrderContents {
  lines: PricedOrderLine[]
  coupon?: CouponRecord
  /** HTML description of the coupon, or of one of the products. */
  details?: string
}

export const getPriceBeforeDiscountsInCents = ({ lines, coupon }: OrderContents) =>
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
 * Returns the product that the user buys directly, in the format of a cart row. Returns undefined if the user orders
 * the products in the cart. The order page's URL then contains no `oneId`.
 */
export const useBuyNowRows = ({ oneId }: { oneId?: string }) =>
  oneId ? persistCopy(() => [...store.oneGood] as ShopCartRow[]) : undefined

/**
 * Creates a function that loads the products to order: those in `chosenRows`, or those in the user's cart if
 * `chosenRows` is undefined. If the products, quantities or prices have changed since the previous call, for example
 * overnight or on another phone, the created function shows a message, so that the buyer notices the change.
 */
export function createOrderProductsLoader(merchantId: Numeric, priceType: PriceType, chosenRows?: ShopCartRow[]) {
  let previousLines: PricedOrderLine[] = []

  return async () => {
    const [productsReply, rowsReply] = await Promise.all([
      api.user.goodsList({ merchant_id: merchantId }),
      chosenRows ? toSuccessReply(chosenRows) : loadShopCart(merchantId),
    ])
    // If a request has failed, return its reply with the error message. Otherwise the user would see an empty order.
    const errorReply = [productsReply, rowsReply].find((reply: Reply) => !isLikelySuccess(reply))
    if (errorReply) return { ...errorReply, data: undefined }

    const products = arrayOrEmpty(productsReply.data)
    const rows = arrayOrEmpty(rowsReply.data)
    const lines = createOrderLines(products, rows, priceType)
    const message = findOrderChangeMessage(previousLines, lines, rows)
    if (message) toast(message, 4000)
    previousLines = lines
    const data: OrderContents | undefined = lines.length
      ? { lines, details: findLastProductDescription(products, lines) }
      : undefined
    return toSuccessReply(data)
  }
}

/** Returns whether an order still contains exactly the same products and quantities as before. */
const hasSameProductsAndQuantities = (lines: PricedOrderLine[], previousLines: PricedOrderLine[]) =>
  lines.length === previousLines.length &&
  previousLines.every(({ id, norm_id, num }) =>
    lines.some((line) => isSameNumber(line.id, id) && isSameNumber(line.norm_id, norm_id) && line.num === num),
  )

/** Returns a message if an order's products, quantities or prices have changed. */
export function findOrderLineChangeMessage(previousLines: PricedOrderLine[], currentLines: PricedOrderLine[]) {
  if (!hasSameProductsAndQuantities(currentLines, previousLines)) return '购物车有变动，请核对订单'
  const hasSameTotal = getOrderLinesTotalInCents(currentLines) === getOrderLinesTotalInCents(previousLines)
  return hasSameTotal ? undefined : priceChangeMessage
}

/**
 * Returns a message if the order has changed. The shop may have changed a price or stopped selling a product, or the
 * buyer may have changed the cart or placed the order on another phone.
 */
function findOrderChangeMessage(
  previousLines: PricedOrderLine[],
  currentLines: PricedOrderLine[],
  cartRows: ShopCartRow[],
) {
  const isStillOrdered = ({ cart_id }: PricedOrderLine) =>
    currentLines.some((line) => isSameNumber(line.cart_id, cart_id))
  const missingLines = previousLines.filter((line) => !isStillOrdered(line))
  // If the cart still contains a missing product, the shop no longer sells it.
  const isUnavailable = missingLines.some(({ cart_id }) => cartRows.some(({ id }) => isSameNumber(id, cart_id)))
  if (isUnavailable) return '有商品已下架，请核对订单'
  // If no products are left, the page itself tells buyers where to find the products that they have paid for.
  if (!previousLines.length || !currentLines.length) return undefined
  if (missingLines.length) return '商品已不在购物车中，请先查看订单'
  return findOrderLineChangeMessage(previousLines, currentLines)
}

/** Returns the description of the last product without a variant. The order page shows no other descriptions. */
function findLastProductDescription(products: MerchantProduct[], lines: PricedOrderLine[]) {
  const lastLineWithoutVariant = lines.findLast(({ norm_id }) => !Number(norm_id))
  if (!lastLineWithoutVariant) return undefined
  const lastProduct = products.find(({ id }) => isSameNumber(id, lastLineWithoutVariant.id))
  return lastProduct?.good_details
}
