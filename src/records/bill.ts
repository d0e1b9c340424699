/*
 * What the kinds of orders are called wherever money is listed; kinds without a word have none:
 * `labelOf(billKindLabels, bill.order_type)`.
 */

/** In a merchant's lists of bills. */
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

/** On the bill itself. */
export const billDetailLabels = { ...billKindLabels, 3: 'Lumaro扫码', 12: 'Lumaro扫码', 13: 'Lumaro扫码', 14: '水费' }

/** Among what came into a wallet; the older wallet has no word for 12. */
export const incomeLabels = { 1: '已收货订单', 3: '优惠券订单', 6: '孝心食堂订单', 9: '田园民宿订单' }
export const fullIncomeLabels = { ...incomeLabels, 12: '抵扣券支付' }
