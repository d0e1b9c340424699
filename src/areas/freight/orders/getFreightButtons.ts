import { getCodeLabel } from '@/common/labels'
import { isSameNumber, type Numeric } from '@/common/numeric'
import type { Stored } from '@/common/storage'
import { getRoutePageTarget } from '@/components/show/freight'
import {
  freightAgreeing,
  freightOffered,
  freightPublished,
  freightSigned,
  freightUnderWay,
  type FreightOrder,
} from '@/records/freight'
import type { QueryValues } from '@/runtime/pageUrl'
import type { PagePath } from '@/runtime/pages'

/**
 * Where a freight order is shown, and to whom. The view decides which buttons and which status label the order gets.
 *
 * - `available`: list of the orders that drivers can take
 * - `driver`: list of the driver's own orders
 * - `shipper`: list of the shipper's own orders
 * - `availableDetails`: details page for drivers who can take the order
 * - `driverDetails`: details page for the order's driver, who may still have to pay the service fee
 * - `paidDriverDetails`: details page for the order's driver after paying the service fee
 * - `shipperDetails`: details page for the shipper and everybody else
 */
export type FreightView =
  | 'available'
  | 'driver'
  | 'shipper'
  | 'availableDetails'
  | 'driverDetails'
  | 'paidDriverDetails'
  | 'shipperDetails'

const detailsViews: Record<string, FreightView> = { 1: 'driverDetails', 2: 'paidDriverDetails', 3: 'availableDetails' }
/** Returns the view for the `type` parameter of the details page. */
export const getFreightDetailsView = (type: unknown): FreightView => detailsViews[String(type)] ?? 'shipperDetails'

/** The freight order whose route this phone is recording. Undefined if there is none. */
export type RecordedOrder = Pick<Stored['trajectories'], 'order_id'> | undefined

export type FreightAction = 'take' | 'cancel' | 'confirm' | 'upload' | 'price' | 'rate'

/** A button that either opens a page or runs an action. */
export interface FreightButton {
  text: string
  page?: [path: PagePath, query: QueryValues]
  action?: FreightAction
  /** Never highlight this button as the next step. */
  isSecondary?: boolean
}

/** Whether a step of an order isn't complete yet. Its status, such as `jishufei_status`, is 0 until then. */
const isStepPending = (stepStatus: Numeric | null | undefined) => Number(stepStatus) === 0

/**
 * Creates a button that opens the payment page. `type` is 2 for the technical service fee and 3 for the freight charge.
 * Without it, the driver pays the service fee for taking the order.
 */
function createPaymentButton(text: string, paymentId: Numeric | null | undefined, type?: 2 | 3): FreightButton {
  return { text, page: ['pages/pay/vxPay', { orderId: paymentId, type }] }
}
const createServiceFeeButton = (order: FreightOrder) => createPaymentButton('物流服务费支付', order.order_id)

const takeButton: FreightButton = { text: '立即接单', action: 'take' }

const createUploadsButton = ({ id }: FreightOrder): FreightButton => ({
  text: '查看上传记录',
  page: ['pages/my/driverorder/uploadRecord', { id }],
  isSecondary: true,
})

/** Returns the page on which the driver records the route. */
const getRecordingPage = (order: FreightOrder) => getRoutePageTarget(order, 1)

/** Whether the driver can start or continue to record the route. A phone can only record one route at a time. */
function canRecordRoute(order: FreightOrder, recordedOrder: RecordedOrder) {
  if (!isStepPending(order.guiji_status)) return false
  // A running recording can continue in any status, because the recipient may sign before the driver has ended it.
  if (recordedOrder?.order_id) return isSameNumber(recordedOrder.order_id, order.order_id)
  return Number(order.status) === freightUnderWay
}

/** Returns the buttons for a freight order, in the order in which they are shown. */
export function getFreightButtons(
  order: FreightOrder,
  view: FreightView,
  recordedOrder?: RecordedOrder,
): FreightButton[] {
  const status = Number(order.status)
  switch (view) {
    case 'available':
      return status === freightOffered ? [takeButton] : []
    case 'availableDetails':
      return [takeButton]
    case 'driver':
      return getDriverListButtons(order, recordedOrder)
    case 'driverDetails':
    case 'paidDriverDetails': {
      const buttons: FreightButton[] = []
      if (view === 'driverDetails' && status < freightAgreeing) buttons.push(createServiceFeeButton(order))
      if (canRecordRoute(order, recordedOrder)) buttons.push({ text: '开始记录轨迹', page: getRecordingPage(order) })
      return buttons
    }
    case 'shipper':
      return getShipperListButtons(order)
    case 'shipperDetails': {
      const canRate = status === freightSigned && isStepPending(order.comment_status)
      return canRate ? [{ text: '评价', action: 'rate' }] : []
    }
  }
}

function getDriverListButtons(order: FreightOrder, recordedOrder: RecordedOrder) {
  const status = Number(order.status)
  const isRouteComplete = Number(order.guiji_status) === 1
  const buttons: FreightButton[] = []
  if (status === freightOffered) buttons.push(createServiceFeeButton(order))
  if (status === freightAgreeing) {
    buttons.push({ text: '取消订单', action: 'cancel', isSecondary: true }, { text: '确认运费', action: 'confirm' })
  }
  if (status === freightUnderWay) buttons.push({ text: '上传图片或视频', action: 'upload' })
  if (status >= freightUnderWay) buttons.push(createUploadsButton(order))
  if (canRecordRoute(order, recordedOrder)) {
    const text = recordedOrder?.order_id ? '继续录轨迹' : '开始录轨迹'
    buttons.push({ text, page: getRecordingPage(order) })
  }
  if (status === freightUnderWay && isRouteComplete) {
    buttons.push({ text: '已记录轨迹', page: getRecordingPage(order), isSecondary: true })
  }
  return buttons
}

function getShipperListButtons(order: FreightOrder) {
  const status = Number(order.status)
  const buttons: FreightButton[] = []
  if (status === freightAgreeing) buttons.push({ text: '修改技术服务费和运费', action: 'price' })
  // The shipper can still pay after the recipient has signed for the goods.
  if (status >= freightUnderWay) {
    buttons.push(createUploadsButton(order))
    if (isStepPending(order.shiji_postage_status)) {
      buttons.push(createPaymentButton('支付运费', order.shiji_postage_pay_orderid, 3))
    }
    if (isStepPending(order.jishufei_status)) {
      buttons.push(createPaymentButton('支付技术服务费', order.jishu_pay_orderid, 2))
    }
  }
  return buttons
}

const statusLabels = { [freightOffered]: '待支付', [freightAgreeing]: '待确认', [freightUnderWay]: '待收货' }
const shipperStatusLabels = { ...statusLabels, [freightPublished]: '待接单' }

/** Returns the status of a freight order as text for the user. */
export function getFreightStatusLabel({ status }: FreightOrder, view: FreightView) {
  const isForNewDriver = view === 'available' || view === 'availableDetails'
  // An order that is no longer available has no label in these views.
  if (isForNewDriver) return getCodeLabel({ [freightOffered]: '待接单' }, status)
  const isForShipper = view === 'shipper' || view === 'shipperDetails'
  return getCodeLabel(isForShipper ? shipperStatusLabels : statusLabels, status) || '已收货'
}

/**
 * Returns whether a details page masks names and phone numbers. Drivers can see them before they take an order, so that
 * they can call the shipper. In a driver's own orders, the contacts stay masked until the service fee is paid.
 */
export const areContactsMasked = ({ status }: FreightOrder, view: FreightView) =>
  view === 'driverDetails' && Number(status) < freightAgreeing

/** Returns the number of seconds until a time such as "2024-03-05 08:07". Returns 0 if it has passed or is invalid. */
export function getSecondsUntil(time: string | null | undefined) {
  // Some browsers can't parse dates with hyphens, so replace them with slashes.
  const parsableTime = String(time ?? '').replace(/^(\d+)-(\d+)-(\d+) /, '$1/$2/$3 ')
  const seconds = Math.floor((Date.parse(parsableTime) - Date.now()) / 1000)
  return Number.isNaN(seconds) ? 0 : Math.max(0, seconds)
}
