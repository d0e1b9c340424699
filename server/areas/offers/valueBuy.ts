import { toCents } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nowInSeconds } from '../../tables.ts'
import { refundOrder, payments } from '../../pay.ts'
import { credit } from '../../data/credits.ts'
import { findOrderById, getOrdersSoldBy } from '../../data/orders.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { findShopById, findShopByOwner, shops } from '../../data/shops.ts'
import {
  allCoupons,
  couponCategories,
  coupons,
  couponsOnSale,
  getCouponOrderNumber,
  redeemCoupon,
  vouchers,
  addMerchantToCoupon,
} from '../../data/valueBuy.ts'
import { toHtmlParagraphs } from '../../data/html.ts'
import { payServiceBack } from '../city/housekeeping.ts'
import { agreeToReturn } from '../backOffice/orders.ts'

const has = (text: unknown, wanted: unknown) => String(text).includes(String(wanted ?? '').trim())
const inClass = (wanted: unknown) => (one: { classify: number }) =>
  !Number(wanted) || Number(wanted) === allCoupons || one.classify === Number(wanted)

const mine = (id: unknown, me: Person) => coupons.find((one) => one.id === Number(id) && one.user_id === me.id)
const myVoucher = (id: unknown, me: Person) => vouchers.find((one) => one.id === Number(id) && one.user_id === me.id)

/** Where a coupon was used, among the buyer's bills. */
const billOf = (order: number) => payments.findIndex((one) => order && one.orderId === order) + 1

/** The shop that somebody may write off for. */
const counter = (merchant_id: unknown, me: Person) => {
  const shop = findShopByOwner(me.id)
  return shop?.id === Number(merchant_id) ? shop : undefined
}

/** By the whole code, as it is scanned, or by the last signs, as people read them out. */
const couponBy = ({ code, merchant_id }: Fields) =>
  coupons.find(
    (one) => one.merchant_id === Number(merchant_id) && String(code).length >= 8 && one.code.endsWith(String(code)),
  )

/** Industries of the city's campaign, by the class of the shop. */
const industries: Record<number, number[]> = { 74: [2], 88: [5], 112: [112], 174: [112], 353: [1, 3], 275: [5] }

const rules = [
  ['返现券', '在指定商超当天消费满额，凭小票和这个码到服务台返现。', '返现进余额，当天到账。'],
  ['抵扣券', '扫商家的收款码，付款时选这张券。', '开奖的手机和付款的手机要是同一部。'],
].map(([title, ...lines]) => ({ title, content: toHtmlParagraphs(...lines) }))

/** Coupons that merchants sell, and how they are used; the city's vouchers, too. */
export const valueBuyArea: Area = {
  coupon: {
    NewIndexList: ({ classify, coupon_title, page }) => {
      const found = couponsOnSale.filter(inClass(classify)).filter((one) => has(one.coupon_title, coupon_title))
      return ok({ list: (page ? paginate(found, page, 15) : found).map(addMerchantToCoupon) })
    },
    IndexList: ({ classify }) => ok({ list: couponsOnSale.filter(inClass(classify)).map(addMerchantToCoupon) }),
    getClassify: () => ok({ classify: Object.fromEntries(couponCategories.slice(1)) }),
    coupon_merchant_list({ classify, merchant_name, page }) {
      const selling = shops
        .filter((shop) => has(shop.merchant_name, merchant_name))
        .map(({ cents, trade, ...shop }) => ({
          ...shop,
          coupon: couponsOnSale.filter((one) => one.merchant_id === shop.id).filter(inClass(classify)),
        }))
      return ok(
        paginate(
          selling.filter(({ coupon }) => coupon.length),
          page,
          15,
        ),
      )
    },
    getMerchantEnd({ classify_one, keyword, page }) {
      const classes = industries[Number(classify_one)] ?? []
      const found = shops
        .filter(({ consume_status, consume_type }) => consume_status === 1 && consume_type === 2)
        .filter((shop) => classes.includes(Number(shop.classify_one)) && has(shop.merchant_name, keyword))
      return ok(
        paginate(found, page, 20).map(({ id, merchant_name, merchant_address, merchant_img }) => ({
          id,
          merchant_name,
          merchant_address,
          img: merchant_img,
        })),
      )
    },
    detail({ coupon_id }) {
      const coupon = couponsOnSale.find((one) => one.id === Number(coupon_id))
      return coupon ? ok(addMerchantToCoupon(coupon)) : refuse('优惠券已下架')
    },
    MerchantList: ({ merchant_id }) =>
      ok({ list: couponsOnSale.filter((one) => one.merchant_id === Number(merchant_id)) }),

    CouponDetail: requireLogin(({ card_id }, { me }) => {
      const held = mine(card_id, me)
      if (!held) return refuse('没有找到这张券')
      const { order_id, used_order, ...coupon } = held
      return ok({
        list: {
          ...coupon,
          merchant_name: findShopById(held.merchant_id)?.merchant_name,
          buy_order_number: getCouponOrderNumber(held),
          create_time: findOrderById(order_id)?.create_time,
          mybill_id: billOf(used_order),
        },
      })
    }),
    CZ_refund: requireLogin(({ out_trade_no, refund_marks }, { me }) => {
      const returned = getOrdersSoldBy(findShopByOwner(me.id)).find(
        (one) => one.status === OrderState.returning && one.order_number === out_trade_no,
      )
      if (returned) return agreeToReturn(returned)
      const service = payServiceBack(me, out_trade_no)
      if (service) return service
      const held = coupons.find(
        (one) => one.user_id === me.id && out_trade_no && getCouponOrderNumber(one) === out_trade_no,
      )
      const order = findOrderById(held?.order_id)
      if (!held || !order) return refuse('没有找到订单')
      if (!refund_marks) return refuse('请输入退款理由')
      if (held.status) return refuse('这张券不能退款')
      // The payment service takes nothing back on the same day, and says it in these words.
      if (order.create_time.startsWith(formatTime(nowInSeconds(), 'YYYY-MM-DD'))) return refuse('客户后台通知地址错误')
      held.status = 4
      order.status = OrderState.refunded
      refundOrder(order.id)
      return ok(null, '退款成功')
    }),

    getCouponGood: requireLogin((fields, { me }) => {
      const held = counter(fields.merchant_id, me) && couponBy(fields)
      return held ? ok({ status: held.status, coupon: held }) : refuse('没有找到订单')
    }),
    CuponCom: requireLogin((fields, { me }) => {
      const held = counter(fields.merchant_id, me) && couponBy(fields)
      const order = findOrderById(held?.order_id)
      if (!held || !order || (fields.order_number && fields.order_number !== order.order_number)) {
        return refuse('没有找到订单')
      }
      if (held.status) return refuse(held.status === 1 ? '这张券已经核销过了' : '这张券已经失效了')
      redeemCoupon(held)
      return ok(null, '核销成功')
    }),

    CouponDetail_zf: requireLogin(({ card_id }, { me }) => {
      const voucher = myVoucher(card_id, me)
      return voucher ? ok({ list: voucher }) : refuse('没有找到这张券')
    }),
    getArticle: () => ok(rules),
    getBigBusiness: () =>
      ok({
        title: '以下商超可用',
        list: shops
          .filter((one) => one.consume_type === 1)
          .map((one) => `${one.merchant_name}，${one.merchant_address}`),
      }),
    checkConsume: requireLogin(({ consume_id }) => {
      const voucher = vouchers.find((one) => one.id === Number(consume_id))
      if (!voucher) return refuse('没有找到这张券')
      if (voucher.status) return refuse('这张券不能再用了')
      const { consume_bigtype, consume_full_money, consume_money } = voucher
      return ok({ title: consume_bigtype, consume_full_money, consume_money })
    }),
    useScCoupon: requireLogin(({ code, merchant_id, consume_id, user_id }, { me }) => {
      const shop = counter(merchant_id, me)
      if (shop?.consume_status !== 1 || shop.consume_type !== 1) return refuse('您不是大商超店铺')
      const holder = findPersonById(user_id)
      const voucher = holder && myVoucher(consume_id, holder)
      if (voucher?.code !== code || voucher?.consume_type !== 1) return refuse('没有找到这张券')
      if (voucher.status) return refuse('这张券不能再用了')
      voucher.status = 1
      credit(user_id, '超市返现', toCents(voucher.consume_money))
      return ok(null, '返现成功')
    }),
  },
}
