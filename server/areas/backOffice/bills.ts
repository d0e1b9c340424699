import { toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind, pickupCardKinds } from '../../../src/records/orderKind.ts'
import { ok, paginate, refuse, type Area, type Fields } from '../../area.ts'
import { requireMerchant } from '../../requireMerchant.ts'
import { nowInSeconds } from '../../tables.ts'
import {
  beefOrderKind,
  getBillId,
  campusCardTopUpKind,
  chipSaleKind,
  jlbSchoolFeeKind,
  payments,
  orderFeeKind,
  getPaymentMethodName,
  type Payment,
} from '../../pay.ts'
import { paidWithCards } from '../../data/coupons.ts'
import { orders } from '../../data/orders.ts'
import type { Shop } from '../../data/shops.ts'
import { coupons, vouchers } from '../../data/valueBuy.ts'
import { getShopIncome, getIncomeKind, withdrawals } from '../../data/wallets.ts'
import { numberOf } from '../customer/bills.ts'

/** Kinds that only the server tells apart, as a merchant knows them. */
const asBilled: Record<number, number> = {
  [orderFeeKind]: OrderKind.goods,
  [beefOrderKind]: OrderKind.goods,
  [chipSaleKind]: OrderKind.outsideTheApp,
  [campusCardTopUpKind]: OrderKind.schoolCard,
  [jlbSchoolFeeKind]: OrderKind.schoolCard,
  [OrderKind.housekeeping]: OrderKind.smartOrder,
}

const day = (time: number) => formatTime(time, 'YYYY-MM-DD')
const has = (wanted: unknown, own: number) => String(wanted).split(',').map(Number).includes(own)

/** A payment as the merchant who got it sees it; its id is its place among all. */
function billOf(payment: Payment) {
  const { fields, cents, subsidy, paidAt, orderId, personId } = payment
  const kind = asBilled[getIncomeKind(payment)] ?? getIncomeKind(payment)
  const voucher = subsidy ? vouchers.find((one) => one.id === Number(fields.user_coupon_id)) : undefined
  const coupon = coupons.find((one) => orderId && one.used_order === orderId)
  const cards = paidWithCards(fields.user_third_coupon_id, personId)
  const total = cents + subsidy + cards.cents
  return {
    total,
    payment,
    voucher,
    record: {
      id: getBillId(payment),
      order_number: numberOf(payment),
      order_type: kind === OrderKind.scanToPay && !personId ? OrderKind.outsideTheApp : kind,
      is_coupon: voucher || coupon ? 1 : 0,
      order_pay_way: `${getPaymentMethodName(payment)}支付`,
      // Where a card comes first, this is the rest; elsewhere the card is a part of it.
      order_price: toYuan(pickupCardKinds.includes(kind) ? cents : cents + cards.cents),
      now_money: toYuan(total),
      subsidy: subsidy ? toYuan(subsidy) : '',
      discount: coupon?.discount ?? voucher?.consume_money ?? 0,
      money: coupon?.price ?? '',
      pay_time: paidAt,
    },
    /** What only the bill itself says. */
    more: {
      total_price: toYuan(total),
      price: coupon?.price ?? '',
      main_title: coupon?.coupon_title ?? (voucher && `${voucher.consume_bigtype}券`) ?? '',
      consume_number: coupon?.code ?? voucher?.code ?? '',
      thirdCouponInfo: cards.info,
    },
  }
}
type Bill = ReturnType<typeof billOf>

/** What a shop was paid, the latest first. */
const billsOf = (shop: Shop) =>
  payments
    .filter((one) => one.shopId === shop.id && one.paidAt)
    .toSorted((one, other) => other.paidAt - one.paidAt)
    .map(billOf)
const keptBy = (shop: Shop) => billsOf(shop).filter(({ payment }) => !payment.refundedAt)

const total = (bills: Bill[]) => toYuan(bills.reduce((sum, bill) => sum + bill.total, 0))
const pageOf = (bills: Bill[], page: unknown) => ({
  count: bills.length,
  total_money: total(bills),
  order: paginate(bills, page, 15).map(({ record }) => record),
})

/** 1 withdrawn, 2 not yet; 3 can't be: it went back, or waits until the customer has what he bought. */
function settlementOf(shop: Shop) {
  const available = new Set(getShopIncome(shop))
  const last = Math.max(0, ...withdrawals.filter(({ shopId }) => shopId === shop.id).map(({ time }) => time))
  return ({ payment }: Bill) => (!available.has(payment) ? 3 : payment.paidAt < last ? 1 : 2)
}

/** What was paid by the shop's code, whoever paid with what. */
export const collectedBy = (shop: Shop) =>
  keptBy(shop).filter(({ record }) =>
    [OrderKind.outsideTheApp, OrderKind.scanToPay, OrderKind.scanWithCard].includes(Number(record.order_type)),
  )
/** In the app one can use vouchers for it. */
const collectionsOf = (shop: Shop) =>
  collectedBy(shop).filter(({ record }) => Number(record.order_type) !== OrderKind.outsideTheApp)
const collection = ({ record, total, payment }: Bill) => ({
  id: record.id,
  order_number: record.order_number,
  pay_time: record.pay_time,
  total_price: toYuan(total),
  now_money: record.order_price,
  is_coupon: payment.subsidy ? 1 : 0,
  subsidy: record.subsidy,
})

const ownBill = (bills: Bill[], { id }: Fields) => bills.find(({ record }) => record.id === Number(id))

/** What a merchant took in, for himself only, and the vouchers with which people paid him. */
export const merchantBillArea: Area = {
  merchant: {
    getAllOrder: requireMerchant(({ page, order_type, is_coupon, startingTime, endTime }, shop) => {
      const all = keptBy(shop)
      const every = !Number(order_type) && String(order_type ?? 0) === '0'
      const found = all.filter(
        ({ record }) =>
          // The whole list names no kind, and means bills with and without coupons.
          (every || (has(order_type, Number(record.order_type)) && has(is_coupon, record.is_coupon))) &&
          (!startingTime || day(record.pay_time) >= startingTime) &&
          (!endTime || day(record.pay_time) <= endTime),
      )
      const today = all.filter(({ record }) => day(record.pay_time) === day(nowInSeconds()))
      return ok({ ...pageOf(found, page), today_money: total(today) })
    }),
    orderDetail: requireMerchant((fields, shop) => {
      const bill = ownBill(billsOf(shop), fields)
      return bill ? ok({ ...bill.record, ...bill.more }) : refuse('没有找到账单')
    }),
    financeTotal: requireMerchant(({ page, status }, shop) => {
      const settlement = settlementOf(shop)
      return ok(
        pageOf(
          billsOf(shop).filter((bill) => settlement(bill) === Number(status)),
          page,
        ),
      )
    }),
    couponOrder: requireMerchant(({ page }, shop) => {
      const sold = orders.filter(
        ({ order_type, order_pay_way, merchant_message_id: seller }) =>
          order_type === OrderKind.coupon && order_pay_way && seller && seller.id === shop.id,
      )
      return ok(
        paginate(sold, page, 15).map(({ id, order_number, order_pay_way, create_time, order_price }) => ({
          id,
          order_number,
          order_pay_way: `${order_pay_way}支付`,
          status: coupons.find((one) => one.order_id === id)?.status ?? 1,
          pay_time: new Date(create_time).getTime() / 1000,
          order_price,
        })),
      )
    }),
    consumerCouponOrder: requireMerchant(({ page }, shop) =>
      ok(
        paginate(
          keptBy(shop).filter(({ voucher }) => voucher),
          page,
          15,
        ).map(({ record, voucher }) => ({
          consume_number: voucher!.code,
          consume_full_money: voucher!.consume_full_money,
          consume_money: voucher!.consume_money,
          use_time: record.pay_time,
          order_id: record.id,
        })),
      ),
    ),
  },
  user: {
    getCouponList: requireMerchant(({ page }, shop) => ok(paginate(collectionsOf(shop), page).map(collection))),
    couponDetail: requireMerchant((fields, shop) => {
      const bill = ownBill(collectionsOf(shop), fields)
      if (!bill) return refuse('没有找到这笔收款')
      const { main_title, consume_number } = bill.more
      return ok({
        ...collection(bill),
        order_pay_way: bill.record.order_pay_way,
        order: `42000${bill.payment.paidAt}${String(bill.record.id).padStart(5, '0')}`,
        consume_title: main_title,
        consume_number,
      })
    }),
  },
}
