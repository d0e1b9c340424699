import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { findAddress } from '../../data/addresses.ts'
import { payCommission } from '../../data/commissions.ts'
import { productCards, groupLeaderCoupons, pickupCards, markCardsUsedForOrder } from '../../data/coupons.ts'
import { findUnexpiredFee } from '../../data/fees.ts'
import { hasMealSubsidy } from '../../data/mealSubsidyApplications.ts'
import { addOrder, findOrderById, parseRequestList } from '../../data/orders.ts'
import { findPersonById, toPublicUserRecord, type Person } from '../../data/people.ts'
import {
  findProductById,
  isProductInFlashSale,
  isProductAvailable,
  recordProductSale,
  findStockError,
  type Product,
} from '../../data/products.ts'
import { reviews } from '../../data/reviews.ts'
import { findShopById } from '../../data/shops.ts'
import { couponsOnSale, giveCouponToUser } from '../../data/valueBuy.ts'
import { registerOrderKind, payFromStoredCards, orderFeeKind, notifySellerAboutOrder } from '../../pay.ts'
import { feedOrders, addFeedToStock } from '../farm/feeding.ts'
import { findFreightPayee, updateFreightOrderStatuses } from '../freight/orders.ts'
import { cart } from './cart.ts'

/** A product in an order request. */
interface RequestedProduct {
  id: number
  /** ID of the variant. */
  norm_id: number | string
  /** Quantity. */
  num: number | string
  /** Price in yuan that the buyer has seen: the total after coupons for a flash sale, otherwise the unit price. */
  money: number | string
}

/** Returns the products in an order request. The WeChat mini program sends them as JSON text, the app as an array. */
export const parseRequestedProducts = (list: unknown) => parseRequestList<RequestedProduct>(list)

/**
 * Returns all valid unit prices of a product in cents. Depending on the page, buyers pay the regular price, the
 * promotional price or the flash sale price.
 */
function getValidUnitPricesInCents(product: Product, variantId: unknown) {
  const { good_price, activity_price, kill_price, goodNorm } = product
  const variant = goodNorm.find(({ id }) => id === Number(variantId))
  const regularPriceInYuan = variant ? variant.price : good_price
  const specialPricesInYuan: unknown[] = []
  if (!variant) specialPricesInYuan.push(activity_price)
  if (isProductInFlashSale(product)) specialPricesInYuan.push(kill_price)
  // A regular price of 0 means that the product is free. A special price of 0 means that the product has no special
  // price.
  const specialPricesInCents = specialPricesInYuan.map((price) => toCents(price as number)).filter((cents) => cents > 0)
  return [toCents(regularPriceInYuan), ...specialPricesInCents]
}

/** Returns the pickup cards and coupons that the buyer has applied to an order, and their total value. */
function getAppliedCoupons({ user_third_coupon_id, shop_id }: Fields, buyer: Person) {
  // The WeChat mini program sends a string such as "781,782". `String` converts the app's array to the same format.
  const ids = String(user_third_coupon_id ?? '')
    .split(',')
    .filter(Boolean)
    .map(Number)
  const coupons = [...pickupCards, ...groupLeaderCoupons].filter((coupon) => {
    const isUnused = coupon.status === 0
    const isValidInShop = coupon.merchant_id === Number(shop_id)
    return ids.includes(coupon.id) && coupon.user_id === buyer.id && isUnused && isValidInShop
  })
  return {
    coupons,
    hasUnusableCoupon: coupons.length < ids.length,
    discountInCents: coupons.reduce((sum, coupon) => sum + toCents(coupon.coupon_money), 0),
  }
}

/**
 * Calculates the total price and the member discount of the products in an order request. Returns an error message if a
 * product isn't available, or if its price has changed since the app showed it.
 */
export function getOrderTotalsOrError(
  products: RequestedProduct[],
  shopId: unknown,
  buyer: Person,
  couponDiscountInCents = 0,
) {
  if (!products.length) return '订单里没有商品'
  const isMember = buyer.record.vip === 1
  let totalInCents = 0
  let memberDiscountInCents = 0
  const lines: (RequestedProduct & { cents: number })[] = []
  for (const requestedProduct of products) {
    const { id, norm_id, num, money } = requestedProduct
    const quantity = Number(num)
    const product = findProductById(id)
    if (!product || !isProductAvailable(product) || product.merchant_message_id !== Number(shopId)) return '商品已下架'
    if (!Number.isInteger(quantity) || quantity < 1) return '数量不对'
    const stockError = findStockError(product, norm_id, quantity)
    if (stockError) return stockError

    const shownPriceInCents = toCents(money)
    const cents = getValidUnitPricesInCents(product, norm_id).find((price) => {
      // For a flash sale, the app sends the total after coupons instead of the unit price.
      const priceAfterCoupons = price * quantity - couponDiscountInCents
      return price === shownPriceInCents || priceAfterCoupons === shownPriceInCents
    })
    if (cents === undefined) return '商品价格已经变了，请重新下单'
    totalInCents += cents * quantity
    lines.push({ ...requestedProduct, cents })

    const hasVariant = Boolean(Number(norm_id))
    if (isMember && !hasVariant) {
      const discountPercent = 100 - product.vip_scale
      const discountInCents = Math.round((toCents(product.good_price) * discountPercent * quantity) / 100)
      // A flash sale price can be lower than this discount, which is a percentage of the regular price. In this case,
      // members get no discount.
      if (discountInCents < cents * quantity) memberDiscountInCents += discountInCents
    }
  }
  return { totalInCents, memberDiscountInCents, lines }
}

type PricedOrder = Exclude<ReturnType<typeof getOrderTotalsOrError>, string>

/**
 * Removes products from the buyer's cart and the shop's stock after the payment. If the products include cattle feed,
 * adds the feed to the stock of the buyer's farm.
 */
export function updateCartAndStockAfterPayment(products: RequestedProduct[], buyer: Person) {
  for (const { id, norm_id, num } of products) {
    const quantity = Number(num)
    // Keep a cart row with a different quantity. In this case, the buyer has ordered the product without the cart.
    const cartIndex = cart.findIndex(
      (row) =>
        row.user_id === buyer.id &&
        row.good_id === Number(id) &&
        row.norm_id === Number(norm_id) &&
        row.good_num === quantity,
    )
    if (cartIndex >= 0) cart.splice(cartIndex, 1)
    const product = findProductById(id)!
    recordProductSale(product, norm_id, quantity)
    addFeedToStock(buyer, [{ good_name: product.good_name, order_num: num }])
  }
}

/** Returns an order's price after all discounts in cents, or an error message if the order isn't possible. */
function getProductOrderPriceOrError(fields: Fields, buyer: Person) {
  const { hasUnusableCoupon, discountInCents } = getAppliedCoupons(fields, buyer)
  if (hasUnusableCoupon) return '优惠券已经用过了'
  const order = getOrderTotalsOrError(
    parseRequestedProducts(fields.goods_message),
    fields.shop_id,
    buyer,
    discountInCents,
  )
  if (typeof order === 'string') return order
  const amountDueInCents = order.totalInCents - order.memberDiscountInCents - discountInCents
  const isFree = order.totalInCents === 0
  return amountDueInCents > 0 || isFree ? amountDueInCents : '订单金额需大于提货券金额'
}

/** Returns the order field that tells the shop where to deliver the order, or who picks it up and when. */
function getDeliveryAddressOrPickupDetails(
  { supplement, remarks, address_id, canteen_time = '' }: Fields,
  buyer: Person,
) {
  // Only the takeaway page sends the buyer's remark in `remarks`. Takeaway deliveries have a separate order kind, so
  // this order is a pickup.
  const isTakeawayPickup = supplement === undefined && remarks !== undefined
  if (!isTakeawayPickup) return { address_id }
  const buyerContact = { nickname: buyer.record.user_nickname, phone: buyer.mobile }
  const { nickname, phone } = findAddress(buyer.id, address_id) ?? buyerContact
  const pickupDetails = { nickname, phone, detailed_address: `到店自取 ${canteen_time}`.trim() }
  return { address_data: JSON.stringify(pickupDetails) }
}

/**
 * Returns the remark that the canteen sees in an order. It starts with the time of the meal and, if the guest comes to
 * the canteen, with the guest's phone number. The canteen's order page doesn't show them anywhere else.
 */
function formatCanteenOrderRemark({ canteen_time, address_id, supplement }: Fields, buyer: Person) {
  const mealDetails = `${formatTime(Number(canteen_time))} ${address_id ? '配送' : `到店，${buyer.mobile}`}`
  return supplement ? `${mealDetails}，${supplement}` : mealDetails
}

/** Returns the commission that a user earns if somebody buys a product or coupon from the user's shared link. */
function getCommissionInCents({ is_share, share_scale }: Fields, priceInYuan: number | string) {
  const hasCommission = Number(is_share) === 1
  if (!hasCommission) return 0
  const commissionPercent = Number(share_scale)
  return Math.round((toCents(priceInYuan) * commissionPercent) / 100)
}

const mealSubsidyInCents = 400
/** The city doesn't subsidise meals below this price. */
const minSubsidisedMealInCents = 1200

/** Returns how much the city pays for a meal in a canteen for elderly people. */
function getMealSubsidyInCents(priceInCents: number, buyer: Person) {
  const isSubsidised = hasMealSubsidy(buyer.id) && priceInCents >= minSubsidisedMealInCents
  return isSubsidised ? mealSubsidyInCents : 0
}

/** Registers how to price orders for products or canteen meals, and what to do after the payment. */
function registerProductOrders(orderKind: typeof OrderKind.goods | typeof OrderKind.meal) {
  const isMeal = orderKind === OrderKind.meal
  function getSubsidy(fields: Fields, buyer: Person) {
    const priceOrError = getProductOrderPriceOrError(fields, buyer)
    return typeof priceOrError === 'string' ? 0 : getMealSubsidyInCents(priceOrError, buyer)
  }

  registerOrderKind(orderKind, {
    getPriceOrError(fields, buyer) {
      const priceOrError = getProductOrderPriceOrError(fields, buyer)
      if (typeof priceOrError === 'string' || !isMeal) return priceOrError
      return priceOrError - getMealSubsidyInCents(priceOrError, buyer)
    },
    ...(isMeal && { getSubsidy }),
    onPaid(fields, buyer, cents) {
      const { coupons, discountInCents } = getAppliedCoupons(fields, buyer)
      const products = parseRequestedProducts(fields.goods_message)
      // `getOrderTotalsOrError` can't return an error here, because the order was already checked before the payment.
      const { memberDiscountInCents, lines } = getOrderTotalsOrError(
        products,
        fields.shop_id,
        buyer,
        discountInCents,
      ) as PricedOrder
      updateCartAndStockAfterPayment(lines, buyer)
      const usedPickupCards = coupons.filter((coupon) => !('leader_id' in coupon))
      const orderId = addOrder(buyer.id, {
        order_type: orderKind,
        cents,
        lines,
        shopId: Number(fields.shop_id),
        ...getDeliveryAddressOrPickupDetails(fields, buyer),
        order_message: isMeal ? formatCanteenOrderRemark(fields, buyer) : (fields.supplement ?? fields.remarks ?? ''),
        discount: discountInCents ? toYuan(discountInCents) : '',
        // Despite its name, this field contains the discount for platform members.
        takefood_user: memberDiscountInCents ? toYuan(memberDiscountInCents) : '',
        ...(usedPickupCards.length && {
          third_coupon_info: '提货卡',
          user_third_coupon_id: usedPickupCards.map(({ id }) => id).join('、'),
        }),
        ...(isMeal && { status: OrderState.sent }),
      })
      payCommissionForSharedProducts(lines, orderId, fields.share_user_id)
      return markCardsUsedForOrder(coupons, orderId)
    },
  })
}
registerProductOrders(OrderKind.goods)
registerProductOrders(OrderKind.meal)

/** Pays a commission to the user who shared the products. The commission record only names the first product. */
export function payCommissionForSharedProducts(lines: RequestedProduct[], orderId: number, sharerId: unknown) {
  const commissionInCents = lines.reduce((sum, { id, num }) => {
    const product = findProductById(id)!
    return sum + getCommissionInCents(product, product.good_price) * Number(num)
  }, 0)
  const firstProduct = findProductById(lines[0]!.id)!
  payCommission(sharerId, orderId, firstProduct.good_name, commissionInCents)
}

/** Finds a coupon on sale. Returns undefined if the coupon is sold out. */
const findCouponOnSale = (couponId: unknown) =>
  couponsOnSale.find(({ id, surplus }) => id === Number(couponId) && surplus > 0)

registerOrderKind(OrderKind.coupon, {
  getPriceOrError(fields, buyer) {
    const { hasUnusableCoupon, discountInCents } = getAppliedCoupons(fields, buyer)
    const coupon = findCouponOnSale(fields.coupon_id)
    if (!coupon) return '优惠券卖完了'
    if (hasUnusableCoupon) return '优惠券已经用过了'
    const amountDueInCents = toCents(coupon.price) - discountInCents
    return amountDueInCents > 0 ? amountDueInCents : '订单金额需大于提货券金额'
  },
  onPaid(fields, buyer, cents) {
    const coupon = findCouponOnSale(fields.coupon_id)!
    const { coupons: appliedCoupons } = getAppliedCoupons(fields, buyer)
    coupon.surplus -= 1
    // Despite its name, `stock` is the number of coupons sold.
    coupon.stock += 1
    const orderId = giveCouponToUser(buyer.id, coupon, cents)
    payCommission(fields.share_user_id, orderId, coupon.coupon_title, getCommissionInCents(coupon, coupon.price))
    return markCardsUsedForOrder(appliedCoupons, orderId)
  },
})

// Fees for freight and feed orders. Users pay these fees on a separate page after placing the order.
registerOrderKind(orderFeeKind, {
  getPriceOrError: ({ orderid }) => {
    const fee = findUnexpiredFee(orderid)
    return fee?.status === 1 ? toCents(fee.order_price) : '订单不用付款'
  },
  onPaid({ orderid }, buyer) {
    const fee = findUnexpiredFee(orderid)!
    fee.status = 2
    // The payment may move a freight order to its next status.
    updateFreightOrderStatuses()
    const feedOrder = feedOrders.find(({ id }) => id === fee.id)
    addFeedToStock(buyer, feedOrder?.good)
    return fee.id
  },
  getShopId: ({ orderid }) => findUnexpiredFee(orderid)?.shopId,
  findPayee: ({ orderid }) => findFreightPayee(orderid),
})

export const merchantOrderArea: Area = {
  user: {
    GoodDiscuss({ good_id, page }) {
      const productReviews = reviews.filter((review) => review.good_id === Number(good_id))
      const pageOfReviews = paginate(productReviews, page)
      const starSum = pageOfReviews.reduce((sum, review) => sum + review.discuss_star, 0)
      const rows = pageOfReviews.map((review) => ({
        ...review,
        user: toPublicUserRecord(findPersonById(review.user_id)!),
      }))
      return ok([rows, starSum])
    },
    payCardOrder: requireLogin(({ goods_message, remarks, merchant_id, address_id, order_message }, { me }) => {
      const acceptsStoredCards = Number(findShopById(merchant_id)?.user_card_status) === 1
      if (!acceptsStoredCards) return refuse('这家店不收臻享卡')
      // Unlike other payments, this request contains the unit price in `good_price` instead of `money`.
      const products = parseRequestList<RequestedProduct & { good_price: string }>(goods_message)
      const fields = {
        shop_id: merchant_id,
        goods_message: products.map((product) => ({ ...product, money: product.good_price })),
        address_id,
        supplement: order_message ?? '',
      }
      // Despite its name, `remarks` contains the card numbers.
      return payFromStoredCards(me, fields, remarks ?? [])
    }),
    get_today_canteen: requireLogin((_fields, { me }) => ok(Number(hasMealSubsidy(me.id)))),
    createOrderT: requireLogin(({ coupon_code, address_id, order_message }, { me }) => {
      const productCard = productCards.find((card) => card.coupon_code === coupon_code && card.user_id === me.id)
      if (!productCard) return refuse('没有找到这张卡')
      if (productCard.use_order_id) return refuse('这张卡已经用过了')
      if (productCard.over) return refuse('这张卡已经过期了')
      if (!address_id) return refuse('请选择收货地址')
      const { merchant_message_id: shopId } = findProductById(productCard.good_id)!
      const orderId = addOrder(me.id, {
        order_type: OrderKind.goods,
        cents: 0,
        shopId,
        lines: [{ id: productCard.good_id, num: 1 }],
        address_id,
        order_message: order_message ?? '',
        paymentMethod: '兑换卡',
      })
      productCard.use_order_id = orderId
      notifySellerAboutOrder(shopId, findOrderById(orderId))
      return ok({ order_id: orderId }, '兑换成功')
    }),
  },
  cattel: {
    doPayTwo: requireLogin(({ orderid }) => {
      const fee = findUnexpiredFee(orderid)
      if (!fee) return refuse('付款时间已经过了')
      return fee.status === 1 ? ok() : refuse('订单不用付款')
    }),
  },
}
