import type { AddressRecord } from '@/records/place'

/** One goods of an order, as it was bought. */
export interface OrderLine {
  id?: number
  /** Nothing when the shop has removed the goods. */
  good_data?: { id?: number; good_img?: string; good_name?: string; good_price?: string | number } | null
  /** Its price holds then. */
  specification_id?: { id?: number; name?: string; price?: string | number } | '' | null
  order_num?: number | string
  order_type?: number
  status?: number
  /** Waybill of this goods alone; only on express orders. */
  wuliu_num?: string
}

/** One goods of a mall order, as the app once sent it. */
export interface MallOrderGoods {
  cover?: string
  title?: string
  sku?: string | number
  sku_name?: string
  num?: number | string
  price?: string | number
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
  now_money?: string | number
  order_price?: string | number
  discount?: string | number
  /** What membership saved. */
  takefood_user?: string | number
  /** Paid by transfer, outside the app. */
  deposit?: string | number
  order_pay_way?: string
  create_time?: string
  update_time?: string
  order_message?: string
  merchant_message_id?: { id?: number; shop_name?: string } | '' | null
  coupon?: { discount?: string | number; red_packet_type?: number } | null
  coupon_id?: number
  couponlog?: {
    code?: string
    code_url?: string
    /** 0 not used, 1 used. */
    status?: number
    coupon?: { price?: string | number; discount?: string | number } | null
  } | null
  /** What a canteen scans. */
  code?: string
  code_url?: string
  /** Id of the address. */
  order_address?: number
}

/** An order as the server sends it: parts of it are JSON texts, empty when there is nothing. */
export interface OrderRecord extends OrderFields {
  order_type?: number | string
  status?: number | string
  orderDetails?: OrderLine[] | null
  address_data?: string | null
  refund_i?: string | null
  school_data?: string | null
}

/** An order with its texts read, under the server's names. */
export interface Order extends OrderFields {
  /** 1 goods of a shop, 3 coupon, 6 canteen, 9 homestay, 24 mall, 26 pickup card, 50 goods sent by express. */
  order_type: number
  /** 1 unpaid, 2 to be sent, 3 on its way, 4 to be rated, 5 done, 6 return, 7 cancelled, 8 refunded, 9 return refused. */
  status: number
  orderDetails: OrderLine[]
  address_data?: AddressRecord
  refund_i?: ReturnRequest
  /** What only some kinds have: a mall order its goods, a homestay its days and guests. */
  school_data?: { goods?: MallOrderGoods[] | null; [field: string]: unknown }
}

/** A text that can't be read says as little as an empty one. */
function read<Part extends object>(text?: string | null): Part | undefined {
  if (!text) return undefined
  try {
    const part = JSON.parse(text) as Part | null
    return part && typeof part === 'object' ? part : undefined
  } catch {
    return undefined
  }
}

/**
 * Reads an order when it arrives; pages know it only in this form:
 *
 *     const reply = await api.user.getOrderDetail<OrderRecord[]>({ id })
 *     const order = readOrder(reply.data[0])
 */
export const readOrder = (record: OrderRecord): Order => ({
  ...record,
  order_type: Number(record.order_type),
  status: Number(record.status),
  orderDetails: (Array.isArray(record.orderDetails) ? record.orderDetails : []).filter(Boolean),
  address_data: read<AddressRecord>(record.address_data),
  refund_i: read<ReturnRequest>(record.refund_i),
  school_data: read<NonNullable<Order['school_data']>>(record.school_data),
})

export interface BoughtGoods {
  picture?: string
  name?: string
  option?: string
  num?: number | string
  price?: string | number
}

const mallGoods = ({ cover, title, sku_name, num, price }: MallOrderGoods): BoughtGoods => ({
  picture: cover,
  name: title,
  option: sku_name,
  num,
  price,
})

const shopGoods = ({ good_data, specification_id, order_num }: OrderLine): BoughtGoods => ({
  picture: good_data?.good_img,
  name: good_data?.good_name,
  option: (specification_id && specification_id.name) || '',
  num: order_num,
  price: (specification_id && specification_id.price) || good_data?.good_price,
})

/** What an order from the mall was for. */
export const mallLines = ({ school_data }: Order) =>
  (Array.isArray(school_data?.goods) ? school_data.goods : []).filter(Boolean)

/** What was bought, wherever it came from, in the order it was bought in. */
export const goodsOf = (order: Order): BoughtGoods[] =>
  order.order_type === 24 ? mallLines(order).map(mallGoods) : order.orderDetails.map(shopGoods)

/** What is to be paid, or was; for a shop's goods it stands apart from the price. */
export const amountOf = ({ order_type, now_money, order_price }: Order) =>
  [1, 6, 50].includes(order_type) ? now_money : order_price
