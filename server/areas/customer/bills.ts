import { toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { nowInSeconds } from '../../tables.ts'
import { getBillId, payments, getPaymentMethodName, type Payment } from '../../pay.ts'
import { getCommissions } from '../../data/commissions.ts'
import { paidWithCards } from '../../data/coupons.ts'
import { doorSupplier } from '../../data/doors.ts'
import { findOrderById } from '../../data/orders.ts'
import { findPersonById, toPublicRecord, type Person } from '../../data/people.ts'
import { findShopById } from '../../data/shops.ts'
import { getIncomeKind, findPaidOrder } from '../../data/wallets.ts'

/** What kinds of orders are called on a bill; the others are known by the way of payment. */
const categories: Record<number, string> = {
  1: '商家购物',
  3: '超值购',
  6: '食堂点餐',
  8: '智能订单',
  9: '民宿',
  10: '外卖',
  11: '跑腿',
  24: 'Lumaro商城',
  25: '会员',
  26: '礼品卡',
  27: '团长',
}

/** A bill's number: that of its order, or one of its own. */
export const numberOf = (payment: Payment) =>
  findPaidOrder(payment)?.order_number ?? `QH${formatTime(payment.paidAt, 'YYYYMMDDhhmm')}${getBillId(payment)}`

/**
 * What somebody has paid and got back, the latest first. A bill's id is the place of its payment among all; what came
 * back leads to the same bill.
 */
const billsOf = (me: Person) =>
  payments
    .flatMap((payment, index) => {
      const { personId, paidAt, refundedAt, cents } = payment
      if (personId !== me.id || !paidAt) return []
      const bill = { id: index + 1, payment, time: paidAt, cents }
      return refundedAt ? [bill, { ...bill, time: refundedAt, cents: -cents }] : [bill]
    })
    .toSorted((one, other) => other.time - one.time)

const day = (time: number) => formatTime(time, 'YYYY-MM-DD')
/** Days come with or without zeros: 2024-05-7. */
const written = (date = '') => date.trim().replace(/-(\d)(?=-|$)/g, '-0$1')
const total = (bills: ReturnType<typeof billsOf>) => toYuan(bills.reduce((sum, { cents }) => sum + cents, 0))

/** Who was paid, where no order says so. */
function payeeOf({ payee, shopId }: Payment) {
  const merchant_name = payee?.name ?? (findShopById(shopId) ?? doorSupplier(shopId))?.merchant_name
  return merchant_name ? { merchant_name } : null
}

/** The bills of what people have paid, and what they earned by sharing. */
export const billArea: Area = {
  user: {
    MyBillList: requireLogin(({ page, dateran }, { me }) => {
      const [from, to] = String(dateran ?? '')
        .split('至')
        .map(written)
      const all = billsOf(me)
      const within = all.filter(({ time }) => day(time) >= from! && (!to || day(time) <= to))
      return ok({
        today_money: total(all.filter(({ time }) => day(time) === day(nowInSeconds()))),
        count: within.length,
        total_money: total(within),
        list: paginate(within, page, 15).map(({ id, payment, time, cents }) => {
          const name = categories[getIncomeKind(payment)]
          const what = cents < 0 ? '退款' : ''
          return {
            id,
            pay_time: formatTime(time),
            classify: name ? { name: name + what } : null,
            pay_type: getPaymentMethodName(payment) + (what || '支付'),
            pay_money: toYuan(cents),
          }
        }),
      })
    }),
    getMyBill: requireLogin(({ id }, { me }) => {
      const bill = billsOf(me).find((one) => one.id === Number(id))
      if (!bill) return refuse('没有找到账单')
      const { payment } = bill
      const order = findPaidOrder(payment)
      const cards = paidWithCards(payment.fields.user_third_coupon_id, me.id)
      return ok({
        merchant: order?.merchant_message_id || payeeOf(payment),
        order_number: numberOf(payment),
        create_time: order?.create_time ?? formatTime(payment.paidAt),
        // A return that the shop has agreed to would still say that it is under way.
        status: payment.refundedAt ? OrderState.refunded : (order?.status ?? OrderState.done),
        pay_type: getPaymentMethodName(payment),
        thirdCouponInfo: cards.info,
        orderInfo: {
          deposit: toYuan(payment.cents + cards.cents),
          order_type: order?.order_type ?? payment.orderType,
          order_price: toYuan(payment.cents),
        },
      })
    }),
    share_order: requireLogin(({ page }, { me }) =>
      ok(
        paginate(getCommissions(me), page, 15).map(({ id, order_number, pay_time, earned }) => ({
          id,
          order_number,
          pay_time,
          order_price: earned,
        })),
      ),
    ),
    share_detail: requireLogin(({ order_number }, { me }) => {
      const found = getCommissions(me).find((one) => one.order_number === order_number)
      if (!found) return refuse('没有找到这笔佣金，买家可能退款了')
      const { buyer, order_id, create_time, status, goods_name, earned, price } = found
      return ok({
        users: toPublicRecord(findPersonById(buyer)!),
        share_money: earned,
        order_number: found.order_number,
        create_time,
        status: findOrderById(order_id)?.status ?? status,
        goods_name,
        order_price: price,
      })
    }),
  },
}
