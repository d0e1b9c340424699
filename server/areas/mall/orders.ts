import { toCents, toYuan } from '../../../src/common/money.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, requireLogin, type Area, type Fields } from '../../area.ts'
import { nowInSeconds } from '../../tables.ts'
import { registerOrderKind } from '../../pay.ts'
import { findAddress } from '../../data/addresses.ts'
import { payCommission } from '../../data/commissions.ts'
import { pickupCards, platformCoupons, markCardsUsedForOrder } from '../../data/coupons.ts'
import {
  findMallProduct,
  getMallPriceInCents,
  mallProducts,
  sharerCommissionPercent,
  claimedProductCoupons,
  type MallProduct,
} from '../../data/mall.ts'
import { findActiveTerm, memberships } from '../../data/memberships.ts'
import { addOrder, parseList } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { cart } from '../merchants/cart.ts'

const provincesWithoutDelivery = ['新疆维吾尔自治区', '西藏自治区', '青海省']
const nearbyProvince = '重庆市'

interface SupplierItem {
  /** ID of the product variant. */
  sku: unknown
  number: number
}

/** Returns the suppliers' shipping fee for each item in cents, or an error message if they don't ship the order. */
function getSupplierFeesOrError(items: SupplierItem[], province: unknown): number[] | string {
  if (!province) return '收货地址不完整'
  if (provincesWithoutDelivery.includes(String(province))) return '您的地址暂时不能配送'
  const variants = mallProducts.flatMap((product) => product.options)
  const hasTooFewUnits = items.some(({ sku, number }) => {
    const variant = variants.find(({ id }) => id === String(sku))
    return (variant?.stock ?? 999) < number
  })
  if (hasTooFewUnits) return '库存不足，请减少数量'
  const feeInCents = province === nearbyProvince ? 600 : 1200
  return items.map(() => feeInCents)
}

/** Returns the unused coupons and cards that a user can spend in the mall. */
function getUsableCoupons(me: Person) {
  const isValid = ({ user_id, over_time }: { user_id: number; over_time?: number | null }) =>
    user_id === me.id && (over_time ?? Infinity) > nowInSeconds()
  return {
    platformCoupons: platformCoupons.filter((coupon) => !coupon.status && isValid(coupon)),
    pickupCards: pickupCards.filter((card) => !card.status && !card.merchant_id && isValid(card)),
    productCoupons: claimedProductCoupons.filter((coupon) => !coupon.used && isValid(coupon)),
  }
}

interface OrderLine {
  product: MallProduct
  sku: unknown
  quantity: number
  /** Price of all units. */
  cents: number
}

const sumLines = (lines: OrderLine[], getCents: (line: OrderLine) => number) =>
  lines.reduce((sum, line) => sum + getCents(line), 0)

function isInStock({ product, sku, quantity }: OrderLine) {
  const variant = product.options.find(({ id }) => id === sku)
  const stock = variant?.stock ?? product.stock
  return quantity >= 1 && quantity <= stock
}

/** Returns the products of an order, or an error message if the user can't buy all of them. */
function getOrderLinesOrError(fields: Fields): OrderLine[] | string {
  const isResale = Number(fields.is_sell) === 1
  const requestedLines = parseList(fields.goods)
  const lines = requestedLines.flatMap(({ goods_id, type, sku, num }) => {
    const product = findMallProduct(goods_id, type)
    if (!product) return []
    const quantity = Number(num)
    return [{ product, sku, quantity, cents: getMallPriceInCents(product, sku, isResale) * quantity }]
  })
  const hasRemovedProduct = lines.length < requestedLines.length
  if (!lines.length || hasRemovedProduct) return '商品已下架'
  return lines.every(isInStock) ? lines : '库存不足'
}

/** Returns the shipping fees of the platform and the suppliers in cents, or an error message if a supplier refuses. */
function getShippingFeeOrError(lines: OrderLine[], province: string | undefined): number | string {
  const supplierItems = lines
    .filter(({ product }) => product.type === 1)
    .map(({ sku, quantity }) => ({ sku, number: quantity }))
  const supplierFees = supplierItems.length ? getSupplierFeesOrError(supplierItems, province) : []
  if (typeof supplierFees === 'string') return supplierFees
  const platformFee = sumLines(lines, ({ product, quantity }) =>
    product.type === 2 ? toCents(product.transport) * quantity : 0,
  )
  return supplierFees.reduce((sum, fee) => sum + fee, platformFee)
}

/** Returns the coupons that the user wants to apply to an order, or an error message if one of them isn't allowed. */
function getAppliedCouponsOrError(fields: Fields, me: Person, lines: OrderLine[]) {
  const usableCoupons = getUsableCoupons(me)
  const productCouponIds = parseList<unknown>(fields.single_coupon)
  const platformCoupon = usableCoupons.platformCoupons.find(({ id }) => id === Number(fields.user_coupon_id))
  const pickupCard = usableCoupons.pickupCards.find(({ id }) => id === Number(fields.user_third_coupon_id))
  const productCoupons = usableCoupons.productCoupons.filter(({ id }) => productCouponIds.map(Number).includes(id))

  const requestedIds = [fields.user_coupon_id, fields.user_third_coupon_id, ...productCouponIds].filter(Boolean)
  const appliedCount = [platformCoupon, pickupCard, ...productCoupons].filter(Boolean).length
  const isResale = Number(fields.is_sell) === 1
  if (appliedCount < requestedIds.length || (isResale && appliedCount)) return '优惠券不能使用'

  const couponLimit = sumLines(lines, ({ product, quantity }) => toCents(product.coupon_limit) * quantity)
  if (toCents(platformCoupon?.coupon_money) > couponLimit) return '通用券超过可用金额'
  const isForOtherProduct = productCoupons.some(({ goods_id }) => !lines.some(({ product }) => product.id === goods_id))
  if (isForOtherProduct) return '优惠券不能使用'
  return { platformCoupon, pickupCard, productCoupons }
}

const calculateMemberDiscount = (lines: OrderLine[]) =>
  sumLines(lines, ({ product, cents }) => Math.round((cents * (100 - product.lv_discount)) / 100))

/** Returns what the user who shared the products earns. Only suppliers pay this commission. */
function calculateSharerCommission(lines: OrderLine[]) {
  const supplierLines = lines.filter(({ product }) => product.type === 1)
  return sumLines(supplierLines, ({ cents }) => Math.round((cents * sharerCommissionPercent) / 100))
}

/** Calculates a mall order without relying on the app's amounts. Returns an error message if the order is invalid. */
function calculateOrder(fields: Fields, me: Person) {
  const address = findAddress(me.id, fields.address_id)
  if (!address) return '请填写您的收货信息'
  const lines = getOrderLinesOrError(fields)
  if (typeof lines === 'string') return lines
  const shippingFee = getShippingFeeOrError(lines, address.address?.split('/')[0])
  if (typeof shippingFee === 'string') return shippingFee
  const fullPrice = sumLines(lines, ({ cents }) => cents) + shippingFee
  if (toCents(fields.total_money) !== fullPrice) return '价格有变动，请重新下单'
  const coupons = getAppliedCouponsOrError(fields, me, lines)
  if (typeof coupons === 'string') return coupons

  const isResale = Number(fields.is_sell) === 1
  const isMember = !isResale && Boolean(findActiveTerm(memberships, me.id))
  const memberDiscount = isMember ? calculateMemberDiscount(lines) : 0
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
    sharerCommission: isResale ? 0 : calculateSharerCommission(lines),
    lines,
    ...coupons,
  }
}

const getLineKey = ({ type, goods_id, sku, is_sell }: Fields) => `${type}/${goods_id}/${sku}/${is_sell}`

function removeLinesFromCart(orderedLines: Fields[], me: Person) {
  const orderedKeys = new Set(orderedLines.map(getLineKey))
  const remainingRows = cart.filter((row) => {
    const isInMallCart = row.user_id === me.id && !row.merchant_message_id
    return !isInMallCart || !orderedKeys.has(getLineKey(JSON.parse(row.data || '{}')))
  })
  cart.splice(0, Infinity, ...remainingRows)
}

registerOrderKind(OrderKind.mall, {
  getPriceOrError(fields, me) {
    const order = calculateOrder(fields, me)
    return typeof order === 'string' ? order : order.cents
  },
  onPaid(fields, me, cents) {
    const order = calculateOrder(fields, me)
    if (typeof order === 'string') throw new Error(order)
    if (order.platformCoupon) order.platformCoupon.status = 1
    for (const coupon of order.productCoupons) coupon.used = true
    const orderedLines = parseList(fields.goods)
    removeLinesFromCart(orderedLines, me)
    const orderId = addOrder(me.id, {
      order_type: OrderKind.mall,
      cents,
      orderedMallProducts: orderedLines,
      address_id: fields.address_id,
      // The order page has no row for the shipping fee. Without this remark, its amounts wouldn't add up.
      order_message: order.shippingFee ? `含运费${toYuan(order.shippingFee)}元` : '',
      discount: order.couponDiscount ? toYuan(order.couponDiscount) : '',
      // Despite its name, the order page shows this field as the member discount.
      takefood_user: order.memberDiscount ? toYuan(order.memberDiscount) : '',
    })
    payCommission(fields.share_user_id, orderId, order.lines[0]!.product.title, order.sharerCommission)
    return markCardsUsedForOrder(order.pickupCard ? [order.pickupCard] : [], orderId)
  },
})

export const mallOrderArea: Area = {
  third_goods: {
    doGetOrderDetail({ sku, province }) {
      const fees = getSupplierFeesOrError(parseList(sku), province)
      if (typeof fees === 'string') return ok({ code: 10002, msg: fees, data: null })
      return ok({ code: 1, msg: '成功', data: fees.map((cents) => ({ freight: cents })) })
    },
    handleCheckCoupon: requireLogin(({ goods }, { me }) => {
      const requestedIds = parseList(goods).map(Number)
      const productIds = mallProducts
        .filter((product) => requestedIds.includes(product.type === 1 ? product.third_id : product.id))
        .map(({ id }) => id)
      const coupons = getUsableCoupons(me).productCoupons.filter(({ goods_id }) => productIds.includes(goods_id))
      return ok(coupons.map(({ id, money }) => ({ id, coupon_money: money })))
    }),
  },
}
