import type { Numeric } from '@/common/numeric'

/** Beef that somebody has ordered. */
export interface BeefOrder {
  id?: number
  order_number?: string
  create_at?: string
  status?: Numeric
  order_type?: Numeric
  /** What is to be paid, in yuan. */
  order_price?: Numeric
  order_detail?: BeefLine[] | null
  merinfo?: { merchant_abbreviation_name?: string } | '' | null
  /** The pickup card that was used. */
  third_coupon_info?: { id?: Numeric; coupon_money?: Numeric } | '' | null
  pay_time?: string
  order_pay_way?: string
  wuliu_num?: string
  xinpian_num?: string
}

export interface BeefLine {
  good_img?: string
  good_name?: string
  price?: Numeric
  good_num?: Numeric
  specification_id?: { price?: Numeric } | '' | null
}

export const [unpaid, paid, sent, done, cancelled] = [1, 2, 3, 6, 9] as const

export const beefStates = {
  [unpaid]: '待支付',
  [paid]: '待发货',
  [sent]: '待收货',
  [done]: '已完成',
  [cancelled]: '已取消',
}
export const beefKinds = { 1: '物流订单', 3: '抵扣券订单', 6: '孝心食堂订单', 24: 'Lumaro商城订单', 100: '牛肉订单' }
