import { toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { getCommissions } from '../../data/commissions.ts'
import { getPickupCardPayment } from '../../data/coupons.ts'
import { findDoorSupplier } from '../../data/doors.ts'
import { findOrderById } from '../../data/orders.ts'
import { findPersonById, toPublicUserRecord, type Person } from '../../data/people.ts'
import { gasCompanyId } from '../../data/places.ts'
import { platformCouponKind } from '../../data/samplePayments.ts'
import { findShopById } from '../../data/shops.ts'
import { findPaidOrder, formatIsoDate, getPaymentOrderType } from '../../data/wallets.ts'
import {
  beefOrderKind,
  campusCardTopUpKind,
  chipSaleKind,
  getBillId,
  getPaymentMethodName,
  jlbSchoolFeeKind,
  orderFeeKind,
  payments,
  type Payment,
} from '../../pay.ts'
import { nowInSeconds } from '../../tables.ts'
import { feedOrders } from '../farm/feeding.ts'

/** Bill categories, keyed by order type. The second part of the type makes TypeScript report missing order types. */
const categoryNames: Record<number, string> & Record<Exclude<OrderKind, typeof OrderKind.withdrawal>, string> = {
  [OrderKind.goods]: '商家购物',
  [OrderKind.outsideTheApp]: '扫码付款',
  [OrderKind.coupon]: '超值购',
  [OrderKind.schoolCard]: '校园卡',
  [OrderKind.meal]: '食堂点餐',
  [OrderKind.schoolFee]: '学校缴费',
  [OrderKind.smartOrder]: '智能订单',
  [OrderKind.homestay]: '民宿',
  [OrderKind.takeaway]: '外卖',
  [OrderKind.errand]: '跑腿',
  [OrderKind.scanToPay]: '扫码付款',
  [OrderKind.scanWithCard]: '扫码付款',
  [OrderKind.utilities]: '水费',
  [OrderKind.ticket]: '门票',
  [OrderKind.housekeeping]: '家政',
  [OrderKind.jobOffer]: '招聘',
  [OrderKind.memberShop]: '会员商店',
  [OrderKind.mall]: 'Lumaro商城',
  [OrderKind.membership]: '会员',
  [OrderKind.pickupCard]: '礼品卡',
  [OrderKind.groupLeader]: '团长',
  [OrderKind.doorsOnCredit]: '木门五金',
  [OrderKind.doorsReserved]: '木门五金',
  [OrderKind.doorsBySalesman]: '木门五金',
  [OrderKind.express]: '商家购物',
  [OrderKind.storedCard]: '臻享卡',
  [OrderKind.beef]: '牛肉',
  [OrderKind.doorRepair]: '门窗维修',
  [orderFeeKind]: '货运',
  [beefOrderKind]: '牛肉',
  [chipSaleKind]: '买牛',
  [campusCardTopUpKind]: '校园卡',
  [jlbSchoolFeeKind]: '学校缴费',
  [platformCouponKind]: '扫码付款',
}

/** Returns the category of a payment, or undefined for an unknown order type. */
function findCategoryName(payment: Payment) {
  const orderType = getPaymentOrderType(payment)
  const isGasBill = orderType === OrderKind.utilities && payment.shopId === gasCompanyId
  if (isGasBill) return '燃气费'
  const isFeedOrder = orderType === orderFeeKind && feedOrders.some(({ id }) => id === payment.orderId)
  if (isFeedOrder) return '饲料'
  return categoryNames[orderType]
}

/** Returns the order number to show in a bill. For a payment without an order, generates a number. */
export function getBillNumber(payment: Payment) {
  const order = findPaidOrder(payment)
  if (order) return order.order_number
  return `QH${formatTime(payment.paidAt, 'YYYYMMDDhhmm')}${getBillId(payment)}`
}

interface Bill {
  id: number
  payment: Payment
  /** When the money was paid or refunded, in Unix seconds. */
  time: number
  /** Negative for a refund. */
  cents: number
}

/** Returns a user's payments and refunds, newest first. A payment and its refund are two bills with the same ID. */
function getPaymentsAndRefunds(user: Person): Bill[] {
  const bills: Bill[] = []
  for (const payment of payments) {
    const { personId, paidAt, refundedAt, cents } = payment
    if (personId !== user.id || !paidAt) continue
    const id = getBillId(payment)
    bills.push({ id, payment, time: paidAt, cents })
    if (refundedAt) bills.push({ id, payment, time: refundedAt, cents: -cents })
  }
  return bills.toSorted((a, b) => b.time - a.time)
}

const getBillTotalInYuan = (bills: Bill[]) => toYuan(bills.reduce((sum, { cents }) => sum + cents, 0))

/** Adds missing leading zeros to a date such as "2024-05-7", so that dates can be compared as strings. */
function addLeadingZeros(date: string) {
  const singleDigitMonthOrDay = /-(\d)(?=-|$)/g
  return date.trim().replace(singleDigitMonthOrDay, '-0$1')
}

/** Parses a date range such as "2024-05-01 至 2024-05-7". Without an end date, `to` is an empty string. */
function parseDateRange(dateRange: unknown) {
  const [from = '', to = ''] = String(dateRange ?? '').split('至')
  return { from: addLeadingZeros(from), to: addLeadingZeros(to) }
}

/**
 * Returns the `merchant` field of a bill without an order. Contains the payee's name, even if the payee isn't a shop.
 */
function createPayeeField({ payee, shopId }: Payment) {
  const shop = findShopById(shopId) ?? findDoorSupplier(shopId)
  const payeeName = payee?.name ?? shop?.merchant_name
  return payeeName ? { merchant_name: payeeName } : null
}

function toBillRecord({ id, payment, time, cents }: Bill) {
  const categoryName = findCategoryName(payment)
  const paymentMethod = getPaymentMethodName(payment)
  const isRefund = cents < 0
  const title = isRefund ? `${categoryName}退款` : categoryName
  return {
    id,
    pay_time: formatTime(time),
    classify: categoryName ? { name: title } : null,
    pay_type: isRefund ? `${paymentMethod}退款` : `${paymentMethod}支付`,
    pay_money: toYuan(cents),
  }
}

/** The user's bills, and the commissions that the user has earned by sharing products. */
export const billArea: Area = {
  user: {
    MyBillList: requireLogin(({ page, dateran }, { me }) => {
      const { from, to } = parseDateRange(dateran)
      const allBills = getPaymentsAndRefunds(me)
      const today = formatIsoDate(nowInSeconds())
      const todaysBills = allBills.filter(({ time }) => formatIsoDate(time) === today)
      const billsInRange = allBills.filter(
        ({ time }) => formatIsoDate(time) >= from && (!to || formatIsoDate(time) <= to),
      )
      return ok({
        today_money: getBillTotalInYuan(todaysBills),
        count: billsInRange.length,
        total_money: getBillTotalInYuan(billsInRange),
        list: paginate(billsInRange, page, 15).map(toBillRecord),
      })
    }),
    getMyBill: requireLogin(({ id }, { me }) => {
      const bill = getPaymentsAndRefunds(me).find((row) => row.id === Number(id))
      if (!bill) return refuse('没有找到账单')
      const { payment } = bill
      const order = findPaidOrder(payment)
      const cards = getPickupCardPayment(payment.fields.user_third_coupon_id, me.id)
      return ok({
        merchant: order?.merchant_message_id || createPayeeField(payment),
        order_number: getBillNumber(payment),
        create_time: order?.create_time ?? formatTime(payment.paidAt),
        // After a refund, the status of the order itself may still be "returning".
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
      const commission = getCommissions(me).find((row) => row.order_number === order_number)
      if (!commission) return refuse('没有找到这笔佣金，买家可能退款了')
      const { buyer, order_id, create_time, status, goods_name, earned, price } = commission
      return ok({
        users: toPublicUserRecord(findPersonById(buyer)!),
        share_money: earned,
        order_number: commission.order_number,
        create_time,
        status: findOrderById(order_id)?.status ?? status,
        goods_name,
        order_price: price,
      })
    }),
  },
}
