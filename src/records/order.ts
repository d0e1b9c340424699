import { parseJson, arrayOrEmpty, toText } from '@/common/coerce'
import { formatYuan, isNumericPrice } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import type { CouponRecord } from './coupon'
import { OrderKind, lineItemKinds } from './orderKind'
import type { OrderState } from './orderState'
import type { AddressRecord } from './place'

/** One product in an order from a shop. */
export interface OrderLine {
  id?: number
  /** The product. Empty if the shop has deleted it since the purchase. */
  good_data?: {
    id?: number
    good_img?: string
    good_name?: string
    good_price?: Numeric
    classify_one?: Numeric
  } | null
  /** The variant that the customer chose, if the product has variants. Its price replaces the product's price. */
  specification_id?: { id?: number; name?: string; price?: Numeric } | '' | null
  /** Price at the time of the purchase. */
  price?: Numeric
  /** Quantity. */
  order_num?: Numeric
  order_type?: number
  status?: number
  /** Express orders only: the tracking number of the parcel that contains this product. */
  wuliu_num?: string
}

/** One product in a mall order. The server stores the data exactly as the app sent it with the order. */
export interface MallOrderProduct {
  cover?: string
  title?: string
  sku?: Numeric
  /** Name of the variant. For products without variants, the app stores the product's title here. */
  sku_name?: string
  /** Quantity. */
  num?: Numeric
  price?: Numeric
}

/** A customer's request to return an order. */
export interface ReturnRequest {
  /** 1: waiting for the shop's answer, 2: accepted, 3: refused. */
  status?: number
  reason?: string
  img?: string
}

/** The order fields that are the same before and after `parseOrder`. Amounts are in yuan. */
interface OrderFields {
  id?: number
  order_number?: string
  /** Total of an order from a shop. For all other orders, `order_price` contains the total. */
  now_money?: Numeric
  order_price?: Numeric
  /** Amount paid with a coupon or a pickup card. */
  discount?: Numeric
  /** Discount for platform members. */
  takefood_user?: Numeric
  /** Amount paid by bank transfer instead of in the app. */
  deposit?: Numeric
  order_pay_way?: string
  create_time?: string
  update_time?: string
  /** The customer's note. */
  order_message?: string
  /** The shop. */
  merchant_message_id?: { id?: number; shop_name?: string } | '' | null
  /** Coupon orders only: the coupon that the customer buys. */
  coupon?: CouponRecord | null
  coupon_id?: number
  /** Coupon orders only: the coupon that the customer received after paying. */
  couponlog?: {
    /** Id of the customer's coupon. */
    id?: number
    /** Redemption code. */
    code?: string
    /** Image of the QR code that the shop scans. */
    code_url?: string
    /** 0: unused, 1: used. */
    status?: number
    coupon?: CouponRecord | null
  } | null
  /** Canteen orders only: the pickup code. */
  code?: string
  /** Canteen orders only: image of the QR code that the canteen scans. */
  code_url?: string
  /** Id of the delivery address. */
  order_address?: number
  /** Carrier and tracking number, as free text from the shop. */
  logistics_data?: string | null
  /** The pickup card that paid for part of the order. Empty if the customer didn't use a pickup card. */
  third_coupon_info?: unknown
  /** Id of the pickup card that paid for part of the order. */
  user_third_coupon_id?: Numeric | null
}

/** An order as sent by the server. Some fields contain JSON text, or an empty string if they have no value. */
export interface OrderRecord extends OrderFields {
  order_type?: Numeric
  status?: Numeric
  orderDetails?: OrderLine[] | null
  address_data?: string | null
  refund_i?: string | null
  school_data?: string | null
}

/** An order for use on pages. `parseOrder` has converted the JSON text of the server's fields to objects. */
export interface Order extends OrderFields {
  order_type: OrderKind
  status: OrderState
  orderDetails: OrderLine[]
  /** Delivery address. */
  address_data?: AddressRecord
  /** The customer's request to return the order. */
  refund_i?: ReturnRequest
  /** Additional data of some order types: the products of a mall order, or the dates and guests of a homestay. */
  school_data?: { goods?: MallOrderProduct[] | null; [field: string]: unknown }
}

/** Converts the JSON text and numeric strings in an order from the server to objects and numbers. */
export const parseOrder = (record: OrderRecord): Order => ({
  ...record,
  order_type: Number(record.order_type) as OrderKind,
  status: Number(record.status) as OrderState,
  orderDetails: arrayOrEmpty(record.orderDetails),
  address_data: parseJson(record.address_data),
  refund_i: parseJson(record.refund_i),
  school_data: parseJson(record.school_data),
})

/**
 * Labels keyed by order status. The entry for a requested return can be an array, with one label for each status of the
 * `ReturnRequest`.
 */
export type OrderStatusLabels = Record<number, string | string[]>

/** The standard labels. Pages with different wording override some of them: `{ ...orderStatusLabels, 3: '已发货' }`. */
export const orderStatusLabels = { 1: '待支付', 2: '待发货', 3: '待收货', 4: '待评价', 5: '已完成', 8: '已退款' }

/** Returns the label for an order's status, or an empty string if `labels` has none. */
export function getOrderStatusLabel(order: Order, labels: OrderStatusLabels) {
  const labelOrLabels = labels[order.status] ?? ''
  if (typeof labelOrLabels === 'string') return labelOrLabels
  // There is one label for each status of the return request, starting with status 1.
  const returnStatus = Number(order.refund_i?.status)
  return labelOrLabels[returnStatus - 1] ?? ''
}

/** Something that a customer has bought, in the same format for all order types. */
export interface BoughtProduct {
  picture?: string
  name?: string
  /** Name of the variant, or other details. */
  option?: string
  /** Quantity. */
  num?: Numeric
  /** Price in yuan. */
  price?: Numeric
}

const toBoughtMallProduct = (product: MallOrderProduct): BoughtProduct => ({
  picture: product.cover,
  name: product.title,
  option: product.sku_name === product.title ? '' : product.sku_name,
  num: product.num,
  price: product.price,
})

/**
 * Returns the name of the product in an order line, or 商品已删除 if the shop has deleted the product since the purchase.
 * Returns '' for orders without a product, such as coupons.
 */
export function getProductName({ good_data }: OrderLine, orderType: OrderKind) {
  const hadProduct = orderType === OrderKind.takeaway || lineItemKinds.includes(orderType)
  return good_data?.good_name || (hadProduct ? '商品已删除' : '')
}

/** Converts an order line to a `BoughtProduct`. Uses the price of the chosen variant, if there is one. */
export function toBoughtProduct(line: OrderLine): BoughtProduct {
  const product = line.good_data
  // Despite its name, `specification_id` contains the whole variant.
  const variant = line.specification_id || undefined
  return {
    picture: product?.good_img,
    name: product?.good_name,
    option: variant?.name || '',
    num: line.order_num,
    price: isNumericPrice(variant?.price) ? variant?.price : product?.good_price,
  }
}

/** Returns the products of a mall order, which the server stores in `school_data`. Returns `[]` for other orders. */
export const getMallProducts = (order: Order) => arrayOrEmpty(order.school_data?.goods)

/** Returns the coupon, homestay or pickup card that the customer bought. Returns undefined for other orders. */
function findSinglePurchase(order: Order): BoughtProduct | undefined {
  const price = order.order_price
  switch (order.order_type) {
    case OrderKind.coupon: {
      const coupon = order.coupon ?? order.couponlog?.coupon
      if (!coupon) return undefined
      const name = coupon.coupon_title || `¥${formatYuan(coupon.discount)}抵扣券`
      return { picture: coupon.coupon_img, name, num: 1, price }
    }
    case OrderKind.homestay:
      return { name: '田园民宿', option: toText(order.school_data?.arrive_time), price }
    case OrderKind.pickupCard:
      return { name: '提货卡', num: 1, price }
    default:
      return undefined
  }
}

/** Returns everything that the customer bought in an order, in the same format for all order types. */
export function getBoughtProducts(order: Order): BoughtProduct[] {
  if (order.order_type === OrderKind.mall) return getMallProducts(order).map(toBoughtMallProduct)
  if (order.orderDetails.length) {
    return order.orderDetails.map((line) => ({
      ...toBoughtProduct(line),
      name: getProductName(line, order.order_type),
    }))
  }
  const purchase = findSinglePurchase(order)
  return purchase ? [purchase] : []
}

/** Returns the total of an order in yuan. For orders from a shop, the server sends the total in a different field. */
export function getOrderAmount(order: Order) {
  const isFromShop = lineItemKinds.includes(order.order_type)
  return isFromShop ? order.now_money : order.order_price
}
