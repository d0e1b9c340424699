import type { Fields } from '../area.ts'
import { toCents, toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import { OrderKind } from '../../src/records/orderKind.ts'
import { OrderState } from '../../src/records/orderState.ts'
import { DeliveryState } from '../../src/records/deliveryState.ts'
import { hoursAgo, nextId, nowInSeconds, table, formatHoursAgo } from '../tables.ts'
import { getPicturePath } from '../pictures/paths.ts'
import { findAddress } from './addresses.ts'
import { findProductById, type Product } from './products.ts'
import { mallGoods } from './mall.ts'
import { porkShopId } from './market.ts'
import { findPersonById, type Person } from './people.ts'
import { findShopById, type Shop } from './shops.ts'

/** An order as the order centre lists it. Amounts are yuan with two decimals. */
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

interface Bought {
  /** Fields that only this kind of order has, and any that differ from the usual. */
  [field: string]: unknown
  order_type: OrderKind
  /** What it costs after all discounts. */
  cents: number
  /** Paid, if it isn't said. */
  status?: OrderState
  shopId?: number
  /** A shop's goods, as `goods_message` names them: id, num, norm_id; `cents` is what one was sold for, if not its price. */
  lines?: unknown
  /** Goods of the mall, as the app sends them. */
  goods?: unknown
  address_id?: unknown
  way?: string
}

/** The mini program sends lists as JSON text. */
export const parseList = <Row = Fields>(list: unknown) =>
  (typeof list === 'string' ? JSON.parse(list || '[]') : (list ?? [])) as Row[]

const seller = (shopId: unknown) => {
  const shop = findShopById(shopId)
  return shop ? { id: shop.id, shop_name: shop.merchant_name, merchant_name: shop.merchant_name } : ('' as const)
}

const goodsOnOrder = ({ id, good_img, good_name, good_price, classify_one }: Product) => ({
  id,
  good_img,
  good_name,
  good_price,
  classify_one,
})

/** What a shop scans, as the server writes it into the code. */
export const getOrderCodePath = (check: object) => `/api/order/code?text=${encodeURIComponent(JSON.stringify(check))}`

/** Meals in a canteen, and homestays: the guest shows a code when he comes. */
export const kindsWithGuestCode = [OrderKind.meal, OrderKind.homestay]

/** The last eight signs are read out where nothing can be scanned, so no two orders share them. */
function redemption(order_type: number, order_id: number, user_id: number) {
  const code = `QH${String((order_id * 31_885_273) % 1e8).padStart(8, '0')}`
  return { code, code_url: getOrderCodePath({ order_type, order_id, user_id, code }) }
}

function order(id: number, user_id: number, time: number, bought: Bought): Order {
  const { cents, status = OrderState.paid, shopId, lines, goods, address_id, way = '微信', ...more } = bought
  const paid = status > OrderState.unpaid && status !== OrderState.cancelled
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
    order_pay_way: paid ? way : '',
    create_time: formatTime(time),
    update_time: paid ? formatTime(Math.min(time + 40, nowInSeconds())) : '',
    order_message: '',
    merchant_message_id: seller(shopId),
    orderDetails: parseList(lines).map(({ id: goodsId, num, norm_id, cents: sold }, index) => {
      const item = findProductById(goodsId)
      const norm = item?.goodNorm.find((one) => one.id === Number(norm_id))
      const price = toYuan(sold ?? toCents(norm?.price ?? item?.good_price))
      return {
        id: id * 100 + index,
        order_num: Number(num),
        price,
        order_type: bought.order_type,
        status,
        specification_id: norm ? { ...norm, price } : '',
        good_data: item ? { ...goodsOnOrder(item), ...(!norm && { good_price: price }) } : null,
        wuliu_num:
          bought.order_type === OrderKind.express && status >= OrderState.sent
            ? `SF${1_400_000_000 + id * 100 + index}`
            : '',
      }
    }),
    coupon: null,
    couponlog: null,
    refund_i: '',
    address_data: address ? JSON.stringify(address) : '',
    order_address: address?.id ?? 0,
    school_data: goods ? JSON.stringify({ goods: parseList(goods) }) : '',
    ...(kindsWithGuestCode.includes(bought.order_type) && redemption(bought.order_type, id, user_id)),
    ...more,
  }
}

const lineCents = (lines: { id: number; num: number }[]) =>
  lines.reduce((sum, { id, num }) => sum + toCents(findProductById(id)?.good_price) * num, 0)

/** An order that stands there from the beginning; its lines are goods and how many. */
function seed(id: number, hours: number, wanted: [goodsId: number, num: number][], bought: Partial<Bought>) {
  const lines = wanted.map(([goodsId, num]) => ({ id: goodsId, num }))
  const rest = { order_type: OrderKind.goods, cents: lineCents(lines), address_id: 1, ...bought }
  return order(id, 101, hoursAgo(hours), { lines, ...rest })
}

const fromMall = (id: number, hours: number, wanted: [goodsId: number, num: number][], more: Partial<Bought> = {}) => {
  const lines = wanted.map(([goodsId, num]) => ({ ...mallGoods.find((one) => one.id === goodsId)!, num }))
  const goods = lines.map(({ id: goods_id, third_id, title, image, cents, num, options }) => ({
    goods_id,
    sku: options[0]?.id ?? String(third_id),
    title,
    cover: image,
    sku_name: options[0]?.spec_value_names ?? '',
    num,
    price: toYuan(cents),
  }))
  const cents = lines.reduce((sum, line) => sum + line.cents * line.num, 0)
  return seed(id, hours, [], { order_type: OrderKind.mall, cents, goods, address_id: 2, way: '余额', ...more })
}

/** Who brings a takeaway or an errand, and since when. */
export const createRiderFields = ({ id, mobile, record }: Person, time: number) => ({
  rider_id: id,
  takefood_user: JSON.stringify({ name: record.user_nickname, mobile }),
  takefood_create_time: formatTime(time),
})

/** Brought by a rider; from the second step on it is 赵大勇. */
function ride(
  id: number,
  hours: number,
  takefood_status: number,
  bought: Partial<Bought>,
  lines: [number, number][] = [],
) {
  const rider =
    takefood_status > DeliveryState.waiting ? createRiderFields(findPersonById(104)!, hoursAgo(hours - 0.1)) : {}
  return seed(id, hours, lines, { takefood_status, takefood_ps: '3.00', remarks: '', ...rider, ...bought })
}

function breakfast(id: number, hours: number, takefood_status: number, lines: [number, number][], more: object = {}) {
  const boxes = 200 * lines.reduce((sum, [, num]) => sum + num, 0)
  const bought = {
    order_type: OrderKind.takeaway,
    shopId: 14,
    cents: lineCents(lines.map(([id, num]) => ({ id, num }))) + boxes + 300,
    takefood_bz: toYuan(boxes),
    canteen_time: formatHoursAgo(hours - 0.6),
    ...more,
  }
  return ride(id, hours, takefood_status, bought, lines)
}

const errand = (
  id: number,
  hours: number,
  takefood_status: number,
  address: string,
  remarks: string,
  more: object = {},
) =>
  ride(id, hours, takefood_status, {
    order_type: OrderKind.errand,
    cents: 600,
    takefood_ps: '6.00',
    remarks,
    school_data: JSON.stringify({
      to: { address },
      goods: { weight: 7, send_time: formatHoursAgo(hours - 1) },
    }),
    ...more,
  })

/** A coupon from 老槐树粮油铺; what has become of it stands with the coupons. */
const couponOrder = (id: number, hours: number, cents: number, status: OrderState = OrderState.sent) =>
  seed(id, hours, [], { order_type: OrderKind.coupon, status, cents, shopId: 11, address_id: 0 })

/** What else 老槐树粮油铺 has sold, to 何老师 or 陈阿婆. */
const sale = (
  id: number,
  buyer: 107 | 108,
  hours: number,
  wanted: [goodsId: number, num: number, norm?: number][],
  more: Partial<Bought>,
) => {
  const lines = wanted.map(([goodsId, num, norm_id]) => ({ id: goodsId, num, norm_id }))
  const bought = { order_type: OrderKind.goods, cents: lineCents(lines), shopId: 11, address_id: buyer === 108 ? 3 : 5 }
  return order(id, buyer, hoursAgo(hours), { ...bought, lines, ...more })
}
const returned = (status: number, reason: string, img = '') => ({ refund_i: JSON.stringify({ status, reason, img }) })

/** Paid at a shop's counter, by its code: who paid, how long ago, how much and how. */
const byCode = (id: number, shopId: number, payments: [user: number, hours: number, cents: number, way: string][]) =>
  payments.map(([user, hours, cents, way], at) =>
    order(id + at, user, hoursAgo(hours), {
      order_type: OrderKind.scanToPay,
      status: OrderState.received,
      cents,
      shopId,
      address_id: 0,
      way,
    }),
  )

/** Those that stand there when the server starts. */
export const createSampleOrders = () => [
  seed(
    5001,
    1,
    [
      [2101, 2],
      [2103, 1],
    ],
    { status: OrderState.unpaid, shopId: 11 },
  ),
  seed(5002, 5, [[2107, 1]], { shopId: 11 }),
  seed(
    5003,
    8,
    [
      [2701, 1],
      [2702, 2],
    ],
    { shopId: 17, status: OrderState.sent, way: '余额', order_message: '放门口，别按门铃' },
  ),
  fromMall(
    5008,
    12,
    [
      [5001, 1],
      [2002, 2],
    ],
    { status: OrderState.sent },
  ),
  fromMall(5009, 20, [[5003, 1]]),
  couponOrder(5010, 22, 8800),
  seed(5004, 26, [[2401, 2]], { shopId: 14, status: OrderState.received }),
  couponOrder(5020, 28, 450),
  seed(5005, 30, [[2002, 1]], { shopId: 36948, status: OrderState.received }),
  seed(
    5011,
    32,
    [
      [27000, 1],
      [27001, 1],
    ],
    { order_type: OrderKind.meal, status: OrderState.sent, shopId: 27, address_id: 0 },
  ),
  seed(
    5012,
    50,
    [
      [2601, 2],
      [2101, 1],
    ],
    { order_type: OrderKind.express, status: OrderState.sent, shopId: 16 },
  ),
  seed(5013, 74, [], {
    order_type: OrderKind.homestay,
    status: OrderState.sent,
    cents: 33600,
    shopId: 13,
    address_id: 0,
    order_message: '2027-01-02至2027-01-04，2人，林小满，13800000001，带一个三岁的孩子',
    school_data: JSON.stringify({
      name: '林小满',
      mobile: '13800000001',
      people_num: 2,
      remarks: '带一个三岁的孩子',
      arrive_time: '2027-01-02至2027-01-04',
      expect_time: '2027-01-02',
    }),
  }),
  seed(5014, 98, [[2108, 1]], {
    shopId: 11,
    status: OrderState.returning,
    refund_i: JSON.stringify({ status: 1, reason: '买多了，还没有拆' }),
  }),
  seed(5015, 122, [], { order_type: OrderKind.pickupCard, status: OrderState.done, cents: 10000, address_id: 0 }),
  seed(5016, 150, [[2104, 3]], { shopId: 11, status: OrderState.cancelled }),
  seed(5006, 200, [[2102, 1]], { shopId: 11, status: OrderState.done }),
  seed(5007, 320, [[2501, 1]], { shopId: 15, status: OrderState.done, address_id: 0 }),
  // Paid with pickup cards for pork.
  ...[5017, 5018, 5019].map((id, index) =>
    seed(id, 400 + 90 * index, [[3841000 + index, 1]], {
      shopId: porkShopId,
      status: OrderState.done,
      cents: [3000, 800, 1800][index]!,
      discount: '100.00',
      third_coupon_info: '提货卡',
      user_third_coupon_id: index ? 788 : 787,
      way: '提货卡+微信',
    }),
  ),
  couponOrder(5021, 600, 500),
  couponOrder(5022, 610, 100),
  couponOrder(5023, 640, 1600, OrderState.received),
  couponOrder(5024, 1700, 1250),
  breakfast(
    5101,
    0.1,
    DeliveryState.waiting,
    [
      [2402, 1],
      [2408, 2],
    ],
    { remarks: '粥少放糖' },
  ),
  errand(5102, 0.2, DeliveryState.waiting, '青禾县人民广场|重庆市青禾县人民路1号', '买两斤橘子，要甜的，联系我'),
  breakfast(5103, 0.3, 0, [[2405, 2]], { status: OrderState.unpaid }),
  breakfast(5104, 0.4, DeliveryState.taken, [
    [2401, 2],
    [2404, 1],
  ]),
  errand(5105, 0.5, DeliveryState.taken, '南坡村村委会|重庆市青禾县南坡村', '取一袋花生，找老吴，需要小票'),
  breakfast(5106, 0.7, DeliveryState.ready, [[2407, 1]], { remarks: '不要香菜' }),
  breakfast(5107, 0.9, DeliveryState.onItsWay, [[2402, 2]]),
  breakfast(5108, 1.5, DeliveryState.taken, [[2407, 2]], {
    status: OrderState.returning,
    refund_remarks: '点错了，想换成面',
  }),
  errand(5109, 26, DeliveryState.arrived, '青禾县中学|重庆市青禾县书院街8号', '把校服送过来', {
    status: OrderState.received,
  }),
  breakfast(5110, 27, DeliveryState.arrived, [[2401, 3]], { status: OrderState.received }),
  breakfast(5111, 50, DeliveryState.taken, [[2403, 2]], { status: OrderState.refunded }),
  breakfast(5112, 51, 0, [[2404, 2]], { status: OrderState.cancelled }),
  sale(
    5301,
    108,
    3,
    [
      [2101, 1, 21011],
      [2109, 2],
    ],
    {},
  ),
  sale(
    5302,
    107,
    9,
    [
      [2120, 1],
      [2103, 1],
    ],
    {},
  ),
  sale(5303, 108, 31, [[2106, 1]], { status: OrderState.sent, logistics_data: '中通 ZT5303021' }),
  sale(5304, 107, 60, [[2110, 2]], { status: OrderState.received, logistics_data: '自己送' }),
  // From the time when an order only named its address.
  sale(5305, 108, 80, [[2111, 1]], { status: OrderState.done, logistics_data: '中通 ZT5305021', address_data: '' }),
  sale(5306, 108, 100, [[2102, 1]], {
    status: OrderState.returning,
    ...returned(1, '袋子破了，漏了一点', getPicturePath('package', 'sand')),
  }),
  sale(5307, 107, 130, [[2104, 2]], { status: OrderState.returning, ...returned(2, '牙口不好，吃不动') }),
  sale(5308, 108, 160, [[2105, 1]], { status: OrderState.refused, ...returned(3, '吃了两颗，不想要了') }),
  sale(5309, 107, 180, [[2103, 2]], { status: OrderState.refunded }),
  ...byCode(5201, 11, [
    [105, 2, 4680, '微信'],
    [104, 7, 1250, '支付宝'],
    [108, 29, 8800, '微信'],
    [107, 53, 700, '余额'],
    [103, 77, 16850, '微信'],
  ]),
  ...byCode(5211, porkShopId, [
    [104, 3, 13000, '微信'],
    [107, 30, 5800, '支付宝'],
    [105, 55, 24800, '微信'],
  ]),
  // What a pork shop sells comes from elsewhere.
  ...[20, 12, 25, 20, 8, 30, 20, 16, 12, 25, 10, 20].map((num, at) => {
    const bought = {
      order_type: OrderKind.goods,
      status: OrderState.done,
      cents: num * 1980,
      shopId: 23,
      lines: [{ id: 23000, num }],
      address_id: 0,
    }
    return order(5221 + at, 111, hoursAgo(20 + 70 * at), bought)
  }),
]
export const orders = table('orders', createSampleOrders)

export const getOrdersSoldBy = (shop: Shop | undefined) =>
  orders.filter(({ merchant_message_id: seller }) => shop && seller && seller.id === shop.id)

/** A shop agrees to a return (2) or refuses it (3), once. */
export function decideReturnRequest(order: Order, status: 2 | 3) {
  const request = JSON.parse(String(order.refund_i || '{}'))
  if (request.status !== 1) return false
  order.refund_i = JSON.stringify({ ...request, status })
  return true
}

export const findOrderById = (id: unknown) => orders.find((one) => one.id === Number(id))

/**
 * Keeps what somebody has bought, so that it stands in the order centre; answers the order's id. An area calls it
 * when an order of its kind is paid:
 *
 *     payable(OrderKind.mall, {
 *       price: (fields, me) => …,
 *       paid: ({ goods }, me, cents) => addOrder(me.id, { order_type: OrderKind.mall, cents, goods }),
 *     })
 *     addOrder(me.id, { order_type: OrderKind.goods, cents, shopId: fields.shop_id, lines: fields.goods_message })
 */
export function addOrder(user_id: number, bought: Bought): number {
  const id = nextId(orders)
  orders.unshift(order(id, user_id, nowInSeconds(), bought))
  return id
}

/** Keeps an order that was paid without goods, such as money for a shop. Answers its id. */
export const addPaidOrder = (user_id: number, order_type: OrderKind, shopId: number, cents: number) =>
  addOrder(user_id, { order_type, cents, shopId, status: OrderState.received })
