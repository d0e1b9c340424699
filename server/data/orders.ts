import { toCents, toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import { DeliveryState } from '../../src/records/deliveryState.ts'
import { OrderKind } from '../../src/records/orderKind.ts'
import { OrderState } from '../../src/records/orderState.ts'
import type { Fields } from '../area.ts'
import { getPicturePath } from '../pictures/paths.ts'
import { hoursAgo, nextId, nowInSeconds, table, formatDateFromNow, formatHoursAgo } from '../tables.ts'
import { findAddress } from './addresses.ts'
import { mallProducts } from './mall.ts'
import { findPersonById, type Person } from './people.ts'
import { findProductById } from './products.ts'
import { findShopById, type Shop } from './shops.ts'
import { porkShopId } from './stalls.ts'

/** Order in the format that the app receives. Amounts are in yuan, with two decimals. */
export interface Order {
  id: number
  user_id: number
  order_number: string
  order_type: OrderKind
  status: OrderState
  order_price: string
  now_money: string
  merchant_message_id: { id?: number; shop_name?: string; merchant_name?: string } | ''
  create_time: string
  [field: string]: unknown
}

interface NewOrder {
  /** Additional fields of the `Order`. They can also override the fields that `createOrder` sets. */
  [field: string]: unknown
  order_type: OrderKind
  /** Price after all discounts. */
  cents: number
  /** `OrderState.paid` by default. */
  status?: OrderState
  shopId?: number
  /**
   * Products of a shop, in the format of the request field `goods_message`. A line can override the price in `cents`.
   */
  lines?: unknown
  /** Products of the mall, in the format of the request field `goods`. */
  orderedMallProducts?: unknown
  address_id?: unknown
  /** Name of the payment method, such as "微信" (WeChat). */
  paymentMethod?: string
}

/** Parses a list in a request. The WeChat mini program sends lists as JSON strings, and the app sends arrays. */
export function parseRequestList<Row = Fields>(list: unknown): Row[] {
  if (typeof list === 'string') return JSON.parse(list || '[]')
  return (list ?? []) as Row[]
}

/** Creates the order field `merchant_message_id`, which describes the seller. Orders without a shop have no seller. */
function createSellerField(shopId: unknown): Order['merchant_message_id'] {
  const shop = findShopById(shopId)
  if (!shop) return ''
  return { id: shop.id, shop_name: shop.merchant_name, merchant_name: shop.merchant_name }
}

/** Returns the path of a QR code picture for an order. The shop scans the code, which contains `content` as JSON. */
export const getOrderCodePath = (content: object) =>
  `/api/order/code?text=${encodeURIComponent(JSON.stringify(content))}`

/** Kinds of orders with a code that the guest shows on arrival at the canteen or homestay. */
export const kindsWithGuestCode = [OrderKind.meal, OrderKind.homestay]

/** Creates the code that a guest shows on arrival. Staff can scan the code, or type its last eight digits. */
function createGuestCode(order_type: number, order_id: number, user_id: number) {
  // The factor has no common divisor with 1e8, so each order gets different digits.
  const digits = String((order_id * 31_885_273) % 1e8).padStart(8, '0')
  const code = `QH${digits}`
  return { code, code_url: getOrderCodePath({ order_type, order_id, user_id, code }) }
}

/** Creates the order line for a product, with its price, variant and quantity. */
function createOrderLine(line: Fields, index: number, order: Pick<Order, 'id' | 'order_type' | 'status'>) {
  const { id: productId, num, norm_id, cents } = line
  const { order_type, status } = order
  const product = findProductById(productId)
  const variant = product?.goodNorm.find((row) => row.id === Number(norm_id))
  const price = toYuan(cents ?? toCents(variant?.price ?? product?.good_price))
  const lineId = order.id * 100 + index
  const hasWaybill = order_type === OrderKind.express && status >= OrderState.sent
  return {
    id: lineId,
    order_num: Number(num),
    price,
    order_type,
    status,
    specification_id: variant ? { ...variant, price } : '',
    good_data: product
      ? {
          id: product.id,
          good_img: product.good_img,
          good_name: product.good_name,
          good_price: variant ? product.good_price : price,
          classify_one: product.classify_one,
        }
      : null,
    wuliu_num: hasWaybill ? `SF${1_400_000_000 + lineId}` : '',
  }
}

function createOrder(id: number, user_id: number, time: number, newOrder: NewOrder): Order {
  const {
    order_type,
    cents,
    status = OrderState.paid,
    shopId,
    lines,
    orderedMallProducts,
    address_id,
    paymentMethod: way = '微信',
    ...otherFields
  } = newOrder
  const isPaid = status > OrderState.unpaid && status !== OrderState.cancelled
  const address = findAddress(user_id, address_id)
  return {
    id,
    user_id,
    order_number: `QH${formatTime(time, 'YYYYMMDDhhmm')}${id}`,
    status,
    order_price: toYuan(cents),
    now_money: toYuan(cents),
    discount: '',
    takefood_user: '',
    deposit: '0.00',
    order_pay_way: isPaid ? way : '',
    create_time: formatTime(time),
    update_time: isPaid ? formatTime(Math.min(time + 40, nowInSeconds())) : '',
    order_message: '',
    merchant_message_id: createSellerField(shopId),
    orderDetails: parseRequestList(lines).map((line, index) =>
      createOrderLine(line, index, { id, order_type, status }),
    ),
    coupon: null,
    couponlog: null,
    refund_i: '',
    address_data: address ? JSON.stringify(address) : '',
    order_address: address?.id ?? 0,
    school_data: orderedMallProducts ? JSON.stringify({ goods: parseRequestList(orderedMallProducts) }) : '',
    ...(kindsWithGuestCode.includes(order_type) && createGuestCode(order_type, id, user_id)),
    order_type,
    ...otherFields,
  }
}

/** Products in a sample order. */
type SampleProducts = [productId: number, count: number, variantId?: number][]

const toOrderLines = (products: SampleProducts) =>
  products.map(([productId, count, variantId]) => ({ id: productId, num: count, norm_id: variantId }))

const getTotalPriceInCents = (products: SampleProducts) =>
  products.reduce((sum, [productId, count]) => sum + toCents(findProductById(productId)?.good_price) * count, 0)

/** ID of 林小满, the sample user who places most orders. */
const mainBuyerId = 101
/** ID of 老槐树粮油铺, the shop that sells most products in the sample orders. */
const grainShopId = 11

/** Creates an order that the main sample user has placed. By default, a shop delivers the products. */
function createSampleOrder(id: number, orderAgeInHours: number, products: SampleProducts, newOrder: Partial<NewOrder>) {
  return createOrder(id, mainBuyerId, hoursAgo(orderAgeInHours), {
    lines: toOrderLines(products),
    order_type: OrderKind.goods,
    cents: getTotalPriceInCents(products),
    address_id: 1,
    ...newOrder,
  })
}

function createSampleMallOrder(
  id: number,
  orderAgeInHours: number,
  products: SampleProducts,
  newOrder: Partial<NewOrder> = {},
) {
  const lines = products.map(([productId, count]) => {
    const product = mallProducts.find((row) => row.id === productId)!
    return { product, count }
  })
  const goods = lines.map(({ product, count }) => ({
    goods_id: product.id,
    sku: product.options[0]?.id ?? String(product.third_id),
    title: product.title,
    cover: product.image,
    sku_name: product.options[0]?.spec_value_names ?? product.title,
    num: count,
    price: toYuan(product.cents),
  }))
  const cents = lines.reduce((sum, { product, count }) => sum + product.cents * count, 0)
  const mallFields = {
    order_type: OrderKind.mall,
    cents,
    orderedMallProducts: goods,
    address_id: 2,
    paymentMethod: '余额',
  }
  return createSampleOrder(id, orderAgeInHours, [], { ...mallFields, ...newOrder })
}

/** Creates the order fields for the rider of a takeaway or an errand. `time` is when the rider accepted the order. */
export const createRiderFields = ({ id, mobile, record }: Person, time: number) => ({
  rider_id: id,
  takefood_user: JSON.stringify({ name: record.user_nickname, mobile }),
  takefood_create_time: formatTime(time),
})

/** ID of 赵大勇, who delivers the sample takeaways and errands. */
const riderId = 104

/** Creates a sample order that a rider delivers. If the delivery state is `waiting`, the order has no rider yet. */
function createSampleRiderOrder(
  id: number,
  orderAgeInHours: number,
  deliveryState: number,
  newOrder: Partial<NewOrder>,
  products: SampleProducts = [],
) {
  const hasRider = deliveryState > DeliveryState.waiting
  const acceptedAt = hoursAgo(orderAgeInHours - 0.1)
  const riderFields = hasRider ? createRiderFields(findPersonById(riderId)!, acceptedAt) : {}
  // `takefood_ps` is the delivery fee in yuan.
  const deliveryFields = { takefood_status: deliveryState, takefood_ps: '3.00', remarks: '' }
  return createSampleOrder(id, orderAgeInHours, products, { ...deliveryFields, ...riderFields, ...newOrder })
}

function createSampleTakeawayOrder(
  id: number,
  orderAgeInHours: number,
  deliveryState: number,
  products: SampleProducts,
  otherFields: Partial<NewOrder> = {},
) {
  const mealCount = products.reduce((sum, [, count]) => sum + count, 0)
  const packagingCents = 200 * mealCount
  const deliveryCents = 300
  const newOrder = {
    order_type: OrderKind.takeaway,
    shopId: 14,
    cents: getTotalPriceInCents(products) + packagingCents + deliveryCents,
    takefood_bz: toYuan(packagingCents),
    // The customer expects the delivery at this time.
    canteen_time: formatHoursAgo(orderAgeInHours - 0.6),
    ...otherFields,
  }
  return createSampleRiderOrder(id, orderAgeInHours, deliveryState, newOrder, products)
}

const createSampleErrandOrder = (
  id: number,
  orderAgeInHours: number,
  deliveryState: number,
  address: string,
  remarks: string,
  otherFields: Partial<NewOrder> = {},
) =>
  createSampleRiderOrder(id, orderAgeInHours, deliveryState, {
    order_type: OrderKind.errand,
    cents: 600,
    takefood_ps: '6.00',
    remarks,
    school_data: JSON.stringify({
      to: { address },
      goods: { weight: 7, send_time: formatHoursAgo(orderAgeInHours - 1) },
    }),
    ...otherFields,
  })

/** Creates the main sample user's order for a coupon from the grain shop. The coupon itself is in `valueBuy.ts`. */
const createSampleCouponOrder = (
  id: number,
  orderAgeInHours: number,
  cents: number,
  status: OrderState = OrderState.sent,
) =>
  createSampleOrder(id, orderAgeInHours, [], {
    order_type: OrderKind.coupon,
    status,
    cents,
    shopId: grainShopId,
    address_id: 0,
  })

/** Address IDs, by user ID, of three sample users who buy at the grain shop: 陈阿婆, 何老师 and 阿卜杜拉·买买提. */
const addressIdsByBuyer = { 107: 5, 108: 3, 119: 7 }

/** Creates an order that one of the users in `addressIdsByBuyer` has placed at the grain shop. */
function createSampleGrainShopOrder(
  id: number,
  buyerId: keyof typeof addressIdsByBuyer,
  orderAgeInHours: number,
  products: SampleProducts,
  otherFields: Partial<NewOrder> = {},
) {
  return createOrder(id, buyerId, hoursAgo(orderAgeInHours), {
    order_type: OrderKind.goods,
    cents: getTotalPriceInCents(products),
    shopId: grainShopId,
    address_id: addressIdsByBuyer[buyerId],
    lines: toOrderLines(products),
    ...otherFields,
  })
}

/** Status codes of a request to return an order. */
export const ReturnStatus = { requested: 1, accepted: 2, refused: 3 } as const

/** Creates the order field `refund_i`, which contains the buyer's request to return the order. */
const createReturnRequestField = (status: number, reason: string, img = '') => ({
  refund_i: JSON.stringify({ status, reason, img }),
})

/** Creates sample orders for payments that buyers made in a shop by scanning the shop's QR code. */
const createSampleScanToPayOrders = (
  firstId: number,
  shopId: number,
  payments: [buyerId: number, orderAgeInHours: number, cents: number, paymentMethod: string][],
) =>
  payments.map(([buyerId, orderAgeInHours, cents, paymentMethod], index) =>
    createOrder(firstId + index, buyerId, hoursAgo(orderAgeInHours), {
      order_type: OrderKind.scanToPay,
      status: OrderState.received,
      cents,
      shopId,
      address_id: 0,
      paymentMethod,
    }),
  )

export const createSampleOrders = () => [
  createSampleOrder(
    5001,
    1,
    [
      [2101, 2],
      [2103, 1],
    ],
    { status: OrderState.unpaid, shopId: grainShopId },
  ),
  createSampleOrder(5002, 5, [[2107, 1]], { shopId: grainShopId }),
  createSampleOrder(
    5003,
    8,
    [
      [2701, 1],
      [2702, 2],
    ],
    { shopId: 17, status: OrderState.sent, paymentMethod: '余额', order_message: '放门口，别按门铃' },
  ),
  createSampleMallOrder(
    5008,
    12,
    [
      [5001, 1],
      [2002, 2],
    ],
    { status: OrderState.sent },
  ),
  createSampleMallOrder(5009, 20, [[5003, 1]]),
  createSampleCouponOrder(5010, 22, 8800),
  createSampleOrder(5004, 26, [[2401, 2]], { shopId: 14, status: OrderState.received }),
  createSampleCouponOrder(5020, 28, 450),
  createSampleOrder(5005, 30, [[2002, 1]], { shopId: 36948, status: OrderState.received }),
  createSampleOrder(
    5011,
    32,
    [
      [27000, 1],
      [27001, 1],
    ],
    {
      order_type: OrderKind.meal,
      status: OrderState.sent,
      shopId: 27,
      address_id: 0,
      order_message: `${formatDateFromNow(0)} 12:00 到店，13800000001`,
    },
  ),
  createSampleOrder(
    5012,
    50,
    [
      [2601, 2],
      [2101, 1],
    ],
    { order_type: OrderKind.express, status: OrderState.sent, shopId: 16 },
  ),
  createSampleOrder(5013, 74, [], {
    order_type: OrderKind.homestay,
    status: OrderState.sent,
    cents: 33600,
    shopId: 13,
    address_id: 0,
    school_data: JSON.stringify({
      name: '林小满',
      mobile: '13800000001',
      people_num: 2,
      remarks: '带一个三岁的孩子',
      arrive_time: '2027-01-02至2027-01-04',
      expect_time: '2027-01-02',
    }),
  }),
  createSampleOrder(5014, 98, [[2108, 1]], {
    shopId: grainShopId,
    status: OrderState.returning,
    refund_i: JSON.stringify({ status: ReturnStatus.requested, reason: '买多了，还没有拆' }),
  }),
  createSampleOrder(5015, 122, [], {
    order_type: OrderKind.pickupCard,
    status: OrderState.done,
    cents: 10000,
    address_id: 0,
  }),
  createSampleOrder(5016, 150, [[2104, 3]], { shopId: grainShopId, status: OrderState.cancelled }),
  createSampleOrder(5006, 200, [[2102, 1]], { shopId: grainShopId, status: OrderState.done }),
  createSampleOrder(5007, 320, [[2501, 1]], { shopId: 15, status: OrderState.done, address_id: 0 }),
  // Pork orders that were partly paid with pickup cards
  ...[5017, 5018, 5019].map((id, index) =>
    createSampleOrder(id, 400 + 90 * index, [[3841000 + index, 1]], {
      shopId: porkShopId,
      status: OrderState.done,
      cents: [3000, 800, 1800][index]!,
      discount: '100.00',
      third_coupon_info: '提货卡',
      user_third_coupon_id: index ? 788 : 787,
      paymentMethod: '提货卡+微信',
    }),
  ),
  createSampleCouponOrder(5021, 600, 500),
  createSampleCouponOrder(5022, 610, 100),
  createSampleCouponOrder(5023, 640, 1600, OrderState.received),
  createSampleCouponOrder(5024, 1700, 1250),
  createSampleTakeawayOrder(
    5101,
    0.1,
    DeliveryState.waiting,
    [
      [2402, 1],
      [2408, 2],
    ],
    { remarks: '粥少放糖' },
  ),
  createSampleErrandOrder(
    5102,
    0.2,
    DeliveryState.waiting,
    '青禾县人民广场|重庆市青禾县人民路1号',
    '买两斤橘子，要甜的，联系我',
  ),
  createSampleTakeawayOrder(5103, 0.3, 0, [[2405, 2]], { status: OrderState.unpaid }),
  createSampleTakeawayOrder(5104, 0.4, DeliveryState.taken, [
    [2401, 2],
    [2404, 1],
  ]),
  createSampleErrandOrder(
    5105,
    0.5,
    DeliveryState.taken,
    '南坡村村委会|重庆市青禾县南坡村',
    '取一袋花生，找老吴，需要小票',
  ),
  createSampleTakeawayOrder(5106, 0.7, DeliveryState.ready, [[2407, 1]], { remarks: '不要香菜' }),
  createSampleTakeawayOrder(5107, 0.9, DeliveryState.onItsWay, [[2402, 2]]),
  createSampleTakeawayOrder(5108, 1.5, DeliveryState.taken, [[2407, 2]], {
    status: OrderState.returning,
    refund_remarks: '点错了，想换成面',
  }),
  createSampleErrandOrder(5109, 26, DeliveryState.arrived, '青禾县中学|重庆市青禾县书院街8号', '把校服送过来', {
    status: OrderState.received,
  }),
  createSampleTakeawayOrder(5110, 27, DeliveryState.arrived, [[2401, 3]], { status: OrderState.received }),
  createSampleTakeawayOrder(5111, 50, DeliveryState.taken, [[2403, 2]], { status: OrderState.refunded }),
  createSampleTakeawayOrder(5112, 51, 0, [[2404, 2]], { status: OrderState.cancelled }),
  createSampleGrainShopOrder(
    5301,
    108,
    3,
    [
      [2101, 1, 21011],
      [2109, 2],
    ],
    {},
  ),
  createSampleGrainShopOrder(5302, 107, 9, [], {
    cents: 20_700,
    lines: [
      { id: 2120, num: 1 },
      { id: 2115, num: 1, norm_id: 21152 },
      { id: 2111, num: 1, norm_id: 21112 },
      // This product no longer exists.
      { id: 2199, num: 1, cents: 1800 },
    ],
  }),
  createSampleGrainShopOrder(5303, 108, 31, [[2106, 1]], { status: OrderState.sent, logistics_data: '中通 ZT5303021' }),
  createSampleGrainShopOrder(5304, 119, 60, [[2110, 2]], { status: OrderState.received, logistics_data: '自己送' }),
  // Like some older orders, this order contains the ID of the delivery address, but not the address itself.
  createSampleGrainShopOrder(5305, 108, 80, [[2111, 1, 21111]], {
    status: OrderState.done,
    logistics_data: '中通 ZT5305021',
    address_data: '',
  }),
  createSampleGrainShopOrder(5306, 108, 100, [[2102, 1]], {
    status: OrderState.returning,
    ...createReturnRequestField(ReturnStatus.requested, '袋子破了，漏了一点', getPicturePath('package', 'sand')),
  }),
  createSampleGrainShopOrder(5307, 107, 130, [[2104, 2]], {
    status: OrderState.returning,
    ...createReturnRequestField(ReturnStatus.accepted, '牙口不好，吃不动'),
  }),
  createSampleGrainShopOrder(5308, 108, 160, [[2105, 1]], {
    status: OrderState.refused,
    ...createReturnRequestField(ReturnStatus.refused, '吃了两颗，不想要了'),
  }),
  createSampleGrainShopOrder(5309, 107, 180, [[2103, 2]], { status: OrderState.refunded }),
  ...createSampleScanToPayOrders(5201, grainShopId, [
    [105, 2, 4680, '微信'],
    [104, 7, 1250, '支付宝'],
    [108, 29, 8800, '微信'],
    [107, 53, 700, '余额'],
    [103, 77, 16850, '微信'],
  ]),
  ...createSampleScanToPayOrders(5211, porkShopId, [
    [104, 3, 13000, '微信'],
    [107, 30, 5800, '支付宝'],
    [105, 55, 24800, '微信'],
  ]),
  // The owner of the pork shop buys pork from another shop.
  ...[20, 12, 25, 20, 8, 30, 20, 16, 12, 25, 10, 20].map((num, index) => {
    const newOrder = {
      order_type: OrderKind.goods,
      status: OrderState.done,
      cents: num * 1980,
      shopId: 23,
      lines: [{ id: 23000, num }],
      address_id: 0,
    }
    return createOrder(5221 + index, 111, hoursAgo(20 + 70 * index), newOrder)
  }),
]
export const orders = table('orders', createSampleOrders)

/** Returns all orders that a shop has received. */
export function getOrdersSoldBy(shop: Shop | undefined) {
  if (!shop) return []
  return orders.filter(({ merchant_message_id: seller }) => seller && seller.id === shop.id)
}

/** Accepts or refuses a request to return an order. Returns false if no request is waiting for a decision. */
export function decideReturnRequest(order: Order, status: 2 | 3) {
  const request = JSON.parse(String(order.refund_i || '{}'))
  if (request.status !== ReturnStatus.requested) return false
  order.refund_i = JSON.stringify({ ...request, status })
  return true
}

export const findOrderById = (id: unknown) => orders.find((order) => order.id === Number(id))

/**
 * Adds an order to the buyer's order centre, and returns its ID. Call this function once the payment has succeeded:
 *
 *     addOrder(me.id, { order_type: OrderKind.goods, cents, shopId: fields.shop_id, lines: fields.goods_message })
 *     addOrder(me.id, { order_type: OrderKind.mall, cents, orderedMallProducts: fields.goods })
 */
export function addOrder(user_id: number, newOrder: NewOrder): number {
  const id = nextId()
  orders.unshift(createOrder(id, user_id, nowInSeconds(), newOrder))
  return id
}

/**
 * Adds an order for a payment without products, such as a utility bill, and returns its ID. There is nothing to
 * deliver, so the order counts as received.
 */
export const addPaidOrder = (user_id: number, order_type: OrderKind, shopId: number, cents: number) =>
  addOrder(user_id, { order_type, cents, shopId, status: OrderState.received })
