import type { Payment } from '../pay.ts'
import { OrderKind } from '../../src/records/orderKind.ts'
import { PayType } from '../../src/records/payType.ts'
import { hoursAgo } from '../tables.ts'

/** Order types that only merchants' bills use. In `OrderKind`, the same two numbers mean something else. */
const [platformCoupon, thirdPartyCoupon] = [30, 14]

/** ID of 老槐树粮油铺, the shop that receives all sample payments in this file. */
const shopId = 11
/** Amount that the city pays for each voucher, in cents. */
const voucherSubsidy = 1000

/**
 * Sample payments of all types that appear in a merchant's bills. `payerId` is 0 if the customer paid without the app.
 * `usedCard` contains the ID of the city voucher or pickup card that the customer used.
 */
const samplePaymentRows: [
  hoursAgo: number,
  orderType: number,
  payerId: number,
  cents: number,
  payType: PayType,
  usedCard?: Payment['fields'],
][] = [
  [1.2, OrderKind.scanToPay, 107, 5250, PayType.weChat, { user_coupon_id: 756 }],
  [2.6, OrderKind.outsideTheApp, 0, 1800, PayType.weChat],
  [3.1, OrderKind.outsideTheApp, 0, 650, PayType.alipay],
  [6, OrderKind.scanWithCard, 103, 2000, PayType.balance, { user_third_coupon_id: 802 }],
  [20, thirdPartyCoupon, 0, 4560, PayType.weChat],
  [27, OrderKind.scanToPay, 104, 4000, PayType.weChat, { user_coupon_id: 757 }],
  [31, platformCoupon, 105, 8800, PayType.weChat],
  [46, OrderKind.takeaway, 108, 3650, PayType.weChat],
  [51, OrderKind.errand, 105, 600, PayType.weChat],
  [55, OrderKind.outsideTheApp, 0, 10250, PayType.weChat],
  [74, OrderKind.scanToPay, 105, 12600, PayType.weChat, { user_coupon_id: 758 }],
  [80, OrderKind.schoolCard, 108, 10000, PayType.weChat],
  [98, OrderKind.schoolFee, 107, 5830, PayType.alipay],
  [102, OrderKind.smartOrder, 107, 12000, PayType.weChat],
  [125, OrderKind.outsideTheApp, 0, 4900, PayType.alipay],
  [130, OrderKind.scanWithCard, 108, 7320, PayType.balance],
  [149, OrderKind.scanToPay, 108, 5600, PayType.weChat, { user_coupon_id: 759 }],
  [170, platformCoupon, 103, 2600, PayType.weChat],
  [190, thirdPartyCoupon, 0, 3980, PayType.alipay],
  [221, OrderKind.outsideTheApp, 0, 2250, PayType.weChat],
]

/**
 * Creates sample payments that don't belong to an order. Add them to `payments` after the payments for sample orders,
 * because a payment's position determines the ID of its bill.
 */
export const createSamplePayments = () =>
  samplePaymentRows.map(([paidHoursAgo, orderType, payerId, cents, payType, usedCard], index): Payment => ({
    code: `taking-${index}`,
    personId: payerId,
    orderType,
    fields: { type: payType, ...usedCard },
    cents,
    paidAt: hoursAgo(paidHoursAgo),
    orderId: 0,
    shopId,
    subsidy: usedCard?.user_coupon_id ? voucherSubsidy : 0,
  }))
