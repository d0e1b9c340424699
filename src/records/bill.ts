/*
 * Labels for the `order_type` of a payment. Each page has its own labels, and some pages don't label all order types:
 *
 *     getCodeLabel(billKindLabels, bill.order_type)
 */

/** Order type labels for a merchant's list of bills. */
export const billKindLabels = {
  1: 'Lumaro商城订单',
  2: '微信/支付宝扫码',
  3: 'Lumaro超值购',
  4: '校园卡充值',
  5: '提现订单',
  6: '孝心食堂',
  7: '生活缴费',
  8: '抢单',
  9: '田园民宿订单',
  10: '外卖',
  11: '跑腿',
  12: 'app扫码支付',
  13: 'app扫码支付',
}

/** Order type labels for the page of a single bill. Some labels differ from those in the list of bills. */
export const billDetailLabels = { ...billKindLabels, 3: 'Lumaro扫码', 12: 'Lumaro扫码', 13: 'Lumaro扫码', 14: '水费' }

/** Order type labels for the income list of a merchant's old wallet. */
export const incomeLabels = { 1: '已收货订单', 3: '优惠券订单', 6: '孝心食堂订单', 9: '田园民宿订单' }
/** Order type labels for the income list of a merchant's new wallet, which also labels payments with coupons. */
export const fullIncomeLabels = { ...incomeLabels, 12: '抵扣券支付' }
