import { parseJson, arrayOrEmpty, toText } from '@/common/coerce'
import { formatAddress } from '@/common/formatAddress'
import { getCodeLabel } from '@/common/labels'
import { getTotalInCentsRoundedDown, toYuan } from '@/common/money'
import { isSameNumber, type Numeric } from '@/common/numeric'
import type { DoorAddress, DoorLine, DoorOrder } from '@/records/doorOrder'
import { DoorState } from '@/records/doorState'
import { OrderKind } from '@/records/orderKind'
import type { OrderStatus } from '@/records/orderStatus'
import { canBuyOnCredit, getOrderSupplierType } from './suppliers'

/** An order starts as a request. Once the supplier has approved the request, it becomes an order with a new id. */
export type DoorOrderStage = 'request' | 'order'

/** Returns an order's products, which each API method sends in a different field. */
export function getDoorOrderLines(order: DoorOrder): DoorLine[] {
  const lines = arrayOrEmpty(order.normList ?? order.googInfo ?? order.details ?? order.goodsDetail)
  return lines.map((line) => ({
    title: toText(line.good_name),
    picture: toText(line.good_img_thumbnail || line.good_img),
    variant: toText(line.name || line.norm_name),
    price: line.price ?? 0,
    postage: line.postage ?? line.good_postage ?? 0,
    quantity: line.order_num ?? 0,
  }))
}

/** Adds up amounts in yuan. Drops fractions of a cent. */
export function addYuan(...amounts: (Numeric | null | undefined)[]) {
  // `getTotalInCentsRoundedDown` expects pairs of a price and a quantity. The quantity defaults to 1.
  const prices = amounts.map((amount) => [amount] as const)
  return toYuan(getTotalInCentsRoundedDown(prices))
}

/** Returns the price of one unit in yuan, including its shipping fee. */
export const getUnitPriceWithShipping = ({ price, postage: shippingFee }: DoorLine) => addYuan(price, shippingFee)

export const getOrderSupplierName = ({ merchant_name, merchantInfo }: DoorOrder) =>
  toText(merchant_name || merchantInfo?.merchant_name)

/** Returns the recipient's name, phone number and address. Missing values become empty strings. */
export function getOrderRecipient({ address_data }: DoorOrder) {
  const { nickname, phone, address, detailed_address } = parseJson<DoorAddress>(address_data) ?? {}
  return { name: toText(nickname), phone: toText(phone), address: formatAddress(address, detailed_address) }
}

/** Whether the final payment is due after the delivery. For reserved doors, it is due before the shipping. */
const isFinalPaymentAfterDelivery = ({ order_type }: DoorOrder) =>
  isSameNumber(order_type, OrderKind.doorsOnCredit) || isSameNumber(order_type, OrderKind.doorsBySalesman)
const isReservedOrder = ({ order_type }: DoorOrder) => isSameNumber(order_type, OrderKind.doorsReserved)

/** Whether an order is on its way to the buyer. Reserved doors have a separate status while they are on their way. */
export const isOutForDelivery = (order: DoorOrder) =>
  isSameNumber(order.status, DoorState.sent) ||
  (isSameNumber(order.status, DoorState.reservedSent) && isReservedOrder(order))

/**
 * The page that shows an order: the dealers' order list (`list`) or order page (`detail`), or the order list of dealers
 * who buy directly from the door factory (`factory`).
 */
export type DoorOrderView = 'list' | 'detail' | 'factory'

const depositPaidLabel = '已付订金'

/**
 * Whether this is an order request whose deposit has been paid. The payment doesn't change a request's status, which
 * stays `depositDue`, so check the time of the payment.
 */
const isOrderRequestWithPaidDeposit = ({ status, deposit_time: depositPaymentTime }: DoorOrder) =>
  Number(status) === DoorState.depositDue && isPaymentMade(depositPaymentTime)

const statesOfOpenOrders: Readonly<Record<number, OrderStatus['progress']>> = {
  [DoorState.depositDue]: 'unpaid',
  [DoorState.depositPaid]: 'active',
  [DoorState.sent]: 'active',
  [DoorState.restDue]: 'unpaid',
  [DoorState.reservedSent]: 'active',
  [DoorState.returning]: 'active',
}

/** Returns an order's status for display. The label is empty if the page has no label for the status. */
export function getDoorOrderStatus(order: DoorOrder, view: DoorOrderView): OrderStatus {
  if (isOrderRequestWithPaidDeposit(order)) return { label: depositPaidLabel, progress: 'active' }
  const label = view === 'factory' ? getFactoryStatusLabel(order) : getDealerStatusLabel(order, view)
  return { label, progress: statesOfOpenOrders[Number(order.status)] ?? 'over' }
}

function getFactoryStatusLabel(order: DoorOrder) {
  const status = Number(order.status)
  const isReviewed = isSameNumber(order.is_discuss, 1)
  if (isOutForDelivery(order)) return '待收货'
  if (status === DoorState.reservedSent) return isReviewed ? '' : '待评价'
  if (status === DoorState.finished) {
    if (isReviewed) return '已完成'
    return canBuyOnCredit(getOrderSupplierType(order)) ? '' : '待评价'
  }
  const otherLabels = {
    [DoorState.depositDue]: '待付定金',
    [DoorState.depositPaid]: '待发货',
    [DoorState.restDue]: '待付款',
    [DoorState.returning]: '退款/退货申请',
    [DoorState.refunded]: '已退款/退货',
    [DoorState.refused]: '退款/退货失败',
  }
  return getCodeLabel(otherLabels, status)
}

function getDealerStatusLabel(order: DoorOrder, view: 'list' | 'detail') {
  const isReserved = isReservedOrder(order)
  switch (Number(order.status)) {
    case DoorState.depositDue:
      return '待付订金'
    case DoorState.depositPaid:
      return isReserved ? '备货中' : '待发货'
    case DoorState.sent:
      return view === 'detail' || isFinalPaymentAfterDelivery(order) ? '待收货' : ''
    case DoorState.restDue:
      return view === 'list' && isReserved ? '（已备货）待付尾款' : '待付尾款'
    case DoorState.reservedSent:
      return isReserved ? '待收货' : ''
    case DoorState.finished:
      return isSameNumber(order.is_discuss, 1) ? '已完成' : '待评价'
    default:
      return ''
  }
}

/** Returns the label for an order's status on a payment page. */
export function getPaymentStatusLabel(order: DoorOrder, payment: DoorPayment) {
  if (isOrderRequestWithPaidDeposit(order)) return depositPaidLabel
  switch (Number(order.status)) {
    case DoorState.toReview:
    case DoorState.depositDue:
      return '待付订金'
    case DoorState.depositPaid:
      return depositPaidLabel
    case DoorState.sent:
      return '待收货'
    case DoorState.restDue:
      return getCodeLabel({ [doorPayments.finalPayment]: '待付尾款', [doorPayments.shippingFee]: '待付运费' }, payment)
    case DoorState.reservedSent:
      return isReservedOrder(order) ? '待收货' : '待评价'
    default:
      return ''
  }
}

export function getSalesmanOrderStatus({ deposit_time, small_balance_time }: DoorOrder): OrderStatus {
  if (isPaymentMade(small_balance_time)) return { label: '已完成', progress: 'over' }
  return { label: isPaymentMade(deposit_time) ? '待付尾款' : '待付订金', progress: 'unpaid' }
}

/** The types of payment for an order, numbered as in the API. */
export const doorPayments = {
  deposit: 1,
  /** The rest of the price. */
  finalPayment: 2,
  shippingFee: 3,
} as const
export type DoorPayment = (typeof doorPayments)[keyof typeof doorPayments]

/** Whether a payment has been made. Its time is 0 or missing until then. */
const isPaymentMade = (paymentTime: Numeric | null | undefined) => Number(paymentTime) > 0

interface PaymentOptions {
  /** Include the shipping fee in the final payment, because dealers pay both at once. */
  isDealer?: boolean
}

/** Returns the amount of a payment, such as the deposit, in yuan. */
export function getAmountDue(
  order: DoorOrder,
  payment: DoorPayment,
  { stage = 'order', isDealer }: PaymentOptions & { stage?: DoorOrderStage } = {},
): Numeric {
  if (payment === doorPayments.shippingFee) return order.postage ?? 0
  if (payment === doorPayments.finalPayment)
    return isDealer ? getFinalPaymentWithShipping(order) : (order.small_balance ?? 0)
  if (stage === 'request') return order.use_deposit ?? 0

  // Without a payment period, the buyer pays the full price at once. For dealers, `deposit` then contains that price.
  const hasPaymentPeriod = Number(order.credit_time) > 0
  return (isDealer || hasPaymentPeriod ? order.deposit : order.price) ?? 0
}

/** Returns the final payment plus the shipping fee in yuan. Leaves out amounts that have already been paid. */
function getFinalPaymentWithShipping({ small_balance, small_balance_time, postage, postage_time }: DoorOrder) {
  const finalPayment = isPaymentMade(small_balance_time) ? 0 : small_balance
  const shippingFee = isPaymentMade(postage_time) ? 0 : postage
  return addYuan(finalPayment, shippingFee)
}

/** Whether the buyer can make this payment now. */
export function isPaymentDue(order: DoorOrder, payment: DoorPayment, { isDealer }: PaymentOptions = {}) {
  const status = Number(order.status)
  if (payment === doorPayments.deposit) return status === DoorState.depositDue && !isPaymentMade(order.deposit_time)

  // The final payment and the shipping fee are only due after shipping, and not for returned doors.
  const isShippedAndKept = status >= DoorState.sent && status <= DoorState.finished
  if (!isShippedAndKept) return false
  const unpaidShippingFee = isPaymentMade(order.postage_time) ? 0 : Number(order.postage)
  if (payment === doorPayments.shippingFee) return unpaidShippingFee > 0
  if (isPaymentMade(order.small_balance_time)) return false
  // Dealers pay the shipping fee together with the final payment.
  const amountDue = Number(order.small_balance) + (isDealer ? unpaidShippingFee : 0)
  return amountDue > 0
}

/**
 * Labels of the actions below an order. Labels that only inform about a payment are shown as text instead of a button.
 */
export const doorOrderActionLabels = {
  payDeposit: '付订金',
  payFinalPayment: '付尾款',
  finalPaymentMade: '已付尾款',
  payShippingFee: '付运费',
  shippingFeePaid: '已付运费',
  freeShipping: '无运费',
  confirmDelivery: '确认收货',
  bookRepair: '维修服务',
  repairInProgress: '维修中',
  repairFinished: '维修完成',
  writeReview: '去评价',
  requestRefund: '退货/退款',
} as const
export type DoorOrderAction = keyof typeof doorOrderActionLabels

/** Whether to show an action as plain text instead of a button, because its label only says that nothing is due. */
export const isShownAsPlainText = (action: DoorOrderAction) =>
  ['finalPaymentMade', 'shippingFeePaid', 'freeShipping'].includes(action)

/**
 * Returns the status that an order gets once the buyer confirms the delivery, or undefined if the order isn't on its
 * way.
 */
export function findStatusAfterDelivery(order: DoorOrder) {
  if (isSameNumber(order.status, DoorState.sent) && isFinalPaymentAfterDelivery(order)) return DoorState.restDue
  if (isSameNumber(order.status, DoorState.reservedSent) && isReservedOrder(order)) return DoorState.finished
  return undefined
}

interface ActionContext {
  /**
   * In a list, the status of the open tab (0: all orders). On an order page, the index of the tab from which the user
   * opened the page (99: the first tab, 0: the user didn't come from a tab).
   */
  tab?: number
  /** Whether the user has access to the repair service. All other users can only book repairs for some orders. */
  canBookRepair?: boolean
}

/** Whether each action is available. The buttons appear in the same sequence as these properties. */
type ActionConditions = Partial<Record<DoorOrderAction, boolean>>

/** Returns the actions that are available for an order, in the sequence in which their buttons appear. */
export function getDoorOrderActions(
  order: DoorOrder,
  view: DoorOrderView,
  context: ActionContext = {},
): DoorOrderAction[] {
  const conditions: ActionConditions = {
    payDeposit: isPaymentDue(order, doorPayments.deposit),
    ...(view === 'factory'
      ? getFactoryActionConditions(order, context)
      : getDealerActionConditions(order, view, context)),
    writeReview:
      Number(order.status) === DoorState.finished &&
      isPaymentMade(order.small_balance_time) &&
      isPaymentMade(order.postage_time) &&
      isSameNumber(order.is_discuss, 0),
  }
  const actions = Object.keys(conditions) as DoorOrderAction[]
  return actions.filter((action) => conditions[action])
}

/**
 * Returns which actions are available for orders from all suppliers except the factory. Dealers pay the shipping fee
 * together with the final payment, and can book repairs.
 */
function getDealerActionConditions(
  order: DoorOrder,
  view: 'list' | 'detail',
  { tab = 0, canBookRepair = false }: ActionContext,
): ActionConditions {
  const status = Number(order.status)
  const areReservedDoorsShipped = status === DoorState.reservedSent && isReservedOrder(order)

  const hasFinalPayment = Number(order.small_balance) > 0
  const isFinalPaymentMade = isPaymentMade(order.small_balance_time)
  const isFinalPaymentRequested = status >= DoorState.restDue && status <= DoorState.finished
  const canPayInList =
    [allOrdersTabStatus, DoorState.restDue].includes(tab) &&
    (status === DoorState.restDue || (status === DoorState.sent && isFinalPaymentAfterDelivery(order)))
  const isOpenedFromTab = tab !== 0
  const canPayOnOrderPage = isOpenedFromTab && isFinalPaymentRequested
  const canPay = view === 'detail' ? canPayOnOrderPage : canPayInList

  // Whether dealers can book a repair for this order even without access to the repair service.
  const isRepairOpenToAll =
    status === DoorState.sent &&
    (view === 'detail' ? isFinalPaymentAfterDelivery(order) : isSameNumber(order.order_type, OrderKind.doorsBySalesman))
  const hasNoRepair = isSameNumber(order.repair_status, 0) || isSameNumber(order.repair_status, 3)

  return {
    payFinalPayment: canPay && hasFinalPayment && !isFinalPaymentMade,
    // Dealers normally pay the shipping fee together with the final payment. Only offer to pay the fee alone if no
    // final payment is left.
    payShippingFee: (!hasFinalPayment || isFinalPaymentMade) && isPaymentDue(order, doorPayments.shippingFee),
    finalPaymentMade:
      view === 'list' &&
      [allOrdersTabStatus, deliveryTabStatus].includes(tab) &&
      isFinalPaymentRequested &&
      hasFinalPayment &&
      isFinalPaymentMade &&
      !isPaymentMade(order.postage_time),
    confirmDelivery: findStatusAfterDelivery(order) !== undefined,
    bookRepair: hasNoRepair && (isRepairOpenToAll || (canBookRepair && areReservedDoorsShipped)),
    repairInProgress: canBookRepair && isSameNumber(order.repair_status, 1),
    repairFinished: canBookRepair && isSameNumber(order.repair_status, 2),
  }
}

/**
 * Returns which actions are available for orders from the door factory. Dealers pay the shipping fee separately, and
 * can return the doors.
 */
function getFactoryActionConditions(order: DoorOrder, { tab = 0 }: ActionContext): ActionConditions {
  const status = Number(order.status)
  // Despite its name, the status `reservedSent` means "delivered, but not fully paid" for doors bought on credit.
  const isDeliveredOnCredit = status === DoorState.reservedSent && canBuyOnCredit(getOrderSupplierType(order))
  const isDue =
    [allOrdersTabStatus, DoorState.restDue].includes(tab) && (status === DoorState.restDue || isDeliveredOnCredit)
  const hasFinalPayment = isDue && Number(order.small_balance) > 0
  const hasShippingFee = isDue && Number(order.postage) > 0
  return {
    payFinalPayment: hasFinalPayment && !isPaymentMade(order.small_balance_time),
    finalPaymentMade: hasFinalPayment && isPaymentMade(order.small_balance_time),
    payShippingFee: hasShippingFee && !isPaymentMade(order.postage_time),
    shippingFeePaid: hasShippingFee && isPaymentMade(order.postage_time),
    freeShipping: isDue && isSameNumber(order.postage, 0),
    confirmDelivery: isOutForDelivery(order),
    requestRefund: isOutForDelivery(order),
  }
}

/** A tab above a list of orders. */
export interface DoorOrderTab {
  text: string
  /** Status of the orders in the tab: a `DoorState`, or one of the special values below. */
  status: number
}
const allOrdersTabStatus = 0
/** Identifies the tab with finished orders that the buyer can review. */
const reviewTabStatus = 99
/** Identifies the tab with order requests, which the app loads with a separate API method. */
export const requestTabStatus = 233
/**
 * Identifies the tab with orders that are on their way. Orders for reserved doors are also in this tab, although their
 * status is `reservedSent`.
 */
export const deliveryTabStatus = DoorState.sent

/** Returns the tabs above a buyer's list of orders. The tabs' labels and sequence depend on how the supplier sells. */
export function getDoorOrderTabs(
  supplierType: Numeric | null | undefined,
  view: DoorOrderView = 'list',
): DoorOrderTab[] {
  const isFactory = view === 'factory'
  const isOnCredit = canBuyOnCredit(supplierType || 1)
  const paymentTab = { text: isFactory ? '待付款' : '待付尾款', status: DoorState.restDue }
  const deliveryTab = { text: '待收货', status: deliveryTabStatus }
  return [
    { text: '全部', status: allOrdersTabStatus },
    { text: isOnCredit ? '赊账' : '预定', status: requestTabStatus },
    { text: '待付订金', status: DoorState.depositDue },
    { text: '已付订金', status: DoorState.depositPaid },
    ...(isFactory && isOnCredit ? [deliveryTab, paymentTab] : [paymentTab, deliveryTab]),
    { text: '待评价', status: reviewTabStatus },
    { text: '已完成', status: DoorState.finished },
    ...(isFactory ? [{ text: '退货/退款', status: DoorState.returning }] : []),
  ]
}

const orderNumberPrefixLength = 14
/** Returns the waybill number, which is the order number without its prefix. */
export const getWaybillNumber = ({ order_number }: DoorOrder) =>
  String(order_number ?? '').slice(orderNumberPrefixLength)
