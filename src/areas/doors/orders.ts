import { parseJson, arrayOrEmpty, toText } from '@/common/coerce'
import { getCodeLabel } from '@/common/labels'
import { truncateSumToCents, toYuan } from '@/common/money'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { formatAddress } from '@/common/formatAddress'
import type { DoorAddress, DoorLine, DoorOrder } from '@/records/doorOrder'
import { DoorState } from '@/records/doorState'
import { OrderKind } from '@/records/orderKind'
import { canBuyOnCredit, getOrderSupplierType } from './suppliers'

/** An order starts as a request. Once the supplier has approved the request, it becomes an order with a new id. */
export type DoorOrderStage = 'request' | 'order'

/** Returns the products of an order. Each API method sends them in a different field. */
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

/** Returns the price of one unit including its shipping fee, in yuan. */
export const getUnitPriceWithShipping = ({ price, postage: shippingFee }: DoorLine) =>
  toYuan(truncateSumToCents([[price], [shippingFee]]))

export const getOrderSupplierName = ({ merchant_name, merchantInfo }: DoorOrder) =>
  toText(merchant_name || merchantInfo?.merchant_name)

/** Returns who receives the delivery, and at which address. Missing values become empty strings. */
export function getOrderRecipient({ address_data }: DoorOrder) {
  const { nickname, phone, address, detailed_address } = parseJson<DoorAddress>(address_data) ?? {}
  return { name: toText(nickname), phone: toText(phone), address: formatAddress(address, detailed_address) }
}

/** Whether the buyer makes the final payment after the delivery. Reserved doors are paid before shipping. */
const isPaidAfterDelivery = ({ order_type }: DoorOrder) =>
  isSameNumber(order_type, OrderKind.doorsOnCredit) || isSameNumber(order_type, OrderKind.doorsBySalesman)
const isReservedOrder = ({ order_type }: DoorOrder) => isSameNumber(order_type, OrderKind.doorsReserved)

/** Whether an order is on its way to the buyer. Reserved doors have a separate status for this. */
export const isOutForDelivery = (order: DoorOrder) =>
  isSameNumber(order.status, DoorState.sent) ||
  (isSameNumber(order.status, DoorState.reservedSent) && isReservedOrder(order))

/**
 * Where the app shows an order. `list` and `detail` are the dealers' order list and order page. `factory` is the order
 * list of dealers who buy directly from the door factory.
 */
export type DoorOrderView = 'list' | 'detail' | 'factory'

const depositPaidLabel = '已付订金'
/** Whether the deposit for a request has been paid. The payment only changes the order's status, not the request's. */
const isPaidRequest = ({ status, deposit_time }: DoorOrder) =>
  Number(status) === DoorState.depositDue && isPaymentMade(deposit_time)

/** Returns the label for an order's status, or an empty string if the page shows no label for that status. */
export function getDoorOrderStatusLabel(order: DoorOrder, view: DoorOrderView): string {
  if (isPaidRequest(order)) return depositPaidLabel
  return view === 'factory' ? getFactoryStatusLabel(order) : getDealerStatusLabel(order, view)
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
  const status = Number(order.status)
  const isReserved = isReservedOrder(order)
  const isReviewed = isSameNumber(order.is_discuss, 1)
  if (status === DoorState.depositPaid && isReserved) return '备货中'
  if (status === DoorState.sent) return view === 'detail' || isPaidAfterDelivery(order) ? '待收货' : ''
  if (status === DoorState.restDue) return view === 'list' && isReserved ? '（已备货）待付尾款' : '待付尾款'
  if (status === DoorState.reservedSent) return isReserved ? '待收货' : ''
  if (status === DoorState.finished) return isReviewed ? '已完成' : '待评价'
  return getCodeLabel({ [DoorState.depositDue]: '待付订金', [DoorState.depositPaid]: '待发货' }, status)
}

/** Returns the label for an order's status on a payment page. */
export function getPaymentStatusLabel(order: DoorOrder, payment: DoorPayment) {
  if (isPaidRequest(order)) return depositPaidLabel
  const status = Number(order.status)
  if (status === DoorState.restDue)
    return getCodeLabel({ [doorPayments.finalPayment]: '待付尾款', [doorPayments.shippingFee]: '待付运费' }, payment)
  if (status === DoorState.reservedSent) return isReservedOrder(order) ? '待收货' : '待评价'
  const otherLabels = {
    [DoorState.toReview]: '待付订金',
    [DoorState.depositDue]: '待付订金',
    [DoorState.depositPaid]: depositPaidLabel,
    [DoorState.sent]: '待收货',
  }
  return getCodeLabel(otherLabels, status)
}

/** Returns the label for an order that a salesman has placed. It depends on the payments instead of the status. */
export function getSalesmanOrderStatusLabel({ deposit_time, small_balance_time }: DoorOrder) {
  if (isPaymentMade(small_balance_time)) return '已完成'
  return isPaymentMade(deposit_time) ? '待付尾款' : '待付订金'
}

/** The payments for an order, with the numbers that the API uses for them. */
export const doorPayments = {
  deposit: 1,
  /** The rest of the price. */
  finalPayment: 2,
  shippingFee: 3,
} as const
export type DoorPayment = (typeof doorPayments)[keyof typeof doorPayments]

/** Whether a payment has been made. The time of an outstanding payment is 0 or missing. */
const isPaymentMade = (paymentTime: Numeric | null | undefined) => Number(paymentTime) > 0

interface PaymentOptions {
  /** Apply the rules for dealers, who pay the shipping fee together with the final payment. */
  isDealer?: boolean
}

/** Returns the amount of a payment, in yuan. */
export function getAmountDue(
  order: DoorOrder,
  payment: DoorPayment,
  { stage = 'order', isDealer }: PaymentOptions & { stage?: DoorOrderStage } = {},
): Numeric {
  if (payment === doorPayments.shippingFee) return order.postage ?? 0
  if (payment === doorPayments.finalPayment)
    return isDealer ? getUnpaidRestWithShipping(order) : (order.small_balance ?? 0)
  if (stage === 'request') return order.use_deposit ?? 0

  // Without a payment period, the buyer pays the full price at once. Dealers' orders contain that price as the deposit.
  const hasPaymentPeriod = Number(order.credit_time) > 0
  return (isDealer || hasPaymentPeriod ? order.deposit : order.price) ?? 0
}

/** Returns the unpaid part of the final payment and the shipping fee, in yuan. */
function getUnpaidRestWithShipping({ small_balance, small_balance_time, postage, postage_time }: DoorOrder) {
  const finalPayment = isPaymentMade(small_balance_time) ? 0 : small_balance
  const shippingFee = isPaymentMade(postage_time) ? 0 : postage
  return toYuan(truncateSumToCents([[finalPayment], [shippingFee]]))
}

/** Whether the buyer can make a payment now. */
export function isPaymentDue(order: DoorOrder, payment: DoorPayment, { isDealer }: PaymentOptions = {}) {
  const status = Number(order.status)
  if (payment === doorPayments.deposit) return status === DoorState.depositDue && !isPaymentMade(order.deposit_time)

  // All other payments are only possible after shipping, and not for returned orders.
  if (status < DoorState.sent || status > DoorState.finished) return false
  const unpaidShippingFee = isPaymentMade(order.postage_time) ? 0 : Number(order.postage)
  if (payment === doorPayments.shippingFee) return unpaidShippingFee > 0
  const amount = Number(order.small_balance) + (isDealer ? unpaidShippingFee : 0)
  return !isPaymentMade(order.small_balance_time) && amount > 0
}

/** Labels of the buttons below an order, and of the texts about its payments. */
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

/** Whether the page shows only a text about a payment instead of a button. */
export const isTextOnlyAction = (action: DoorOrderAction) =>
  ['finalPaymentMade', 'shippingFeePaid', 'freeShipping'].includes(action)

/**
 * Returns an order's next status after the buyer has confirmed the delivery, or undefined if there is no delivery to
 * confirm.
 */
export function findStatusAfterDelivery(order: DoorOrder) {
  if (isSameNumber(order.status, DoorState.sent) && isPaidAfterDelivery(order)) return DoorState.restDue
  if (isSameNumber(order.status, DoorState.reservedSent) && isReservedOrder(order)) return DoorState.finished
  return undefined
}

interface ActionContext {
  /**
   * For an order in a list, this is the status of the open tab (0: all orders). For an order page, it is the index of
   * the tab from which the user has opened the page (99: first tab, 0: none).
   */
  tab?: number
  /** Whether the user has access to the repair service. Without it, users can only book repairs for some orders. */
  canBookRepair?: boolean
}

/** Whether each action is available. The page shows the buttons in the order of these properties. */
type ActionConditions = Partial<Record<DoorOrderAction, boolean>>

/** Returns the actions that are available for an order, sorted like the buttons on the page. */
export function getDoorOrderActions(
  order: DoorOrder,
  view: DoorOrderView,
  context: ActionContext = {},
): DoorOrderAction[] {
  const conditions: ActionConditions = {
    payDeposit: isPaymentDue(order, doorPayments.deposit),
    ...(view === 'factory' ? getFactoryActions(order, context) : getDealerActions(order, view, context)),
    writeReview:
      Number(order.status) === DoorState.finished &&
      isPaymentMade(order.small_balance_time) &&
      isPaymentMade(order.postage_time) &&
      isSameNumber(order.is_discuss, 0),
  }
  const actions = Object.keys(conditions) as DoorOrderAction[]
  return actions.filter((action) => conditions[action])
}

function getDealerActions(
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
    [0, DoorState.restDue].includes(tab) &&
    (status === DoorState.restDue || (status === DoorState.sent && isPaidAfterDelivery(order)))
  const canPayOnOrderPage = tab !== 0 && isFinalPaymentRequested
  const canPay = view === 'detail' ? canPayOnOrderPage : canPayInList

  // Dealers can book a repair for these orders even without access to the repair service.
  const isRepairOpenToAll =
    status === DoorState.sent &&
    (view === 'detail' ? isPaidAfterDelivery(order) : isSameNumber(order.order_type, OrderKind.doorsBySalesman))
  const hasNoRepair = isSameNumber(order.repair_status, 0) || isSameNumber(order.repair_status, 3)

  return {
    payFinalPayment: canPay && hasFinalPayment && !isFinalPaymentMade,
    // Dealers pay the shipping fee together with the final payment, unless there is no final payment left.
    payShippingFee: (!hasFinalPayment || isFinalPaymentMade) && isPaymentDue(order, doorPayments.shippingFee),
    finalPaymentMade:
      view === 'list' &&
      [0, deliveryTabStatus].includes(tab) &&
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

/** Dealers who buy from the factory pay the shipping fee separately, and can return the doors. */
function getFactoryActions(order: DoorOrder, { tab = 0 }: ActionContext): ActionConditions {
  const status = Number(order.status)
  // Doors bought on credit are already delivered in the status `reservedSent`, but not paid.
  const isDeliveredOnCredit = status === DoorState.reservedSent && canBuyOnCredit(getOrderSupplierType(order))
  const isDue = [0, DoorState.restDue].includes(tab) && (status === DoorState.restDue || isDeliveredOnCredit)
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
  /** Status of the orders in this tab. 0: all orders, 99: orders that the buyer can review. */
  status: number
}
/** Identifies the tab with the requests, which the app loads with a separate API method. */
export const requestTabStatus = 233
/** Identifies the tab with the orders on their way. Their actual status depends on the kind of order. */
export const deliveryTabStatus = 3

/** Returns the tabs above a buyer's orders. Their names and order depend on how the supplier sells. */
export function getDoorOrderTabs(
  supplierType: Numeric | null | undefined,
  view: DoorOrderView = 'list',
): DoorOrderTab[] {
  const isFactory = view === 'factory'
  const isOnCredit = canBuyOnCredit(supplierType || 1)
  const paymentTab = { text: isFactory ? '待付款' : '待付尾款', status: 4 }
  const deliveryTab = { text: '待收货', status: deliveryTabStatus }
  return [
    { text: '全部', status: 0 },
    { text: isOnCredit ? '赊账' : '预定', status: requestTabStatus },
    { text: '待付订金', status: 1 },
    { text: '已付订金', status: 2 },
    ...(isFactory && isOnCredit ? [deliveryTab, paymentTab] : [paymentTab, deliveryTab]),
    { text: '待评价', status: 99 },
    { text: '已完成', status: 6 },
    ...(isFactory ? [{ text: '退货/退款', status: 7 }] : []),
  ]
}

/** Returns the waybill number, which is the last part of the order number. */
export const getWaybillNumber = ({ order_number }: DoorOrder) => String(order_number ?? '').slice(14)
