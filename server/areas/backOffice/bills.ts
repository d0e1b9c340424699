import { toYuan } from '../../../src/common/money.ts'
import { OrderKind, pickupCardKinds } from '../../../src/records/orderKind.ts'
import { ok, paginate, refuse, type Area, type Fields } from '../../area.ts'
import { getPickupCardPayment } from '../../data/coupons.ts'
import { orders } from '../../data/orders.ts'
import { platformCouponKind, thirdPartyCouponKind } from '../../data/samplePayments.ts'
import type { Shop } from '../../data/shops.ts'
import { userCoupons, cityVouchers } from '../../data/valueBuy.ts'
import {
  formatIsoDate,
  getCreditedCents,
  getCreditedPayments,
  getPaymentOrderType,
  getTurnoverInCents,
  withdrawals,
} from '../../data/wallets.ts'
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
import { requireMerchant } from '../../requireMerchant.ts'
import { nowInSeconds } from '../../tables.ts'
import { getBillNumber } from '../customer/bills.ts'

/** Maps special order types to the ordinary types that merchants see in their bills. */
const orderTypesInBills: Record<number, number> = {
  [orderFeeKind]: OrderKind.goods,
  [beefOrderKind]: OrderKind.goods,
  [chipSaleKind]: OrderKind.outsideTheApp,
  [campusCardTopUpKind]: OrderKind.schoolCard,
  [jlbSchoolFeeKind]: OrderKind.schoolCard,
  [OrderKind.housekeeping]: OrderKind.smartOrder,
  // In `OrderKind`, these two numbers mean something else.
  [platformCouponKind]: 30,
  [thirdPartyCouponKind]: 14,
}

const pageSize = 15

/** Creates a merchant's bill for a payment that the shop has received. */
function createShopBill(payment: Payment) {
  const { fields, cents, subsidy, paidAt, orderId, personId } = payment
  const actualOrderType = getPaymentOrderType(payment)
  const orderType = orderTypesInBills[actualOrderType] ?? actualOrderType
  const isPaidOutsideApp = orderType === OrderKind.scanToPay && !personId
  const cityVoucher = subsidy ? cityVouchers.find(({ id }) => id === Number(fields.user_coupon_id)) : undefined
  const coupon = orderId ? userCoupons.find(({ used_order }) => used_order === orderId) : undefined
  const cards = getPickupCardPayment(fields.user_third_coupon_id, personId)
  const totalCents = getTurnoverInCents(payment)
  return {
    totalCents,
    payment,
    cityVoucher,
    /** Fields that both the list of bills and the bill's own page show. */
    record: {
      id: getBillId(payment),
      order_number: getBillNumber(payment),
      order_type: isPaidOutsideApp ? OrderKind.outsideTheApp : orderType,
      is_coupon: cityVoucher || coupon ? 1 : 0,
      order_pay_way: `${getPaymentMethodName(payment)}支付`,
      // For `pickupCardKinds`, the app shows the pickup card's amount separately, so the price doesn't include it.
      order_price: toYuan(pickupCardKinds.includes(orderType) ? cents : cents + cards.cents),
      now_money: toYuan(totalCents),
      subsidy: subsidy ? toYuan(subsidy) : '',
      discount: coupon?.discount ?? cityVoucher?.consume_money ?? 0,
      money: coupon?.price ?? '',
      pay_time: paidAt,
    },
    /** Fields that only the bill's own page shows. */
    details: {
      total_price: toYuan(totalCents),
      price: coupon?.price ?? '',
      main_title: coupon?.coupon_title ?? (cityVoucher && `${cityVoucher.consume_bigtype}券`) ?? '',
      consume_number: coupon?.code ?? cityVoucher?.code ?? '',
      thirdCouponInfo: cards.info,
    },
  }
}
type ShopBill = ReturnType<typeof createShopBill>

/** Returns the bills for all payments to a shop, newest first. */
const getShopBills = (shop: Shop) =>
  payments
    .filter(({ shopId, paidAt }) => shopId === shop.id && paidAt)
    .toSorted((a, b) => b.paidAt - a.paidAt)
    .map(createShopBill)
const getUnrefundedShopBills = (shop: Shop) => getShopBills(shop).filter(({ payment }) => !payment.refundedAt)

const findBillById = (bills: ShopBill[], billId: unknown) => bills.find(({ record }) => record.id === Number(billId))

const getBillTotalInYuan = (bills: ShopBill[]) => toYuan(bills.reduce((sum, { totalCents }) => sum + totalCents, 0))

/** Returns one page of a bill list. The count and the total include the bills on all pages. */
const paginateBillsWithTotals = (bills: ShopBill[], page: unknown) => ({
  count: bills.length,
  total_money: getBillTotalInYuan(bills),
  // Despite its name, `order` contains the bills.
  order: paginate(bills, page, pageSize).map(({ record }) => record),
})

/** Values of `status` in a request for a merchant's financial statistics. */
const [withdrawn, notWithdrawn, unavailable] = [1, 2, 3]

/**
 * Returns the payments that a shop has withdrawn completely. Each withdrawal takes its amount from the oldest payments
 * first. If they aren't enough, the rest comes from the shop's opening balance.
 */
function getWithdrawnPayments(shop: Shop) {
  const oldestPaymentsFirst = getCreditedPayments(shop)
    .toReversed()
    .map((payment) => ({ payment, remainingCents: getCreditedCents(payment) }))
  const oldestWithdrawalsFirst = withdrawals
    .filter(({ shopId }) => shopId === shop.id)
    .toSorted((a, b) => a.time - b.time)
  const withdrawnPayments = new Set<Payment>()
  for (const withdrawal of oldestWithdrawalsFirst) {
    let centsToTake = withdrawal.cents
    for (const row of oldestPaymentsFirst) {
      if (row.payment.paidAt >= withdrawal.time) break
      const takenCents = Math.min(row.remainingCents, centsToTake)
      row.remainingCents -= takenCents
      centsToTake -= takenCents
      if (!row.remainingCents) withdrawnPayments.add(row.payment)
    }
  }
  return withdrawnPayments
}

/** Returns the shop's bills with the given withdrawal status. */
function getBillsByWithdrawalStatus(shop: Shop, wantedStatus: number) {
  const creditedPayments = new Set(getCreditedPayments(shop))
  const withdrawnPayments = getWithdrawnPayments(shop)

  function getWithdrawalStatus({ payment }: ShopBill) {
    // The payment has been refunded, or the platform holds the money until the customer receives the order.
    if (!creditedPayments.has(payment)) return unavailable
    return withdrawnPayments.has(payment) ? withdrawn : notWithdrawn
  }
  return getShopBills(shop).filter((bill) => getWithdrawalStatus(bill) === wantedStatus)
}

const qrCodePaymentKinds: number[] = [OrderKind.outsideTheApp, OrderKind.scanToPay, OrderKind.scanWithCard]

/** Returns the bills of customers who paid by scanning the shop's QR code, with this app or with another one. */
export const getQrCodeBills = (shop: Shop) =>
  getUnrefundedShopBills(shop).filter(({ record }) => qrCodePaymentKinds.includes(Number(record.order_type)))

/**
 * Returns the bills of customers who scanned the shop's QR code with this app. Other apps don't accept city vouchers.
 */
const getQrCodeBillsFromThisApp = (shop: Shop) =>
  getQrCodeBills(shop).filter(({ record }) => Number(record.order_type) !== OrderKind.outsideTheApp)

/** Converts a bill to a row for the QR code payment lists. */
const toQrCodePaymentRecord = ({ record, totalCents, payment }: ShopBill) => ({
  id: record.id,
  order_number: record.order_number,
  pay_time: record.pay_time,
  // The shop receives `total_price`: the customer's payment (`now_money`) plus the city's subsidy.
  total_price: toYuan(totalCents),
  now_money: record.order_price,
  is_coupon: payment.subsidy ? 1 : 0,
  subsidy: record.subsidy,
})

/** Whether a comma-separated list of numbers contains a value. */
const isInCommaSeparatedList = (list: unknown, value: number) => String(list).split(',').map(Number).includes(value)

/** Returns the bills with the order types and coupon flags in a request. */
function filterBillsByType(bills: ShopBill[], { order_type, is_coupon }: Fields) {
  // Order type 0 selects all bills, with and without coupons, so ignore `is_coupon` in this case.
  const includesAllTypes = String(order_type ?? 0) === '0'
  if (includesAllTypes) return bills
  return bills.filter(
    ({ record }) =>
      isInCommaSeparatedList(order_type, Number(record.order_type)) &&
      isInCommaSeparatedList(is_coupon, record.is_coupon),
  )
}

/** Returns the bills that were paid between two dates, such as "2026-12-23". Either date can be empty. */
const filterBillsByDate = (bills: ShopBill[], firstDate: unknown, lastDate: unknown) =>
  bills.filter(({ record }) => {
    const date = formatIsoDate(record.pay_time)
    return (!firstDate || date >= String(firstDate)) && (!lastDate || date <= String(lastDate))
  })

/**
 * API methods for a merchant's bills, the coupons that the shop has sold, and the city vouchers that it has accepted.
 */
export const merchantBillArea: Area = {
  merchant: {
    getAllOrder: requireMerchant((fields, shop) => {
      const bills = filterBillsByType(getUnrefundedShopBills(shop), fields)
      const billsInDateRange = filterBillsByDate(bills, fields.startingTime, fields.endTime)
      const today = formatIsoDate(nowInSeconds())
      return ok({
        ...paginateBillsWithTotals(billsInDateRange, fields.page),
        today_money: getBillTotalInYuan(filterBillsByDate(bills, today, today)),
      })
    }),
    orderDetail: requireMerchant(({ id }, shop) => {
      const bill = findBillById(getShopBills(shop), id)
      return bill ? ok({ ...bill.record, ...bill.details }) : refuse('没有找到账单')
    }),
    financeTotal: requireMerchant(({ page, status }, shop) =>
      ok(paginateBillsWithTotals(getBillsByWithdrawalStatus(shop, Number(status)), page)),
    ),
    couponOrder: requireMerchant(({ page }, shop) => {
      const paidCouponOrders = orders.filter(({ order_type, order_pay_way, merchant_message_id: seller }) => {
        const isFromShop = seller && seller.id === shop.id
        return order_type === OrderKind.coupon && order_pay_way && isFromShop
      })
      return ok(
        paginate(paidCouponOrders, page, pageSize).map(
          ({ id, order_number, order_pay_way, create_time, order_price }) => ({
            id,
            order_number,
            order_pay_way: `${order_pay_way}支付`,
            status: userCoupons.find(({ order_id }) => order_id === id)?.status ?? 1,
            pay_time: new Date(create_time).getTime() / 1000,
            order_price,
          }),
        ),
      )
    }),
    consumerCouponOrder: requireMerchant(({ page }, shop) => {
      const billsWithVoucher = getUnrefundedShopBills(shop).filter(({ cityVoucher }) => cityVoucher)
      return ok(
        paginate(billsWithVoucher, page, pageSize).map(({ record, cityVoucher }) => ({
          consume_number: cityVoucher!.code,
          consume_full_money: cityVoucher!.consume_full_money,
          consume_money: cityVoucher!.consume_money,
          use_time: record.pay_time,
          order_id: record.id,
        })),
      )
    }),
  },
  user: {
    getCouponList: requireMerchant(({ page }, shop) =>
      ok(paginate(getQrCodeBillsFromThisApp(shop), page).map(toQrCodePaymentRecord)),
    ),
    couponDetail: requireMerchant(({ id }, shop) => {
      const bill = findBillById(getQrCodeBillsFromThisApp(shop), id)
      if (!bill) return refuse('没有找到这笔收款')
      const { main_title, consume_number } = bill.details
      return ok({
        ...toQrCodePaymentRecord(bill),
        order_pay_way: bill.record.order_pay_way,
        // Sample transaction number in the format of the payment app
        order: `42000${bill.payment.paidAt}${String(bill.record.id).padStart(5, '0')}`,
        consume_title: main_title,
        consume_number,
      })
    }),
  },
}
