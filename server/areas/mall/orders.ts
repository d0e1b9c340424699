import { toCents, toYuan } from '../../../src/common/money.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, requireLogin, type Area, type Fields } from '../../area.ts'
import { findAddress } from '../../data/addresses.ts'
import { payCommission } from '../../data/commissions.ts'
import { pickupCards, platformCoupons, markCardsUsedForOrder } from '../../data/coupons.ts'
import {
  findMallProduct,
  getMallUnitPriceInCents,
  getProductIdInApp,
  isSupplierProduct,
  mallProducts,
  sharerCommissionPercent,
  claimedProductCoupons,
  type MallProduct,
} from '../../data/mall.ts'
import { findActiveTerm, memberships } from '../../data/memberships.ts'
import { addOrder, parseRequestList } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { registerOrderKind } from '../../pay.ts'
import { nowInSeconds } from '../../tables.ts'
import { cart } from '../merchants/cart.ts'

const provincesWithoutDelivery = ['新疆维吾尔自治区', '西藏自治区', '青海省']
const nearbyProvince = '重庆市'
/** The suppliers' error code if they can't deliver an order. */
const notDeliverableCode = 10002

interface SupplierItem {
  /** ID of the product variant. */
  sku: unknown
  /** Quantity. */
  number: number
}

/**
 * Simulates the suppliers' API. Returns the shipping fee for each item in cents, or an error message if the suppliers
 * can't deliver the order.
 */
function getSupplierShippingFeesOrError(items: SupplierItem[], province: unknown): number[] | string {
  if (!province) return '收货地址不完整'
  if (provincesWithoutDelivery.includes(String(province))) return '您的地址暂时不能配送'
  const variants = mallProducts.flatMap((product) => product.options)
  const maxQuantityWithoutVariant = 999
  const exceedsStock = items.some(({ sku, number }) => {
    const variant = variants.find(({ id }) => id === String(sku))
    const maxQuantity = variant ? variant.stock : maxQuantityWithoutVariant
    return number > maxQuantity
  })
  if (exceedsStock) return '库存不足，请减少数量'
  const feeInCents = province === nearbyProvince ? 600 : 1200
  return items.map(() => feeInCents)
}

/** Returns all coupons and pickup cards that the user can use in the mall. */
function getUsableMallCoupons(user: Person) {
  const now = nowInSeconds()
  function isValidForUser({ user_id, over_time }: { user_id: number; over_time?: number | null }) {
    // Coupons without an expiry time never expire.
    const isExpired = (over_time ?? Infinity) <= now
    return user_id === user.id && !isExpired
  }
  const unusedStatus = 0
  // Pickup cards with a merchant can only be used in that merchant's shop.
  const mallPickupCards = pickupCards.filter((card) => !card.merchant_id)
  const unusedProductCoupons = claimedProductCoupons.filter(
    (coupon) => coupon.status === unusedStatus && isValidForUser(coupon),
  )
  return {
    platformCoupons: platformCoupons.filter((coupon) => coupon.status === unusedStatus && isValidForUser(coupon)),
    pickupCards: mallPickupCards.filter((card) => card.status === unusedStatus && isValidForUser(card)),
    // An order uses at most one coupon for each product. The user may have two, because a refund returns the used one.
    productCoupons: unusedProductCoupons.filter(
      ({ goods_id }, index) => unusedProductCoupons.findIndex((coupon) => coupon.goods_id === goods_id) === index,
    ),
  }
}

interface OrderLine {
  product: MallProduct
  /** ID of the product variant. */
  sku: unknown
  quantity: number
  /** Price of all units. */
  cents: number
}

/** Adds up one amount of each order line, such as the price: `sumOrderLineAmounts(lines, ({ cents }) => cents)`. */
const sumOrderLineAmounts = (lines: OrderLine[], getCents: (line: OrderLine) => number) =>
  lines.reduce((sum, line) => sum + getCents(line), 0)

function isQuantityAvailable({ product, sku: variantId, quantity }: OrderLine) {
  const variant = product.options.find(({ id }) => id === variantId)
  const { stock } = variant ?? product
  return quantity >= 1 && quantity <= stock
}

/** Returns the requested products with their prices, or an error message if a product is removed or out of stock. */
function getMallOrderLinesOrError(fields: Fields): OrderLine[] | string {
  const isResale = Number(fields.is_sell) === 1
  const requestedLines = parseRequestList(fields.goods)
  const lines: OrderLine[] = []
  for (const { goods_id, type, sku, num } of requestedLines) {
    const product = findMallProduct(goods_id, type)
    if (!product) continue
    const quantity = Number(num)
    const cents = getMallUnitPriceInCents(product, sku, isResale) * quantity
    lines.push({ product, sku, quantity, cents })
  }
  const hasRemovedProduct = lines.length < requestedLines.length
  if (!lines.length || hasRemovedProduct) return '商品已下架'
  const unavailableLine = lines.find((line) => !isQuantityAvailable(line))
  return unavailableLine ? `${unavailableLine.product.title}：库存不足` : lines
}

/** Returns the order's shipping fee in cents, or an error message if the suppliers can't deliver their products. */
function getTotalShippingFeeOrError(lines: OrderLine[], province: string | undefined): number | string {
  const supplierItems = lines
    .filter(({ product }) => isSupplierProduct(product))
    .map(({ sku, quantity }) => ({ sku, number: quantity }))
  const supplierFees = supplierItems.length ? getSupplierShippingFeesOrError(supplierItems, province) : []
  if (typeof supplierFees === 'string') return supplierFees
  const platformLines = lines.filter(({ product }) => !isSupplierProduct(product))
  const platformFee = sumOrderLineAmounts(
    platformLines,
    ({ product, quantity }) => toCents(product.transport) * quantity,
  )
  return supplierFees.reduce((sum, fee) => sum + fee, platformFee)
}

/** Returns the coupons that the user has applied to an order, or an error message if a coupon can't be used. */
function getAppliedCouponsOrError(fields: Fields, me: Person, lines: OrderLine[]) {
  const usableCoupons = getUsableMallCoupons(me)
  const productCouponIds = parseRequestList<unknown>(fields.single_coupon)
  const { user_coupon_id: platformCouponId, user_third_coupon_id: pickupCardId } = fields
  const platformCoupon = usableCoupons.platformCoupons.find(({ id }) => id === Number(platformCouponId))
  const pickupCard = usableCoupons.pickupCards.find(({ id }) => id === Number(pickupCardId))
  const productCoupons = usableCoupons.productCoupons.filter(({ id }) => productCouponIds.map(Number).includes(id))

  const requestedIds = [platformCouponId, pickupCardId, ...productCouponIds].filter(Boolean)
  const appliedCount = [platformCoupon, pickupCard, ...productCoupons].filter(Boolean).length
  const hasUnusableCoupon = appliedCount < requestedIds.length
  const isResale = Number(fields.is_sell) === 1
  const areCouponsForbidden = isResale && appliedCount > 0
  if (hasUnusableCoupon || areCouponsForbidden) return '优惠券不能使用'

  const couponLimit = sumOrderLineAmounts(lines, ({ product, quantity }) => toCents(product.coupon_limit) * quantity)
  if (toCents(platformCoupon?.coupon_money) > couponLimit) return '通用券超过可用金额'
  const isForOtherProduct = productCoupons.some(({ goods_id }) => !lines.some(({ product }) => product.id === goods_id))
  if (isForOtherProduct) return '优惠券不能使用'
  return { platformCoupon, pickupCard, productCoupons }
}

/** Returns how much platform members save on an order. */
const calculateMemberDiscountInCents = (lines: OrderLine[]) =>
  sumOrderLineAmounts(lines, ({ product, cents }) => {
    // `lv_discount` is the percentage that members pay: 90 means 10 % off.
    const discountPercent = 100 - product.lv_discount
    return Math.round((cents * discountPercent) / 100)
  })

/** Returns the commission for the user who shared the products with the buyer. Only suppliers pay commissions. */
function calculateSharerCommissionInCents(lines: OrderLine[]) {
  const supplierLines = lines.filter(({ product }) => isSupplierProduct(product))
  return sumOrderLineAmounts(supplierLines, ({ cents }) => Math.round((cents * sharerCommissionPercent) / 100))
}

/**
 * Calculates the amounts of a mall order from the current prices. Returns an error message if the order is invalid or
 * if the app has sent a different price.
 */
function calculateMallOrderOrError(fields: Fields, me: Person) {
  const address = findAddress(me.id, fields.address_id)
  if (!address) return '请填写您的收货信息'
  const lines = getMallOrderLinesOrError(fields)
  if (typeof lines === 'string') return lines
  const province = address.address?.split('/')[0]
  const shippingFee = getTotalShippingFeeOrError(lines, province)
  if (typeof shippingFee === 'string') return shippingFee
  const fullPrice = sumOrderLineAmounts(lines, ({ cents }) => cents) + shippingFee
  if (toCents(fields.total_money) !== fullPrice) return '价格有变动，请重新下单'
  const coupons = getAppliedCouponsOrError(fields, me, lines)
  if (typeof coupons === 'string') return coupons

  const isResale = Number(fields.is_sell) === 1
  const isMember = Boolean(findActiveTerm(memberships, me.id))
  const hasMemberDiscount = isMember && !isResale
  const memberDiscount = hasMemberDiscount ? calculateMemberDiscountInCents(lines) : 0
  const { platformCoupon, pickupCard, productCoupons } = coupons
  const couponValue =
    toCents(platformCoupon?.coupon_money) +
    toCents(pickupCard?.coupon_money) +
    productCoupons.reduce((sum, { money }) => sum + toCents(money), 0)
  const cents = Math.max(0, fullPrice - memberDiscount - couponValue)
  return {
    cents,
    shippingFee,
    memberDiscount,
    couponDiscount: fullPrice - memberDiscount - cents,
    sharerCommission: isResale ? 0 : calculateSharerCommissionInCents(lines),
    lines,
    ...coupons,
  }
}

/** Returns a key that identifies a product variant in the cart. Regular and resale products have different keys. */
const getCartLineKey = ({ type, goods_id, sku, is_sell }: Fields) => `${type}/${goods_id}/${sku}/${is_sell}`

function removeOrderedLinesFromMallCart(orderedLines: Fields[], user: Person) {
  const orderedKeys = new Set(orderedLines.map(getCartLineKey))
  const remainingRows = cart.filter((row) => {
    const isInMallCart = row.user_id === user.id && !row.merchant_message_id
    if (!isInMallCart) return true
    const cartLine = JSON.parse(row.data || '{}')
    return !orderedKeys.has(getCartLineKey(cartLine))
  })
  cart.splice(0, cart.length, ...remainingRows)
}

registerOrderKind(OrderKind.mall, {
  getPriceOrError(fields, me) {
    const order = calculateMallOrderOrError(fields, me)
    return typeof order === 'string' ? order : order.cents
  },
  onPaid(fields, me, cents) {
    const order = calculateMallOrderOrError(fields, me)
    if (typeof order === 'string') throw new Error(order)
    const orderedLines = parseRequestList(fields.goods)
    removeOrderedLinesFromMallCart(orderedLines, me)
    const orderId = addOrder(me.id, {
      order_type: OrderKind.mall,
      cents,
      orderedMallProducts: orderedLines,
      address_id: fields.address_id,
      // The order page doesn't show the shipping fee separately, so mention the fee in the order note.
      order_message: order.shippingFee ? `含运费${toYuan(order.shippingFee)}元` : '',
      discount: order.couponDiscount ? toYuan(order.couponDiscount) : '',
      // Despite its name, `takefood_user` contains the discount for platform members.
      takefood_user: order.memberDiscount ? toYuan(order.memberDiscount) : '',
    })
    payCommission(fields.share_user_id, orderId, order.lines[0]!.product.title, order.sharerCommission)
    const usedCards = [order.platformCoupon, order.pickupCard, ...order.productCoupons].filter(
      (card) => card !== undefined,
    )
    return markCardsUsedForOrder(usedCards, orderId)
  },
})

export const mallOrderArea: Area = {
  third_goods: {
    // Despite its name, this method returns the suppliers' shipping fees.
    doGetOrderDetail({ sku: supplierItems, province }) {
      const fees = getSupplierShippingFeesOrError(parseRequestList(supplierItems), province)
      if (typeof fees === 'string') return ok({ code: notDeliverableCode, msg: fees, data: null })
      return ok({ code: 1, msg: '成功', data: fees.map((cents) => ({ freight: cents })) })
    },
    handleCheckCoupon: requireLogin(({ goods }, { me }) => {
      const requestedIds = parseRequestList(goods).map(Number)
      const productIds = mallProducts
        .filter((product) => requestedIds.includes(getProductIdInApp(product)))
        .map(({ id }) => id)
      const coupons = getUsableMallCoupons(me).productCoupons.filter(({ goods_id }) => productIds.includes(goods_id))
      return ok(coupons.map(({ id, money }) => ({ id, coupon_money: money })))
    }),
  },
}
