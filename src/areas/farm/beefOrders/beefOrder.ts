import type { Numeric } from '@/common/numeric'
import type { OrderStatus } from '@/records/orderStatus'

/** A customer's order for beef from a cattle farm. */
export interface BeefOrder {
  id?: number
  order_number?: string
  create_at?: string
  /** One of the values of `BeefOrderStatus`. */
  status?: Numeric
  order_type?: Numeric
  /** Amount that the customer pays online, in yuan. */
  order_price?: Numeric
  order_detail?: BeefOrderLine[] | null
  /** The farm that sells the beef. */
  merinfo?: { merchant_abbreviation_name?: string } | '' | null
  /** The pickup card that the customer has used for the order. */
  third_coupon_info?: { id?: Numeric; coupon_money?: Numeric } | '' | null
  pay_time?: string
  /** Name of the payment method. */
  order_pay_way?: string
  /** Tracking number of the parcel. */
  wuliu_num?: string
  /** Chip number of the animal that the beef comes from. */
  xinpian_num?: string
}

/** One product in a beef order. */
export interface BeefOrderLine {
  good_img?: string
  good_name?: string
  price?: Numeric
  good_num?: Numeric
  /** The chosen variant, which has its own price. */
  specification_id?: { price?: Numeric } | '' | null
}

export const BeefOrderStatus = {
  unpaid: 1,
  paid: 2,
  sent: 3,
  completed: 6,
  cancelled: 9,
} as const

const displayedStatuses: Readonly<Record<number, OrderStatus>> = {
  [BeefOrderStatus.unpaid]: { label: '待支付', progress: 'unpaid' },
  [BeefOrderStatus.paid]: { label: '待发货', progress: 'active' },
  [BeefOrderStatus.sent]: { label: '待收货', progress: 'active' },
  [BeefOrderStatus.completed]: { label: '已完成', progress: 'over' },
  [BeefOrderStatus.cancelled]: { label: '已取消', progress: 'over' },
}
/** Returns an order's status with its label. Undefined if the app doesn't know the status. */
export const findBeefOrderStatus = ({ status }: BeefOrder) => displayedStatuses[Number(status)]

/** Labels for the `order_type` of a beef order. */
export const beefOrderTypeLabels = {
  1: '物流订单',
  3: '抵扣券订单',
  6: '孝心食堂订单',
  24: 'Lumaro商城订单',
  100: '牛肉订单',
}
