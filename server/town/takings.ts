import type { Payment } from '../pay.ts'
import { hoursAgo } from '../kept.ts'

/**
 * What else 老槐树粮油铺 took in, from everywhere that money comes to a merchant: how long ago, the kind of order, who
 * paid how much in what way, and the voucher or card that he used.
 */
const rows: [hours: number, kind: number, payer: number, cents: number, way: number, used?: Payment['fields']][] = [
  [1.2, 12, 107, 5250, 1, { user_coupon_id: 756 }],
  [2.6, 2, 0, 1800, 1],
  [3.1, 2, 0, 650, 2],
  [6, 13, 103, 2000, 4, { user_third_coupon_id: 802 }],
  [20, 14, 0, 4560, 1],
  [27, 12, 104, 4000, 1, { user_coupon_id: 757 }],
  [31, 30, 105, 8800, 1],
  [46, 10, 108, 3650, 1],
  [51, 11, 105, 600, 1],
  [55, 2, 0, 10250, 1],
  [74, 12, 105, 12600, 1, { user_coupon_id: 758 }],
  [80, 4, 108, 10000, 1],
  [98, 7, 107, 5830, 2],
  [102, 8, 107, 12000, 1],
  [125, 2, 0, 4900, 2],
  [130, 13, 108, 7320, 4],
  [149, 12, 108, 5600, 1, { user_coupon_id: 759 }],
  [170, 30, 103, 2600, 1],
  [190, 14, 0, 3980, 2],
  [221, 2, 0, 2250, 1],
]

/** They stand after the payments of the orders, whose places are known to bills. */
export const firstTakings = () =>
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
