import { OrderKind } from '../../src/records/orderKind.ts'
import { PayType } from '../../src/records/payType.ts'
import type { Payment } from '../pay.ts'
import { hoursAgo } from '../tables.ts'

const { scanToPay, outsideTheApp, scanWithCard, takeaway, errand, schoolCard, schoolFee, smartOrder } = OrderKind
const { weChat, alipay, balance } = PayType
/** Payment in a shop with a coupon from the platform. The app can't create such payments. */
export const platformCouponKind = -6
/** Payment in a shop with a coupon from another company, such as a bank. The app can't create such payments. */
export const thirdPartyCouponKind = -7

/** ID of 老槐树粮油铺, the shop that receives all sample payments in this file. */
const shopId = 11
/** Amount that the city pays for each voucher, in cents. */
const voucherSubsidy = 1000

interface SamplePayment {
  paidHoursAgo: number
  orderType: number
  /** Missing if the customer paid without the app. */
  payerId?: number
  cents: number
  payType: PayType
  /** ID of the city voucher that the customer used. */
  voucherId?: number
  /** ID of the pickup card that the customer used. */
  pickupCardId?: number
}

/** Sample payments of all types that appear in a merchant's bills. */
const samplePayments: SamplePayment[] = [
  { paidHoursAgo: 1.2, orderType: scanToPay, payerId: 107, cents: 5250, payType: weChat, voucherId: 756 },
  { paidHoursAgo: 2.6, orderType: outsideTheApp, cents: 1800, payType: weChat },
  { paidHoursAgo: 3.1, orderType: outsideTheApp, cents: 650, payType: alipay },
  { paidHoursAgo: 6, orderType: scanWithCard, payerId: 103, cents: 2000, payType: balance, pickupCardId: 802 },
  { paidHoursAgo: 20, orderType: thirdPartyCouponKind, cents: 4560, payType: weChat },
  { paidHoursAgo: 27, orderType: scanToPay, payerId: 104, cents: 4000, payType: weChat, voucherId: 757 },
  { paidHoursAgo: 31, orderType: platformCouponKind, payerId: 105, cents: 8800, payType: weChat },
  { paidHoursAgo: 46, orderType: takeaway, payerId: 108, cents: 3650, payType: weChat },
  { paidHoursAgo: 51, orderType: errand, payerId: 105, cents: 600, payType: weChat },
  { paidHoursAgo: 55, orderType: outsideTheApp, cents: 10250, payType: weChat },
  { paidHoursAgo: 74, orderType: scanToPay, payerId: 105, cents: 12600, payType: weChat, voucherId: 758 },
  { paidHoursAgo: 80, orderType: schoolCard, payerId: 108, cents: 10000, payType: weChat },
  { paidHoursAgo: 98, orderType: schoolFee, payerId: 107, cents: 5830, payType: alipay },
  { paidHoursAgo: 102, orderType: smartOrder, payerId: 107, cents: 12000, payType: weChat },
  { paidHoursAgo: 125, orderType: outsideTheApp, cents: 4900, payType: alipay },
  { paidHoursAgo: 130, orderType: scanWithCard, payerId: 108, cents: 7320, payType: balance },
  { paidHoursAgo: 149, orderType: scanToPay, payerId: 108, cents: 5600, payType: weChat, voucherId: 759 },
  { paidHoursAgo: 170, orderType: platformCouponKind, payerId: 103, cents: 2600, payType: weChat },
  { paidHoursAgo: 190, orderType: thirdPartyCouponKind, cents: 3980, payType: alipay },
  { paidHoursAgo: 221, orderType: outsideTheApp, cents: 2250, payType: weChat },
]

/**
 * Creates sample payments that don't belong to an order. Add them to `payments` after the payments for sample orders,
 * because a payment's position determines the ID of its bill.
 */
export const createSamplePayments = () =>
  samplePayments.map((sample, index): Payment => ({
    code: `taking-${index}`,
    personId: sample.payerId ?? 0,
    orderType: sample.orderType,
    fields: { type: sample.payType, user_coupon_id: sample.voucherId, user_third_coupon_id: sample.pickupCardId },
    cents: sample.cents,
    paidAt: hoursAgo(sample.paidHoursAgo),
    orderId: 0,
    shopId,
    subsidy: sample.voucherId ? voucherSubsidy : 0,
  }))
