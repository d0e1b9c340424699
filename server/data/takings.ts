import type { Payment } from '../pay.ts'
import { OrderKind } from '../../src/records/orderKind.ts'
import { PayType } from '../../src/records/payType.ts'
import { hoursAgo } from '../tables.ts'

/**
 * What else 老槐树粮油铺 took in, from everywhere that money comes to a merchant: how long ago, the kind of order, who
 * paid how much in what way, and the voucher or card that he used. The bills know the platform's vouchers as 30, those of
 * banks as 14.
 */
const rows: [hours: number, kind: number, payer: number, cents: number, way: PayType, used?: Payment['fields']][] = [
  [1.2, OrderKind.scanToPay, 107, 5250, PayType.weChat, { user_coupon_id: 756 }],
  [2.6, OrderKind.outsideTheApp, 0, 1800, PayType.weChat],
  [3.1, OrderKind.outsideTheApp, 0, 650, PayType.alipay],
  [6, OrderKind.scanWithCard, 103, 2000, PayType.balance, { user_third_coupon_id: 802 }],
  [20, 14, 0, 4560, PayType.weChat],
  [27, OrderKind.scanToPay, 104, 4000, PayType.weChat, { user_coupon_id: 757 }],
  [31, 30, 105, 8800, PayType.weChat],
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
  [170, 30, 103, 2600, PayType.weChat],
  [190, 14, 0, 3980, PayType.alipay],
  [221, OrderKind.outsideTheApp, 0, 2250, PayType.weChat],
]

/** They stand after the payments of the orders, whose places are known to bills. */
export const createSamplePayments = () =>
  rows.map(([hours, orderType, personId, cents, type, used], index): Payment => ({
    code: `taking-${index}`,
    personId,
    orderType,
    fields: { type, ...used },
    cents,
    paidAt: hoursAgo(hours),
    orderId: 0,
    shopId: 11,
    subsidy: used?.user_coupon_id ? 1000 : 0,
  }))
