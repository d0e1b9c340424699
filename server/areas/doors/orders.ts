import type { DoorReview } from '../../../src/areas/doors/goods.ts'
import { parseJson, arrayOrEmpty } from '../../../src/common/coerce.ts'
import { truncateSumToCents, toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import type { DoorAddress, DoorOrder } from '../../../src/records/doorOrder.ts'
import { DoorState } from '../../../src/records/doorState.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { PayType } from '../../../src/records/payType.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { hoursAgo, nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'
import { pay, registerOrderKind, refundOrder } from '../../pay.ts'
import { getPicturePath, getQrCodePath } from '../../pictures/paths.ts'
import { sendSmsCode, redeemSmsCode } from '../../sms.ts'
import { sendFreightCode, signForFreight } from '../freight/orders.ts'
import { findAddress } from '../../data/addresses.ts'
import {
  brandsFor,
  doorCart,
  doorGoodsById,
  doorNorm,
  doorSupplier,
  shopOfBrand,
  stockOfNorm,
} from '../../data/doors.ts'
import { notify } from '../../data/notices.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { isStaff } from './people.ts'

/** One deal: first a request, then an order, each with a number of its own. The numbers overlap. */
export interface StoredDoorOrder extends DoorOrder {
  id: number
  requestId: number
  buyer: number
  /** Who has placed it for him. */
  salesman?: number
  shop: number
  brand: number
  approved: boolean
  status: DoorState
  /** Since when it is in this state. */
  statusSince: number
  lines: { norm: number; count: number; price: number; postage: number }[]
  address_data: DoorAddress
}

type Stage = 'request' | 'order'
const parts = { deposit: 1, rest: 2, freight: 3 }
/** Lists of requests are asked for under this state, which no order has. */
const requestTab = 233
const orderTypeFor = (supplierType: number) => 29 + supplierType

/** How long others take for what no page does: to make, ship, or answer. In seconds. */
const moment = 6

const linesOf = (given: [norm: number, count: number][]) =>
  given.map(([id, count]) => {
    const norm = doorNorm(id)!
    return { norm: id, count, price: norm.price, postage: doorGoodsById(norm.good_id)!.postage }
  })

/** What a request asks for; the supplier may change the rest when he reviews it. */
function amounts(lines: StoredDoorOrder['lines'], days: number, typedDeposit?: number) {
  const price = truncateSumToCents(lines.map(({ price, count }) => [price, count]))
  const usual = truncateSumToCents(lines.map(({ norm, count }) => [doorNorm(norm)!.start_num, count]))
  const deposit = days ? (typedDeposit ?? usual) : price
  const all = {
    price: toYuan(price),
    deposit: toYuan(deposit),
    small_balance: toYuan(Math.max(0, price - deposit)),
    postage:
      typedDeposit === undefined
        ? toYuan(truncateSumToCents(lines.map(({ postage, count }) => [postage, count])))
        : '0.00',
  }
  return {
    ...all,
    order_price: all.price,
    use_price: all.price,
    use_deposit: all.deposit,
    use_small_balance: all.small_balance,
    use_postage: all.postage,
  }
}

const xu = { nickname: '许木匠', phone: '13800000005', address: '青禾县石桥镇', detailed_address: '木器巷 3 号' }
const liang = { nickname: '梁永和', phone: '13800000023', address: '青禾县石桥镇', detailed_address: '物流园 2 号楼' }
const zhou = { nickname: '周德海', phone: '13800000002', address: '青禾县桑溪镇', detailed_address: '老槐树粮油铺' }
const lin = { nickname: '林小满', phone: '13800000001', address: '青禾县桑溪镇', detailed_address: '槐树街 12 号' }

function deal(
  id: number,
  brand: number,
  status: DoorState,
  hours: number,
  lines: [norm: number, count: number][],
  more: Partial<StoredDoorOrder> = {},
): StoredDoorOrder {
  const shop = shopOfBrand(brand)!
  const { merchant_type, merchant_name } = doorSupplier(shop)!
  const ordered = linesOf(lines)
  const paid = (step: DoorState) => (status >= step ? hoursAgo(hours - 1) : 0)
  const restPaid = paid(merchant_type === 2 ? DoorState.reservedSent : DoorState.finished)
  return {
    id,
    requestId: id + 2,
    buyer: 105,
    shop,
    brand,
    approved: status > DoorState.toReview,
    status,
    statusSince: hoursAgo(hours),
    lines: ordered,
    merchant_message_id: shop,
    merchant_name,
    order_type: orderTypeFor(merchant_type),
    order_number: `QHMM2026120108${id}`,
    is_merchant: 0,
    address_data: xu,
    credit_time: merchant_type === 1 ? 180 : 30,
    ...amounts(ordered, 30),
    create_time: hoursAgo(hours),
    create_at: formatHoursAgo(hours),
    deposit_time: paid(DoorState.depositPaid),
    small_balance_time: restPaid,
    postage_time: restPaid,
    postage_time_up: hoursAgo(hours - 24 * 30),
    order_pay_way: status > DoorState.depositDue ? '余额' : '',
    order_message: '',
    order_message_img: [],
    jiu: 0,
    repair_status: 0,
    is_discuss: 0,
    merchant_address: status ? doorSupplier(shop)!.places[0] : '',
    merchant_check_img: status ? getPicturePath('memo', 'sand') : '',
    wuliu_img: status > DoorState.depositPaid ? getPicturePath('delivery-truck', 'blue') : '',
    ...more,
  }
}

export const deals = table('doorDeals', (): StoredDoorOrder[] => [
  deal(91001, 3446, DoorState.toReview, 2, [[55010, 4]], {
    buyer: 123,
    address_data: liang,
    order_message: '门套要加厚',
  }),
  deal(91002, 3447, DoorState.depositDue, 5, [[55110, 3]]),
  deal(91018, 3448, DoorState.toReview, 1, [[55211, 12]], {
    order_message: '要和上次一样的拉丝银',
    statusSince: hoursAgo(-1e6),
  }),
  deal(
    91003,
    3448,
    DoorState.depositPaid,
    26,
    [
      [55210, 20],
      [55220, 40],
    ],
    { statusSince: hoursAgo(-1e6) },
  ),
  deal(91004, 3447, DoorState.depositPaid, 30, [[55110, 6]], { statusSince: hoursAgo(-1e6) }),
  deal(91005, 3448, DoorState.sent, 52, [[55211, 30]], { jiu: 1 }),
  deal(91006, 3447, DoorState.restDue, 80, [[55120, 1]], { repair_status: 3 }),
  deal(91007, 3447, DoorState.reservedSent, 100, [[55110, 2]], { repair_status: 1 }),
  deal(91008, 3448, DoorState.restDue, 140, [[55210, 12]], { repair_status: 1 }),
  deal(91009, 3448, DoorState.finished, 300, [[55220, 60]], { repair_status: 2 }),
  deal(91010, 3447, DoorState.finished, 700, [[55120, 1]], { is_discuss: 1, repair_status: 2 }),
  deal(91011, 3446, DoorState.depositDue, 3, [[55020, 10]], { buyer: 123, address_data: liang }),
  deal(91012, 3446, DoorState.restDue, 200, [[55011, 8]], { buyer: 123, address_data: liang, repair_status: 1 }),
  deal(91013, 3446, DoorState.depositDue, 4, [[55030, 1]], {
    buyer: 122,
    salesman: 122,
    is_merchant: 1,
    order_type: OrderKind.doorsBySalesman,
    address_data: lin,
    postage: '0.00',
  }),
  deal(91014, 3446, DoorState.sent, 60, [[55020, 3]], {
    buyer: 122,
    salesman: 122,
    is_merchant: 1,
    order_type: OrderKind.doorsBySalesman,
    address_data: lin,
    postage: '0.00',
  }),
  // What the factory was paid today.
  deal(91017, 3446, DoorState.depositPaid, 9, [[55021, 6]], {
    buyer: 102,
    address_data: zhou,
    statusSince: hoursAgo(-1e6),
  }),
  deal(91016, 3446, DoorState.finished, 20, [[55030, 2]], { buyer: 102, address_data: zhou, repair_status: 2 }),
])

const isPaid = (time: unknown) => Number(time) > 0

/** What one part costs now, in cents; nothing when it is paid, or not due yet. */
function due(one: StoredDoorOrder, part: number, withFreight = false) {
  if (part === parts.deposit)
    return one.status === DoorState.depositDue && !isPaid(one.deposit_time) ? toCents(one.deposit) : 0
  // A salesman takes the rest as soon as he has measured.
  if (one.status < (one.is_merchant ? DoorState.depositPaid : DoorState.sent) || one.status > DoorState.finished)
    return 0
  const rest = isPaid(one.small_balance_time) ? 0 : toCents(one.small_balance)
  const freight = isPaid(one.postage_time) ? 0 : toCents(one.postage)
  if (part === parts.freight) return freight
  return part === parts.rest ? rest + (withFreight ? freight : 0) : 0
}

/** Where the order goes when its goods are received. */
function afterReceipt({ status, order_type }: StoredDoorOrder) {
  const reserved = order_type === OrderKind.doorsReserved
  if (status === DoorState.sent && !reserved) return DoorState.restDue
  return status === DoorState.reservedSent && reserved ? DoorState.finished : undefined
}

const paidAll = (one: StoredDoorOrder) =>
  (Number(one.small_balance_time) > 0 || !toCents(one.small_balance)) &&
  (Number(one.postage_time) > 0 || !toCents(one.postage))

function go(one: StoredDoorOrder, status: DoorState) {
  one.status = status
  one.statusSince = nowInSeconds()
}

function approve(one: StoredDoorOrder, agreed: Partial<StoredDoorOrder>) {
  Object.assign(one, agreed, { approved: true })
  go(one, DoorState.depositDue)
  notify(one.buyer, '订单审核通过了，等你付款', `/pages/doorDupplyChain/my/orderDetail?id=${one.requestId}&type=1`)
}

/** What has happened meanwhile: orders are approved where nobody in town does so, goods made and shipped, refunds answered. */
export function simulateOrderProgress(one: StoredDoorOrder): StoredDoorOrder {
  const reserved = one.order_type === OrderKind.doorsReserved
  if (one.status === DoorState.restDue && paidAll(one)) go(one, reserved ? DoorState.reservedSent : DoorState.finished)
  if (nowInSeconds() - one.statusSince < moment) return one
  const { managers, places } = doorSupplier(one.shop)!
  if (one.status === DoorState.toReview && !managers.length) approve(one, { merchant_address: places[0] })
  if (one.status === DoorState.depositPaid) go(one, reserved ? DoorState.restDue : DoorState.sent)
  if (one.status === DoorState.returning) {
    go(one, DoorState.refunded)
    refundOrder(one.id)
  }
  return one
}

const find = (id: unknown, stage: Stage) => {
  const found = deals.find((one) => one[stage === 'request' ? 'request' : 'id'] === Number(id))
  return found && (stage === 'request' || found.approved) ? simulateOrderProgress(found) : undefined
}

/** Whoever bought, placed or sold it; what a salesman has placed is open to the consumer who scans its code, too. */
const maySee = (one: StoredDoorOrder, me: Person) =>
  one.buyer === me.id ||
  one.is_merchant === 1 ||
  isStaff(me.id, 'managers', one.shop) ||
  isStaff(me.id, 'drivers', one.shop)

export const getOrderLines = (one: StoredDoorOrder) =>
  one.lines.map(({ norm, count, price, postage }) => {
    const { name, good_id } = doorNorm(norm)!
    const { good_name, picture } = doorGoodsById(good_id)!
    // What a salesman orders for others costs no freight.
    return { good_name, picture, name, price, postage: one.is_merchant ? 0 : postage, order_num: count }
  })

/** An order as lists have it: each calls the goods and their fields differently. */
export function toListRecord(one: StoredDoorOrder, stage: Stage): DoorOrder {
  const { buyer, salesman, shop, brand, approved, statusSince, requestId, lines, address_data, ...kept } = one
  const days = Number(one.credit_time) || 30
  const order = { ...kept, small_balance_time_up: Number(one.create_time) + days * 86_400 }
  const goods = getOrderLines(one)
  if (stage === 'order')
    return {
      ...order,
      address_data: JSON.stringify(address_data),
      googInfo: goods.map(({ picture, postage, ...line }) => ({
        ...line,
        good_img_thumbnail: picture,
        good_postage: postage,
      })),
    }
  const { merchant_name, ...rest } = order
  const details = goods.map(({ picture, name, postage, ...line }) => ({
    ...line,
    good_img: picture,
    norm_name: name,
    good_postage: postage,
  }))
  return {
    ...rest,
    id: requestId,
    status: Number(approved),
    merchantInfo: { merchant_name },
    details,
    goodsDetail: details,
  }
}

function whole(one: StoredDoorOrder, stage: Stage): DoorOrder {
  const { googInfo, ...order } = toListRecord(one, 'order')
  return {
    ...order,
    id: stage === 'request' ? one.requestId : one.id,
    status: stage === 'request' ? Number(one.approved) : one.status,
    address_data: one.address_data,
    normList: getOrderLines(one).map(({ picture, ...line }) => ({ ...line, good_img_thumbnail: picture })),
    code_img_deposit: getQrCodePath(payLink(one, parts.deposit)),
    code_img_small_balance: getQrCodePath(payLink(one, parts.rest)),
  }
}
/** The text before "#" says that the rest is a page of the app. */
const payLink = ({ id, shop }: StoredDoorOrder, part: number) =>
  `https://qinghe.example/#/pages/doorDupplyChain/agentSell/orderPay?id=${id}&type=${part}&merchant_id=${shop}`

/** A buyer's own, from a supplier or brand; his own shop or none means from everybody. */
export function getUserOrders(me: Person, { merchant_message_id, pinpai }: Fields, as: 'buyer' | 'salesman' = 'buyer') {
  const brands = brandsFor(pinpai, doorSupplier(merchant_message_id) ? merchant_message_id : 0).map(({ id }) => id)
  return deals
    .filter((one) => one[as] === me.id && (as === 'salesman' || !one.is_merchant))
    .filter((one) => !brands.length || brands.includes(one.brand))
    .map(simulateOrderProgress)
    .toSorted((one, other) => Number(other.create_time) - Number(one.create_time))
}

function isIn(one: StoredDoorOrder, status: number) {
  if (!status) return true
  if (status === 99) return one.status === DoorState.finished && !Number(one.is_discuss)
  // Who has asked for his money finds the answer there, too.
  return status === DoorState.returning ? one.status >= status : one.status === status
}

/** What buyers have written about a goods. */
export const reviewsOf = (goods: number): DoorReview[] =>
  deals
    .filter((one) => Number(one.is_discuss) && one.lines.some(({ norm }) => doorNorm(norm)!.good_id === goods))
    .map((one) => ({
      user_nickname: findPersonById(one.buyer)?.record.user_nickname,
      discuss_time: formatTime(one.statusSince),
      good_name: doorGoodsById(goods)!.good_name,
      content: (one as { discuss_content?: string }).discuss_content ?? '做工扎实，送来就能装。',
      discuss_img: (one as { discuss_img?: string }).discuss_img ?? '',
    }))

/** What somebody wants to order, or why he can't. */
function wanted(fields: Fields, me: Person): StoredDoorOrder | string {
  const goods = arrayOrEmpty<{ norm_id?: number; good_num?: number }>(parseJson(fields.goodsInfo))
  const lines = goods.map(({ norm_id, good_num }): [number, number] => [Number(norm_id), Number(good_num)])
  if (!lines.length) return '请选择商品'
  if (!lines.every(([norm, count]) => doorNorm(norm) && count >= 1 && count <= stockOfNorm(doorNorm(norm)!)))
    return '库存不足'
  const address = findAddress(me.id, fields.address_id)
  if (!address) return '请选择地址'
  const bySalesman = Number(fields.is_merchant) === 1
  const brand = doorGoodsById(doorNorm(lines[0]![0])!.good_id)!.brand
  const shop = shopOfBrand(brand)!
  if (bySalesman && !isStaff(me.id, 'salesmen', shop)) return '您不是这个供应商的销售员'
  const { nickname, phone, address: area, detailed_address } = address
  const ordered = linesOf(lines)
  const days = Number(fields.credit_time) || 0
  const agreed = amounts(ordered, days, bySalesman ? toCents(fields.is_allMoney) : undefined)
  if (toCents(agreed.deposit) > toCents(agreed.price)) return '订金不能超过订单金额'
  const id = nextId(deals)
  return deal(id, brand, bySalesman ? DoorState.depositDue : DoorState.toReview, 0, lines, {
    requestId: Math.max(...deals.map(({ requestId }) => requestId)) + 1,
    buyer: me.id,
    salesman: bySalesman ? me.id : undefined,
    is_merchant: Number(bySalesman),
    order_type: Number(fields.order_type) || orderTypeFor(doorSupplier(shop)!.merchant_type),
    address_data: { nickname, phone, address: area, detailed_address },
    credit_time: days,
    ...agreed,
    statusSince: nowInSeconds(),
    create_time: nowInSeconds(),
    create_at: formatTime(nowInSeconds()),
    order_message: String(fields.order_message ?? fields.remarks ?? ''),
    order_message_img: String(fields.order_message_img ?? '')
      .split('|')
      .filter(Boolean),
    jiu: Number(!bySalesman),
  })
}

function place(made: StoredDoorOrder) {
  deals.push(made)
  // What a salesman orders for others leaves his cart as it is.
  for (const { norm } of made.salesman ? [] : made.lines) {
    const line = doorCart.findIndex((one) => one.person === made.buyer && one.norm === norm)
    if (line >= 0) doorCart.splice(line, 1)
  }
  return made
}

function order(fields: Fields, me: Person) {
  const made = wanted(fields, me)
  if (typeof made === 'string') return refuse(made)
  place(made)
  const review = `/pages/doorDupplyChain/sellWood/shenhe?merchantId=${made.shop}`
  if (!made.approved) for (const manager of doorSupplier(made.shop)!.managers) notify(manager, '有订单等你审核', review)
  return ok({ door_order_id: made.requestId }, made.is_merchant ? '下单成功' : '已提交，等待销售方审核')
}

/** The early mall orders and pays the deposit in one. */
const isNew = ({ goodsInfo, order_door_id, order_id }: Fields) => Boolean(goodsInfo && !order_door_id && !order_id)
const wantedAtOnce = (fields: Fields, me: Person) => wanted({ ...fields, credit_time: 30 }, me)

/** By which number a payment knows its order: that of the request, or of the order. */
const stageOf = ({ order_door_id }: Fields): Stage => (order_door_id ? 'request' : 'order')
const paidFor = (fields: Fields) =>
  fields.order_number
    ? deals.find((one) => one.approved && one.order_number === fields.order_number)
    : find(fields.order_door_id ?? fields.order_id, stageOf(fields))
/** A link that names the number of an order pays what is due. */
const partOf = ({ payment_order }: Fields, { deposit_time }: StoredDoorOrder) =>
  Number(payment_order) || (isPaid(deposit_time) ? parts.rest : parts.deposit)
/** Dealers pay the freight together with the rest: on the one page that names the payer. Others pay it by itself. */
const withFreight = ({ openid }: Fields) => openid !== undefined

for (const supplierType of [1, 2, 3, 4, 5, 6, 7])
  registerOrderKind(orderTypeFor(supplierType), {
    price(fields, me) {
      if (isNew(fields)) {
        const made = wantedAtOnce(fields, me)
        return typeof made === 'string' ? made : toCents(made.deposit)
      }
      const one = paidFor(fields)
      if (!one?.approved || !(fields.order_number || maySee(one, me))) return '没有找到这个订单'
      return due(one, partOf(fields, one), withFreight(fields)) || '这笔款不用付了'
    },
    paid(fields, me) {
      const fresh = isNew(fields)
      const one = fresh ? place({ ...(wantedAtOnce(fields, me) as StoredDoorOrder), approved: true }) : paidFor(fields)!
      const part = fresh ? parts.deposit : partOf(fields, one)
      if (part === parts.deposit) {
        one.deposit_time = nowInSeconds()
        go(one, DoorState.depositPaid)
      }
      if (part === parts.rest) one.small_balance_time = nowInSeconds()
      if (part === parts.freight || (part === parts.rest && withFreight(fields))) one.postage_time = nowInSeconds()
      // What costs nothing is settled with the rest.
      if (!toCents(one.small_balance)) one.small_balance_time ||= nowInSeconds()
      if (!toCents(one.postage)) one.postage_time ||= nowInSeconds()
      one.order_pay_way = Number(fields.type) === PayType.balance ? '余额' : '微信'
      return one.id
    },
    shop: (fields) => paidFor(fields)?.shop ?? fields.merchant_id,
  })

const received = (one: StoredDoorOrder, more: Partial<StoredDoorOrder> = {}) => {
  const next = afterReceipt(one)
  if (!next) return refuse('这个订单现在不能收货')
  Object.assign(one, more)
  go(one, next)
  simulateOrderProgress(one)
  return ok(null, '收货成功')
}

/** For what only the buyer may do with his order. */
const ofBuyer = (act: (one: StoredDoorOrder, fields: Fields) => Reply<null, string>) =>
  requireLogin((fields, { me }) => {
    const one = find(fields.order_id ?? fields.id, 'order')
    return one?.buyer === me.id ? act(one, fields) : refuse('没有找到这个订单')
  })

/** Waybills are signed for by the same requests. */
const isFreight = ({ type }: Fields) => Number(type) === 2

/** Orders of doors, from the request to the review, as buyers, salesmen and managers see them. */
export const doorOrderArea: Area = {
  payment: {
    doPayKs(fields) {
      const one = paidFor(fields)
      const payer = one && findPersonById(one.buyer)
      if (!payer) return refuse('没有找到这个订单')
      const { order_number } = fields
      const reply = pay(payer, Number(one.order_type), { order_number, type: PayType.inWeChat })
      return reply.code === 1 ? ok({ pay_info: reply.data as object }) : refuse(String(reply.msg))
    },
  },
  doorRepair: {
    checkUserStatus: requireLogin((_fields, { me }) =>
      ok({ auth: Number(deals.some(({ buyer }) => buyer === me.id)) }),
    ),
  },
  door: {
    createOrder: requireLogin((fields, { me }) => order(fields, me)),
    myCheckOrder: requireLogin((fields, { me }) => {
      const as = Number(fields.is_merchant) === 1 ? 'salesman' : 'buyer'
      // What is paid goes on as an order.
      const open = getUserOrders(me, fields, as).filter((one) => !isPaid(one.deposit_time))
      return ok(open.map((one) => toListRecord(one, 'request')))
    }),
    myOrder: requireLogin((fields, { me }) => {
      const status = Number(fields.status) || 0
      if (status === requestTab) return ok([])
      return ok(
        getUserOrders(me, fields)
          .filter((one) => one.approved && isIn(one, status))
          .map((one) => toListRecord(one, 'order')),
      )
    }),
    staffOrder: requireLogin((fields, { me }) => {
      const wanted = Number(fields.status) || 0
      const phone = String(fields.phone ?? '').trim()
      return ok(
        getUserOrders(me, fields, 'salesman')
          .filter((one) => String(one.address_data.phone).includes(phone))
          .filter(({ deposit_time, small_balance_time }) =>
            wanted === 1 ? !deposit_time : wanted === 2 ? deposit_time && !small_balance_time : true,
          )
          .map((one) => toListRecord(one, 'order')),
      )
    }),
    orderDetail: requireLogin(({ id, type }, { me }) => {
      const stage: Stage = Number(type) === 1 ? 'request' : 'order'
      const one = find(id, stage)
      return one && maySee(one, me) ? ok(whole(one, stage)) : refuse('没有找到这个订单')
    }),
    orderChangeStatus: ofBuyer((one, { status }) =>
      Number(status) === afterReceipt(one) ? received(one) : refuse('这个订单现在不能收货'),
    ),
    sendShouhuoMsg: requireLogin((fields, context) =>
      isFreight(fields)
        ? sendFreightCode(fields, context.me)
        : ofBuyer((one) => sendSmsCode(one.address_data.phone))(fields, context),
    ),
    jiuOrderEnd: requireLogin((fields, context) => {
      if (isFreight(fields)) return signForFreight(fields, context.me)
      return ofBuyer((one, { code, get_address, get_message, get_img }) =>
        redeemSmsCode(one.address_data.phone, code)
          ? received(one, { get_address, get_message, get_img } as Partial<StoredDoorOrder>)
          : refuse('验证码不对'),
      )(fields, context)
    }),
    refundApply: ofBuyer((one, { refund_remarks, refund_img }) => {
      if (![DoorState.sent, DoorState.reservedSent].includes(one.status)) return refuse('这个订单现在不能退')
      Object.assign(one, { refund_remarks, refund_img })
      go(one, DoorState.returning)
      return ok(null, '已提交，等待销售方处理')
    }),
    discussOrder: ofBuyer((one, { discuss_content, discuss_img }) => {
      if (one.status !== DoorState.finished || Number(one.is_discuss)) return refuse('这个订单不能评价')
      Object.assign(one, { discuss_content, discuss_img, is_discuss: 1 })
      return ok(null, '评价成功')
    }),

    changeOrderDeposit: requireLogin(({ id, deposit }, { me }) => {
      const one = find(id, 'order')
      if (one?.salesman !== me.id || Number(one.deposit_time)) return refuse('订金不能改了')
      if (!(toCents(deposit) > 0)) return refuse('请设置订金')
      const rest = toCents(one.order_price) - toCents(deposit)
      if (rest < 0) return refuse('订金不能超过订单金额')
      one.deposit = one.use_deposit = toYuan(toCents(deposit))
      one.small_balance = one.use_small_balance = toYuan(rest)
      return ok(null, '修改成功')
    }),
    changeOrderSmall: requireLogin(({ id, small_balance, small_img }, { me }) => {
      const one = find(id, 'order')
      if (one?.salesman !== me.id || Number(one.small_balance_time)) return refuse('尾款不能改了')
      if (!(toCents(small_balance) > 0)) return refuse('请设置尾款')
      one.small_balance = one.use_small_balance = toYuan(toCents(small_balance))
      one.small_img = String(small_img ?? '')
      return ok(null, '修改成功')
    }),
    endSelfOrder: requireLogin(({ id }, { me }) => {
      const one = find(id, 'order')
      if (one?.salesman !== me.id || !Number(one.deposit_time)) return refuse('这个订单还不能完成')
      if (!paidAll(one)) return refuse('还有尾款没付')
      one.small_balance_time ||= nowInSeconds()
      one.postage_time ||= nowInSeconds()
      go(one, DoorState.finished)
      return ok(null, '已完成')
    }),

    checkOrderList: requireLogin(({ merchant_message_id, page }, { me }) =>
      isStaff(me.id, 'managers', merchant_message_id)
        ? ok(
            paginate(
              deals
                .filter((one) => one.shop === Number(merchant_message_id) && !one.is_merchant)
                .toReversed()
                .map((one) => toListRecord(one, 'request')),
              page,
            ),
          )
        : refuse('您不是这个供应商的管理人员'),
    ),
    checkOrderDetail: requireLogin(({ id }, { me }) => {
      const one = find(id, 'request')
      if (!one || !isStaff(me.id, 'managers', one.shop)) return refuse('没有找到这个订单')
      return ok({ ...toListRecord(one, 'request'), address_data: one.address_data })
    }),
    merchantAddress: requireLogin(({ merchant_message_id }) =>
      ok((doorSupplier(merchant_message_id)?.places ?? []).map((address) => ({ address }))),
    ),
    updateCheckOrder: requireLogin((fields, { me }) => {
      const one = find(fields.id, 'request')
      if (!one || !isStaff(me.id, 'managers', one.shop)) return refuse('没有找到这个订单')
      if (Number(one.deposit_time)) return refuse('订金已经付了，不能再改')
      const use_price = toYuan(toCents(fields.use_price))
      const use_deposit = toYuan(toCents(fields.use_deposit))
      const use_small_balance = toYuan(toCents(fields.use_small_balance))
      const use_postage = toYuan(toCents(fields.use_postage))
      const { merchant_address, wuliuyunshu, merchant_check_img } = fields
      approve(one, {
        merchant_address,
        wuliuyunshu,
        merchant_check_img,
        use_price,
        use_deposit,
        use_small_balance,
        use_postage,
        order_price: use_price,
        deposit: use_deposit,
        small_balance: use_small_balance,
        postage: use_postage,
        credit_time: Number(fields.credit_time) || 0,
      })
      return ok(null, '审核通过')
    }),
  },
}
