import { parseJson, arrayOrEmpty, toText } from '@/common/coerce'
import { formatYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import type { CouponRecord } from './coupon'
import { OrderKind, lineItemKinds } from './orderKind'
import type { OrderState } from './orderState'
import type { AddressRecord } from './place'

/** One goods of an order, as it was bought. */
export interface OrderLine {
  id?: number
  /** Nothing when the shop has removed the goods. */
  good_data?: {
    id?: number
    good_img?: string
    good_name?: string
    good_price?: Numeric
    classify_one?: Numeric
  } | null
  /** The chosen size, where the goods has sizes: its price holds, not that of the goods. */
  specification_id?: { id?: number; name?: string; price?: Numeric } | '' | null
  /** What it was sold for. */
  price?: Numeric
  order_num?: Numeric
  order_type?: number
  status?: number
  /** Waybill of this goods alone; only on express orders. */
  wuliu_num?: string
}

/** One goods of a mall order, as the app once sent it. */
export interface MallOrderProduct {
  cover?: string
  title?: string
  sku?: Numeric
  sku_name?: string
  num?: Numeric
  price?: Numeric
}

export interface ReturnRequest {
  /** 1 asked for, 2 agreed, 3 refused by the shop. */
  status?: number
  reason?: string
  img?: string
}

interface OrderFields {
  id?: number
  order_number?: string
  /** Yuan: what the list shows for goods of a shop. */
  now_money?: Numeric
  order_price?: Numeric
  discount?: Numeric
  /** What membership saved. */
  takefood_user?: Numeric
  /** Paid by transfer, outside the app. */
  deposit?: Numeric
  order_pay_way?: string
  create_time?: string
  update_time?: string
  order_message?: string
  merchant_message_id?: { id?: number; shop_name?: string } | '' | null
  /** What a coupon order buys, and then what the buyer has of it. */
  coupon?: CouponRecord | null
  coupon_id?: number
  couponlog?: {
    /** Of the buyer's coupon. */
    id?: number
    code?: string
    code_url?: string
    /** 0 not used, 1 used. */
    status?: number
    coupon?: CouponRecord | null
  } | null
  /** What a canteen scans. */
  code?: string
  code_url?: string
  /** Id of the address. */
  order_address?: number
  /** By what it was sent, in the shop's words. */
  logistics_data?: string | null
  /** Filled when a pickup card paid a part, which is the discount then. */
  third_coupon_info?: unknown
  user_third_coupon_id?: Numeric | null
}

/** An order as the server sends it: parts of it are JSON texts, empty when there is nothing. */
export interface OrderRecord extends OrderFields {
  order_type?: Numeric
  status?: Numeric
  orderDetails?: OrderLine[] | null
  address_data?: string | null
  refund_i?: string | null
  school_data?: string | null
}

/** An order with its texts read, under the server's names. */
export interface Order extends OrderFields {
  order_type: OrderKind
  status: OrderState
  orderDetails: OrderLine[]
  address_data?: AddressRecord
  refund_i?: ReturnRequest
  /** What only some kinds have: a mall order its goods, a homestay its days and guests. */
  school_data?: { goods?: MallOrderProduct[] | null; [field: string]: unknown }
}

/** Reads an order when it arrives; pages know it only in this form. One by its id comes from `loadOrder`. */
export const parseOrder = (record: OrderRecord): Order => ({
  ...record,
  order_type: Number(record.order_type) as OrderKind,
  status: Number(record.status) as OrderState,
  orderDetails: arrayOrEmpty(record.orderDetails),
  address_data: parseJson(record.address_data),
  refund_i: parseJson(record.refund_i),
  school_data: parseJson(record.school_data),
})

/** What people call each status; for a return (6) one word for each state that it can be in, counted from 1. */
export type OrderStatusLabels = Record<number, string | string[]>

/** The usual words. Pages that say it otherwise write `{ ...orderStatusLabels, 3: '已发货' }`. */
export const orderStatusLabels = { 1: '待支付', 2: '待发货', 3: '待收货', 4: '待评价', 5: '已完成', 8: '已退款' }

/** How an order stands, in the words of a page; nothing for a status that it has no word for. */
export function getOrderStatusLabel({ status, refund_i }: Order, words: OrderStatusLabels) {
  const word = words[status] ?? ''
  return typeof word === 'string' ? word : (word[Number(refund_i?.status) - 1] ?? '')
}

export interface BoughtProduct {
  picture?: string
  name?: string
  option?: string
  num?: Numeric
  price?: Numeric
}

const mallToBoughtProduct = ({ cover, title, sku_name, num, price }: MallOrderProduct): BoughtProduct => ({
  picture: cover,
  name: title,
  option: sku_name,
  num,
  price,
})

export const toBoughtProduct = ({ good_data, specification_id, order_num }: OrderLine): BoughtProduct => ({
  picture: good_data?.good_img,
  name: good_data?.good_name,
  option: (specification_id && specification_id.name) || '',
  num: order_num,
  price: (specification_id && specification_id.price) || good_data?.good_price,
})

/** What an order from the mall was for. */
export const getMallProducts = ({ school_data }: Order) => arrayOrEmpty(school_data?.goods)

/** Coupons, stays and cards are no goods with a line of their own. */
function getOtherPurchases({ order_type, order_price: price, coupon, couponlog, school_data }: Order): BoughtProduct[] {
  if (order_type === OrderKind.coupon) {
    const bought = coupon ?? couponlog?.coupon
    const name = bought?.coupon_title || `¥${formatYuan(bought?.discount)}抵扣券`
    return bought ? [{ picture: bought.coupon_img, name, num: 1, price }] : []
  }
  if (order_type === OrderKind.homestay) return [{ name: '田园民宿', option: toText(school_data?.arrive_time), price }]
  return order_type === OrderKind.pickupCard ? [{ name: '提货卡', num: 1, price }] : []
}

/** What was bought, wherever it came from, in the order it was bought in. */
export function getBoughtProducts(order: Order): BoughtProduct[] {
  if (order.order_type === OrderKind.mall) return getMallProducts(order).map(mallToBoughtProduct)
  return order.orderDetails.length ? order.orderDetails.map(toBoughtProduct) : getOtherPurchases(order)
}

/** What is to be paid, or was; for a shop's goods it stands apart from the price. */
export const getOrderAmount = ({ order_type, now_money, order_price }: Order) =>
  lineItemKinds.includes(order_type) ? now_money : order_price
