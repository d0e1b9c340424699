import { parseJson, arrayOrEmpty, toText } from '@/common/coerce'
import { getLabel } from '@/common/labels'
import { truncateSumToCents, toYuan } from '@/common/money'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { formatAddress } from '@/common/formatAddress'
import type { DoorAddress, DoorLine, DoorOrder } from '@/records/doorOrder'
import { DoorState } from '@/records/doorState'
import { OrderKind } from '@/records/orderKind'
import { givesCredit, getOrderSupplierType } from './suppliers'

/** A request for goods or, once it is priced, the order: they have ids of their own. */
export type DoorOrderStage = 'request' | 'order'

/** The goods, whichever list they came in. */
export const doorLines = (order: DoorOrder): DoorLine[] =>
  arrayOrEmpty(order.normList ?? order.googInfo ?? order.details ?? order.goodsDetail).map((line) => ({
    title: toText(line.good_name),
    picture: toText(line.good_img_thumbnail || line.good_img),
    norm: toText(line.name || line.norm_name),
    price: line.price ?? 0,
    postage: line.postage ?? line.good_postage ?? 0,
    count: line.order_num ?? 0,
  }))

/** One piece with its freight. The factory's own pages and those of managers show the bare `price`. */
export const getUnitPriceWithShipping = ({ price, postage }: DoorLine) =>
  toYuan(truncateSumToCents([[price], [postage]]))

export const getOrderSupplierName = ({ merchant_name, merchantInfo }: DoorOrder) =>
  toText(merchant_name || merchantInfo?.merchant_name)

/** Who gets the goods, and where. */
export function getOrderRecipient({ address_data }: DoorOrder) {
  const { nickname, phone, address, detailed_address } = parseJson<DoorAddress>(address_data) ?? {}
  return { who: toText(nickname), phone: toText(phone), place: formatAddress(address, detailed_address) }
}

/** Whether the goods are paid for only after they have come; others are paid for once they are ready. */
const isPaidAfterDelivery = ({ order_type }: DoorOrder) =>
  isSameNumber(order_type, OrderKind.doorsOnCredit) || isSameNumber(order_type, OrderKind.doorsBySalesman)
const isReservedOrder = ({ order_type }: DoorOrder) => isSameNumber(order_type, OrderKind.doorsReserved)
/** Whether the goods are on their way: reserved ones are in another state then. */
export const isOutForDelivery = (order: DoorOrder) =>
  isSameNumber(order.status, DoorState.sent) ||
  (isSameNumber(order.status, DoorState.reservedSent) && isReservedOrder(order))

/** Who looks at an order: a dealer in his lists or at one order, or whoever buys from the factory itself. */
export type DoorOrderView = 'list' | 'detail' | 'factory'

/** A request stays as it is when its deposit is paid: the order goes on in its place. */
const depositPaid = '已付订金'

const inLists = { 1: '待付订金', 2: '待发货' }
const atFactory = { 1: '待付定金', 2: '待发货', 4: '待付款', 7: '退款/退货申请', 8: '已退款/退货', 9: '退款/退货失败' }

/** The state of an order, in a word; nothing for states that this page doesn't know. */
export function doorLabel(order: DoorOrder, view: DoorOrderView): string {
  const status = Number(order.status)
  const reserved = isReservedOrder(order)
  const reviewed = isSameNumber(order.is_discuss, 1)
  if (status === DoorState.depositDue && isPaid(order.deposit_time)) return depositPaid
  if (view === 'factory') {
    if (isOutForDelivery(order)) return '待收货'
    if (status === DoorState.reservedSent) return reviewed ? '' : '待评价'
    if (status === DoorState.finished)
      return reviewed ? '已完成' : givesCredit(getOrderSupplierType(order)) ? '' : '待评价'
    return getLabel(atFactory, status)
  }
  if (status === DoorState.depositPaid && reserved) return '备货中'
  if (status === DoorState.sent) return view === 'detail' || isPaidAfterDelivery(order) ? '待收货' : ''
  if (status === DoorState.restDue) return view === 'list' && reserved ? '（已备货）待付尾款' : '待付尾款'
  if (status === DoorState.reservedSent) return reserved ? '待收货' : ''
  if (status === DoorState.finished) return reviewed ? '已完成' : '待评价'
  return getLabel(inLists, status)
}

/** The same on the pages where one part is paid. */
export function getPaymentStatusLabel(order: DoorOrder, part: Part) {
  const status = Number(order.status)
  if (status === DoorState.depositDue && isPaid(order.deposit_time)) return depositPaid
  if (status === DoorState.restDue) return getLabel({ 2: '待付尾款', 3: '待付运费' }, part)
  if (status === DoorState.reservedSent) return isReservedOrder(order) ? '待收货' : '待评价'
  return getLabel({ 0: '待付订金', 1: '待付订金', 2: depositPaid, 3: '待收货' }, status)
}

/** Orders that salesmen place are told by what has been paid. */
export const salesLabel = ({ deposit_time, small_balance_time }: DoorOrder) =>
  Number(small_balance_time) > 0 ? '已完成' : Number(deposit_time) > 0 ? '待付尾款' : '待付订金'

/** What is paid at a time. */
export const parts = { deposit: 1, rest: 2, freight: 3 } as const
export type Part = (typeof parts)[keyof typeof parts]

interface Due {
  stage?: DoorOrderStage
  /** Dealers pay the freight together with the rest. */
  restWithFreight?: boolean
}

/** What one part costs, in yuan. Without a period all is paid at once, in place of a deposit. */
export function getAmountDue(order: DoorOrder, part: Part, { stage = 'order', restWithFreight }: Due = {}): Numeric {
  if (part === parts.freight) return order.postage ?? 0
  if (part === parts.rest) {
    if (!restWithFreight) return order.small_balance ?? 0
    const { small_balance, small_balance_time, postage, postage_time } = order
    return toYuan(
      truncateSumToCents([[isPaid(small_balance_time) ? 0 : small_balance], [isPaid(postage_time) ? 0 : postage]]),
    )
  }
  if (stage === 'request') return order.use_deposit ?? 0
  // The deposit of a dealer's order is the whole price then.
  return (restWithFreight || Number(order.credit_time) > 0 ? order.deposit : order.price) ?? 0
}

const isPaid = (time: Numeric | null | undefined) => Number(time) > 0

/** Whether that part can be paid now: what is paid can't be paid again. */
export function isPaymentDue(order: DoorOrder, part: Part, { restWithFreight }: Due = {}) {
  const status = Number(order.status)
  if (part === parts.deposit) return status === DoorState.depositDue && !isPaid(order.deposit_time)
  if (status < DoorState.sent || status > DoorState.finished) return false
  if (part === parts.freight) return !isPaid(order.postage_time) && Number(order.postage) > 0
  const more = restWithFreight && !isPaid(order.postage_time) ? Number(order.postage) : 0
  return !isPaid(order.small_balance_time) && Number(order.small_balance) + more > 0
}

export type DoorOrderAction =
  | 'payDeposit'
  | 'payRest'
  | 'restPaid'
  | 'payFreight'
  | 'freightPaid'
  | 'noFreight'
  | 'receive'
  | 'repair'
  | 'repairing'
  | 'repaired'
  | 'review'
  | 'refund'

export const doorOrderActionLabels: Readonly<Record<DoorOrderAction, string>> = {
  payDeposit: '付订金',
  payRest: '付尾款',
  restPaid: '已付尾款',
  payFreight: '付运费',
  freightPaid: '已付运费',
  noFreight: '无运费',
  receive: '确认收货',
  repair: '维修服务',
  repairing: '维修中',
  repaired: '维修完成',
  review: '去评价',
  refund: '退货/退款',
}
/** They only tell something; nothing happens at a tap. */
export const isTextOnlyAction = (deed: DoorOrderAction) => ['restPaid', 'freightPaid', 'noFreight'].includes(deed)

/** Where the order goes once its goods are received; nothing while there is nothing to receive. */
export function findStatusAfterDelivery(order: DoorOrder) {
  if (isSameNumber(order.status, DoorState.sent) && isPaidAfterDelivery(order)) return DoorState.restDue
  if (isSameNumber(order.status, DoorState.reservedSent) && isReservedOrder(order)) return DoorState.finished
  return undefined
}

interface Place {
  /** What the open tab lists: 0 is all. A detail has the place of the tab that it was opened from: 0 is none, 99 the first. */
  tab?: number
  /** Whether this user may book repairs. */
  mayRepair?: boolean
}

/** What can be done with an order, and what is said about its payments, in the order in which it stands there. */
export function getDoorOrderActions(order: DoorOrder, view: DoorOrderView, place: Place = {}): DoorOrderAction[] {
  const status = Number(order.status)
  const review =
    status === DoorState.finished &&
    isPaid(order.small_balance_time) &&
    isPaid(order.postage_time) &&
    isSameNumber(order.is_discuss, 0)
  const deeds: [DoorOrderAction, boolean][] = [
    ['payDeposit', isPaymentDue(order, parts.deposit)],
    ...(view === 'factory' ? factoryDeeds(order, place) : dealerDeeds(order, view, place)),
    ['review', review],
  ]
  return deeds.filter(([, offered]) => offered).map(([deed]) => deed)
}

function dealerDeeds(
  order: DoorOrder,
  view: DoorOrderView,
  { tab = 0, mayRepair = false }: Place,
): [DoorOrderAction, boolean][] {
  const status = Number(order.status)
  const rest = Number(order.small_balance) > 0
  const paid = isPaid(order.small_balance_time)
  const restAsked = status >= DoorState.restDue && status <= DoorState.finished
  const offersRest =
    view === 'detail'
      ? tab !== 0 && restAsked
      : [0, DoorState.restDue].includes(tab) &&
        (status === DoorState.restDue || (status === DoorState.sent && isPaidAfterDelivery(order)))
  // One repair at a time. While the goods are on their way, anybody may book one.
  const free = isSameNumber(order.repair_status, 0) || isSameNumber(order.repair_status, 3)
  const onItsWay =
    status === DoorState.sent &&
    (view === 'detail' ? isPaidAfterDelivery(order) : isSameNumber(order.order_type, OrderKind.doorsBySalesman))
  return [
    ['payRest', offersRest && rest && !paid],
    // Otherwise it is paid together with the rest.
    ['payFreight', (!rest || paid) && isPaymentDue(order, parts.freight)],
    [
      'restPaid',
      view === 'list' &&
        [0, deliveryTabStatus].includes(tab) &&
        restAsked &&
        rest &&
        paid &&
        !isPaid(order.postage_time),
    ],
    ['receive', findStatusAfterDelivery(order) !== undefined],
    ['repair', free && (onItsWay || (mayRepair && status === DoorState.reservedSent && isReservedOrder(order)))],
    ['repairing', mayRepair && isSameNumber(order.repair_status, 1)],
    ['repaired', mayRepair && isSameNumber(order.repair_status, 2)],
  ]
}

/** Whoever buys from the factory pays the freight by itself, and can return the goods. */
function factoryDeeds(order: DoorOrder, { tab = 0 }: Place): [DoorOrderAction, boolean][] {
  const status = Number(order.status)
  const credit = givesCredit(getOrderSupplierType(order))
  // What is bought on credit has come when it is `reservedSent`, and is still owed.
  const due =
    [0, DoorState.restDue].includes(tab) &&
    (status === DoorState.restDue || (credit && status === DoorState.reservedSent))
  const rest = due && Number(order.small_balance) > 0
  const freight = due && Number(order.postage) > 0
  const arrives = isOutForDelivery(order)
  return [
    ['payRest', rest && !isPaid(order.small_balance_time)],
    ['restPaid', rest && isPaid(order.small_balance_time)],
    ['payFreight', freight && !isPaid(order.postage_time)],
    ['freightPaid', freight && isPaid(order.postage_time)],
    ['noFreight', due && isSameNumber(order.postage, 0)],
    ['receive', arrives],
    ['refund', arrives],
  ]
}

/** What a list asks for on this tab: requests, or orders in a state. */
export interface DoorOrderTab {
  text: string
  status: number
}
/** This tab has the requests, which are a list of their own. */
export const requestTabStatus = 233
/** This one has all that is on its way, in whatever state. */
export const deliveryTabStatus = 3

/** The tabs above a dealer's orders, or above those from the factory itself. */
export function getDoorOrderTabs(type: Numeric | null | undefined, view: DoorOrderView = 'list'): DoorOrderTab[] {
  const credit = givesCredit(type || 1)
  const owed = { text: view === 'factory' ? '待付款' : '待付尾款', status: 4 }
  const arriving = { text: '待收货', status: deliveryTabStatus }
  return [
    { text: '全部', status: 0 },
    { text: credit ? '赊账' : '预定', status: requestTabStatus },
    { text: '待付订金', status: 1 },
    { text: '已付订金', status: 2 },
    ...(view === 'factory' && credit ? [arriving, owed] : [owed, arriving]),
    { text: '待评价', status: 99 },
    { text: '已完成', status: 6 },
    ...(view === 'factory' ? [{ text: '退货/退款', status: 7 }] : []),
  ]
}

/** By this an order is known to whoever signs for it. */
export const getWaybillNumber = ({ order_number }: DoorOrder) => String(order_number ?? '').slice(14)
