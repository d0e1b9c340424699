/*
 * Serves the coupon pages for browsing and searching, and lets customers view and refund coupons
 * and merchants redeem them. Two kinds of records run side by side: coupons bought from a shop,
 * which are tied to an order, and city vouchers, which are checked by their own status. Handlers
 * look up a record together with its owner or shop, refuse with a message at the first failed
 * check, and change the shared rows only after the last one. That status change is what stops a
 * coupon or voucher from being refunded, redeemed or cashed in twice.
 */
import { toCents } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { creditUserBalance } from '../../data/credits.ts'
import { toHtmlParagraphs } from '../../data/html.ts'
import { findOrderById, getOrdersSoldBy } from '../../data/orders.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { findShopById, findShopByOwner, shops } from '../../data/shops.ts'
import {
  allCouponsCategoryId,
  couponCategories,
  couponStatus,
  userCoupons,
  couponsOnSale,
  getCouponOrderNumber,
  redeemCoupon,
  cityVouchers,
  toCouponWithMerchant,
  voucherType,
} from '../../data/valueBuy.ts'
import { getBillId, refundOrder, payments } from '../../pay.ts'
import { nowInSeconds } from '../../tables.ts'
import { acceptReturnAndRefund } from '../backOffice/orders.ts'
import { refundServiceOrder } from '../city/housekeeping.ts'

/**
 * A missing keyword becomes an empty string, which every text contains, so a search without a
 * keyword keeps all rows.
 */
const containsKeyword = (text: unknown, keyword: unknown) => String(text).includes(String(keyword ?? '').trim())

/** Returns the coupons on sale in a category, or all coupons on sale if no category was chosen. */
function getCouponsInCategory(categoryId: unknown) {
  const id = Number(categoryId)
  // A missing or non-numeric category becomes NaN, which is falsy like 0, so these requests also
  // get all coupons.
  if (!id || id === allCouponsCategoryId) return couponsOnSale
  return couponsOnSale.filter((coupon) => coupon.classify === id)
}

/**
 * Also compares the owner, so the id of someone else's coupon gives undefined, just like an
 * unknown id.
 */
const findUserCoupon = (id: unknown, user: Person) =>
  userCoupons.find((coupon) => coupon.id === Number(id) && coupon.user_id === user.id)
const findUserCityVoucher = (id: unknown, user: Person) =>
  cityVouchers.find((voucher) => voucher.id === Number(id) && voucher.user_id === user.id)

/** Returns the id of the bill for an order, or 0 if there is none. */
function getBillIdOfOrder(orderId: number) {
  // Payments that don't belong to an order also have the order id 0, so don't search for it.
  if (!orderId) return 0
  const payment = payments.find((row) => row.orderId === orderId)
  return payment ? getBillId(payment) : 0
}

/** Returns the shop with this id if the user owns that shop. Merchants can only redeem their own shop's coupons. */
function findOwnShop(merchantId: unknown, user: Person) {
  const ownShop = findShopByOwner(user.id)
  // Without a shop, the left side is undefined, which never equals a number, so users who own no
  // shop get undefined.
  return ownShop?.id === Number(merchantId) ? ownShop : undefined
}

/** Finds a customer's coupon by its redemption code. Merchants can also enter just the last eight characters. */
function findCouponByRedemptionCode({ code, merchant_id }: Fields) {
  const enteredCode = String(code)
  if (enteredCode.length < 8) return undefined
  // `endsWith` accepts both the full code and its ending. The shop must match too, so a code from
  // another shop isn't found. Callers first check with `findOwnShop` that the shop belongs to the
  // user.
  return userCoupons.find((coupon) => coupon.merchant_id === Number(merchant_id) && coupon.code.endsWith(enteredCode))
}

/** Shop category ids for each industry in the city's voucher campaign, keyed by industry id. */
const campaignIndustries: Record<number, number[]> = {
  74: [2],
  88: [5],
  112: [112],
  174: [112],
  353: [1, 3],
  275: [5],
}

/**
 * The first string of a row becomes the title and the remaining ones become the paragraphs of its
 * content.
 */
const voucherRules = [
  ['返现券', '在指定商超当天消费满额，凭小票和这个码到服务台返现。', '返现进余额，当天到账。'],
  ['抵扣券', '扫商家的收款码，付款时选这张券。', '开奖的手机和付款的手机要是同一部。'],
].map(([title, ...lines]) => ({ title, content: toHtmlParagraphs(...lines) }))

/** Handles requests about merchants' coupons and city vouchers. */
export const valueBuyArea: Area = {
  coupon: {
    NewIndexList: ({ classify, coupon_title, page }) => {
      // Filters before paginating, so page numbers count matching coupons rather than all coupons.
      const matches = getCouponsInCategory(classify).filter((coupon) =>
        containsKeyword(coupon.coupon_title, coupon_title),
      )
      // A request without a page number asks for all coupons at once.
      const requestedCoupons = page ? paginate(matches, page, 15) : matches
      return ok({ list: requestedCoupons.map(toCouponWithMerchant) })
    },
    IndexList: ({ classify }) => ok({ list: getCouponsInCategory(classify).map(toCouponWithMerchant) }),
    // Leaves out the first category and turns the remaining pairs into an object.
    getClassify: () => ok({ classify: Object.fromEntries(couponCategories.slice(1)) }),
    coupon_merchant_list({ classify, merchant_name, page }) {
      const matches = shops.filter((shop) => containsKeyword(shop.merchant_name, merchant_name))
      // Takes `cents` and `trade` out of the shop, so that the reply doesn't contain them, and
      // adds the shop's coupons from the chosen category.
      const matchesWithCoupons = matches.map(({ cents, trade, ...shop }) => ({
        ...shop,
        coupon: getCouponsInCategory(classify).filter((coupon) => coupon.merchant_id === shop.id),
      }))
      // Drops shops without a matching coupon before paginating. Otherwise a page could hold fewer
      // than 15 sellers, or none, although more follow.
      const sellers = matchesWithCoupons.filter(({ coupon }) => coupon.length)
      return ok(paginate(sellers, page, 15))
    },
    getMerchantEnd({ classify_one, keyword, page }) {
      // An unknown industry gets an empty list, so no shop matches. Industry 353, for example,
      // gives [1, 3], so a shop whose `classify_one` is 3 is listed and one with 2 isn't.
      const shopCategories = campaignIndustries[Number(classify_one)] ?? []
      const matches = shops
        .filter(({ consume_status, consume_type }) => consume_status === 1 && consume_type === 2)
        .filter((shop) => shopCategories.includes(Number(shop.classify_one)))
        .filter((shop) => containsKeyword(shop.merchant_name, keyword))
      return ok(
        paginate(matches, page, 20).map(({ id, merchant_name, merchant_address, merchant_img }) => ({
          id,
          merchant_name,
          merchant_address,
          img: merchant_img,
        })),
      )
    },
    detail({ coupon_id }) {
      const coupon = couponsOnSale.find(({ id }) => id === Number(coupon_id))
      return coupon ? ok(toCouponWithMerchant(coupon)) : refuse('优惠券已下架')
    },
    MerchantList: ({ merchant_id }) =>
      ok({ list: couponsOnSale.filter((coupon) => coupon.merchant_id === Number(merchant_id)) }),

    CouponDetail: requireLogin(({ card_id }, { me }) => {
      const userCoupon = findUserCoupon(card_id, me)
      if (!userCoupon) return refuse('没有找到这张券')
      // Keeps the two internal order ids out of the reply, which contains values looked up from
      // them instead.
      const { order_id, used_order, ...coupon } = userCoupon
      // The purchase details come from `order_id`, but the bill comes from `used_order`.
      // `mybill_id` is 0 as long as no payment belongs to that order.
      return ok({
        list: {
          ...coupon,
          merchant_name: findShopById(coupon.merchant_id)?.merchant_name,
          buy_order_number: getCouponOrderNumber(userCoupon),
          create_time: findOrderById(order_id)?.create_time,
          mybill_id: getBillIdOfOrder(used_order),
        },
      })
    }),
    /** Refunds an order, which can be a returned purchase, a housekeeping service or an unused coupon. */
    CZ_refund: requireLogin(({ out_trade_no: orderNumber, refund_marks: reason }, { me }) => {
      // The same request serves merchants and customers, so the kinds of orders are tried in turn.
      // This first search covers orders sold by the user's own shop that are being returned.
      const returnedOrder = getOrdersSoldBy(findShopByOwner(me.id)).find(
        (order) => order.status === OrderState.returning && order.order_number === orderNumber,
      )
      if (returnedOrder) return acceptReturnAndRefund(returnedOrder)
      const serviceRefundReply = refundServiceOrder(me, orderNumber)
      // A falsy reply means that the number doesn't belong to a housekeeping order, so the search
      // goes on with coupons.
      if (serviceRefundReply) return serviceRefundReply

      // The check of `orderNumber` keeps a request without a number from matching a coupon that
      // has no order number either.
      const userCoupon = userCoupons.find(
        (coupon) => coupon.user_id === me.id && orderNumber && getCouponOrderNumber(coupon) === orderNumber,
      )
      const order = findOrderById(userCoupon?.order_id)
      if (!userCoupon || !order) return refuse('没有找到订单')
      if (!reason) return refuse('请输入退款理由')
      if (userCoupon.status !== couponStatus.unused) return refuse('这张券不能退款')
      // The payment service refuses refunds on the day of the purchase, with this misleading error message.
      if (order.create_time.startsWith(formatTime(nowInSeconds(), 'YYYY-MM-DD'))) return refuse('客户后台通知地址错误')
      // From here on the coupon is no longer unused, so a second request with the same order
      // number stops at the status check above and doesn't refund again.
      userCoupon.status = couponStatus.expired
      order.status = OrderState.refunded
      refundOrder(order.id)
      return ok(null, '退款成功')
    }),

    getCouponGood: requireLogin((fields, { me }) => {
      // If the shop isn't the user's own, `&&` skips the search, and the reply is the same as for
      // an unknown code. Coupons are returned whatever their status, while `CuponCom` accepts just
      // unused ones.
      const coupon = findOwnShop(fields.merchant_id, me) && findCouponByRedemptionCode(fields)
      return coupon ? ok({ status: coupon.status, coupon }) : refuse('没有找到订单')
    }),
    CuponCom: requireLogin((fields, { me }) => {
      const coupon = findOwnShop(fields.merchant_id, me) && findCouponByRedemptionCode(fields)
      const order = findOrderById(coupon?.order_id)
      // If the merchant has scanned the code, the app also sends the order number.
      const isOtherOrder = fields.order_number && fields.order_number !== order?.order_number
      if (!coupon || !order || isOtherOrder) return refuse('没有找到订单')
      // Used coupons are checked first to get their own message. Every other status except unused
      // gets the general one below.
      if (coupon.status === couponStatus.used) return refuse('这张券已经核销过了')
      if (coupon.status !== couponStatus.unused) return refuse('这张券已经失效了')
      redeemCoupon(coupon)
      return ok(null, '核销成功')
    }),

    CouponDetail_zf: requireLogin(({ card_id }, { me }) => {
      const voucher = findUserCityVoucher(card_id, me)
      return voucher ? ok({ list: voucher }) : refuse('没有找到这张券')
    }),
    getArticle: () => ok(voucherRules),
    getBigBusiness: () =>
      ok({
        title: '以下商超可用',
        list: shops
          .filter((shop) => shop.consume_type === 1)
          .map((shop) => `${shop.merchant_name}，${shop.merchant_address}`),
      }),
    checkConsume: requireLogin(({ consume_id }) => {
      const voucher = cityVouchers.find(({ id }) => id === Number(consume_id))
      if (!voucher) return refuse('没有找到这张券')
      // This lookup doesn't change the voucher, so `useScCoupon` has to check the status again
      // when the cashback is paid out.
      if (voucher.status !== couponStatus.unused) return refuse('这张券不能再用了')
      const { consume_bigtype, consume_full_money, consume_money } = voucher
      return ok({ title: consume_bigtype, consume_full_money, consume_money })
    }),
    useScCoupon: requireLogin(({ code, merchant_id, consume_id, user_id }, { me }) => {
      const shop = findOwnShop(merchant_id, me)
      // Also refuses users without a matching shop, because `undefined` isn't 1. Cashback needs
      // `consume_type` 1, the same type that `getBigBusiness` lists, whereas the campaign shops in
      // `getMerchantEnd` have type 2.
      if (shop?.consume_status !== 1 || shop.consume_type !== 1) return refuse('您不是大商超店铺')
      const customer = findPersonById(user_id)
      // The logged-in user is the merchant here, so the voucher is looked up under the customer
      // named in the request.
      const voucher = customer && findUserCityVoucher(consume_id, customer)
      // If no voucher was found, its type is undefined and differs from `cashback`, so this line
      // refuses even when `code` is missing too. The lines below can rely on a voucher.
      if (voucher?.code !== code || voucher?.consume_type !== voucherType.cashback) return refuse('没有找到这张券')
      if (voucher.status !== couponStatus.unused) return refuse('这张券不能再用了')
      // Marks the voucher as used along with the credit, so that repeating the request is refused
      // above and the balance is credited once.
      voucher.status = couponStatus.used
      creditUserBalance(user_id, '超市返现', toCents(voucher.consume_money))
      return ok(null, '返现成功')
    }),
  },
}
