import { getCodeLabel } from '@/common/labels'
import { isSameNumber, type Numeric } from '@/common/numeric'
import type { Stored } from '@/common/storage'
import { getFreightRoutePage } from '@/components/show/freight'
import {
  freightAgreeing,
  freightOffered,
  freightPublished,
  freightSigned,
  freightUnderWay,
  type FreightOrder,
} from '@/records/freight'
import type { PagePath } from '@/runtime/pages'
import type { QueryValues } from '@/runtime/pageUrl'
import { freightPaymentType } from './freightPaymentType'

/**
 * A view of a freight order: a page, seen by a certain role. The order's buttons and its status label depend on the
 * view.
 *
 * - `available`: list of the orders that drivers can take
 * - `driver`: list of the driver's own orders
 * - `shipper`: list of the shipper's own orders
 * - `availableDetails`: details page for drivers who can take the order
 * - `driverDetails`: details page for the order's driver, who may still have to pay the service fee
 * - `paidDriverDetails`: details page for the order's driver after paying the service fee
 * - `shipperDetails`: details page for everybody else, such as the shipper and the recipient
 */
export type FreightView =
  | 'available'
  | 'driver'
  | 'shipper'
  | 'availableDetails'
  | 'driverDetails'
  | 'paidDriverDetails'
  | 'shipperDetails'

/** Views of the details page, keyed by the page's `type` parameter. */
const detailsViews: Record<string, FreightView> = { 1: 'driverDetails', 2: 'paidDriverDetails', 3: 'availableDetails' }
/** Returns the view for the `type` parameter of the details page. Without the parameter, it's the shipper's view. */
export const getFreightDetailsView = (type: unknown): FreightView => detailsViews[String(type)] ?? 'shipperDetails'

/** The freight order whose route this phone is recording, or undefined if the phone isn't recording a route. */
export type RecordedOrder = Pick<Stored['trajectories'], 'order_id'> | undefined

export type FreightAction = 'take' | 'cancel' | 'confirmPrices' | 'uploadFiles' | 'editPrices' | 'reviewDriver'

/** A button that either opens a page or runs an action. */
export interface FreightButton {
  text: string
  page?: [path: PagePath, query: QueryValues]
  action?: FreightAction
  /** Never highlight this button as the next step. */
  isSecondary?: boolean
}

/**
 * Whether a step of an order is still pending, such as a payment or the recording of the route. Each step has a status
 * field, such as `guiji_status`, which is 0 until the step is complete.
 */
const isFreightStepPending = (stepStatus: Numeric | null | undefined) => Number(stepStatus) === 0

/** Creates a button that opens the payment page. Pass a `freightPaymentType` if the shipper pays. */
const createFreightPaymentButton = (
  text: string,
  paymentId: Numeric | null | undefined,
  type?: 2 | 3,
): FreightButton => ({
  text,
  page: ['pages/pay/vxPay', { orderId: paymentId, type }],
})

/** Creates the payment button for the service fee, which a driver owes after taking the order. */
function createDriverServiceFeeButton(order: FreightOrder) {
  const driverFeeId = order.order_id
  return createFreightPaymentButton('物流服务费支付', driverFeeId)
}

const takeButton: FreightButton = { text: '立即接单', action: 'take' }

/** Creates the button that shows the pictures and videos that the driver has uploaded. */
const createViewUploadsButton = ({ id }: FreightOrder): FreightButton => ({
  text: '查看上传记录',
  page: ['pages/my/driverorder/uploadRecord', { id }],
  isSecondary: true,
})

/** Returns the path and query of the page on which the driver records the order's route. */
function getRouteRecordingPage(order: FreightOrder) {
  const typeForRecording = 1
  return getFreightRoutePage(order, typeForRecording)
}

/**
 * Whether the driver can start or continue to record the order's route. `recordedOrder` is the order whose route the
 * phone is already recording. The phone can only record one route at a time.
 */
function canRecordRoute(order: FreightOrder, recordedOrder: RecordedOrder) {
  const isRoutePending = isFreightStepPending(order.guiji_status)
  if (!isRoutePending) return false
  // A running recording can always continue, even if the recipient has already signed for the goods.
  if (recordedOrder?.order_id) return isSameNumber(recordedOrder.order_id, order.order_id)
  return Number(order.status) === freightUnderWay
}

/** Returns the buttons for a freight order from left to right. `view` says who sees the order, and on which page. */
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
      if (view === 'driverDetails' && status < freightAgreeing) buttons.push(createDriverServiceFeeButton(order))
      if (canRecordRoute(order, recordedOrder)) {
        buttons.push({ text: '开始记录轨迹', page: getRouteRecordingPage(order) })
      }
      return buttons
    }
    case 'shipper':
      return getShipperListButtons(order)
    case 'shipperDetails': {
      const canReview = status === freightSigned && isFreightStepPending(order.comment_status)
      return canReview ? [{ text: '评价', action: 'reviewDriver' }] : []
    }
  }
}

function getDriverListButtons(order: FreightOrder, recordedOrder: RecordedOrder) {
  const status = Number(order.status)
  const isRouteComplete = Number(order.guiji_status) === 1
  const buttons: FreightButton[] = []
  if (status === freightOffered) buttons.push(createDriverServiceFeeButton(order))
  if (status === freightAgreeing) {
    buttons.push(
      { text: '取消订单', action: 'cancel', isSecondary: true },
      { text: '确认运费', action: 'confirmPrices' },
    )
  }
  if (status === freightUnderWay) buttons.push({ text: '上传图片或视频', action: 'uploadFiles' })
  if (status >= freightUnderWay) buttons.push(createViewUploadsButton(order))
  if (canRecordRoute(order, recordedOrder)) {
    const text = recordedOrder?.order_id ? '继续录轨迹' : '开始录轨迹'
    buttons.push({ text, page: getRouteRecordingPage(order) })
  }
  if (status === freightUnderWay && isRouteComplete) {
    buttons.push({ text: '已记录轨迹', page: getRouteRecordingPage(order), isSecondary: true })
  }
  return buttons
}

function getShipperListButtons(order: FreightOrder) {
  const status = Number(order.status)
  const buttons: FreightButton[] = []
  if (status === freightAgreeing) buttons.push({ text: '修改技术服务费和运费', action: 'editPrices' })
  // Payments are due once the goods are on their way, and stay possible after the recipient has signed for the goods.
  if (status < freightUnderWay) return buttons

  buttons.push(createViewUploadsButton(order))
  const isChargeUnpaid = isFreightStepPending(order.shiji_postage_status)
  if (isChargeUnpaid) {
    buttons.push(
      createFreightPaymentButton('支付运费', order.shiji_postage_pay_orderid, freightPaymentType.freightCharge),
    )
  }
  const isFeeUnpaid = isFreightStepPending(order.jishufei_status)
  if (isFeeUnpaid) {
    buttons.push(
      createFreightPaymentButton('支付技术服务费', order.jishu_pay_orderid, freightPaymentType.technicalServiceFee),
    )
  }
  return buttons
}

const driverStatusLabels = { [freightOffered]: '待支付', [freightAgreeing]: '待确认', [freightUnderWay]: '待收货' }
const shipperStatusLabels = { ...driverStatusLabels, [freightPublished]: '待接单' }

/** Returns the label for the status of a freight order. */
export function getFreightStatusLabel({ status }: FreightOrder, view: FreightView) {
  const showsAvailableOrders = view === 'available' || view === 'availableDetails'
  // Once somebody has taken an available order, it has no label.
  if (showsAvailableOrders) return getCodeLabel({ [freightOffered]: '待接单' }, status)

  const isForShipper = view === 'shipper' || view === 'shipperDetails'
  const labels = isForShipper ? shipperStatusLabels : driverStatusLabels
  return getCodeLabel(labels, status) || '已收货'
}

/**
 * Whether the details page masks names and phone numbers. Drivers can see them before taking an order, so that they can
 * call the shipper. After taking the order, drivers have to pay the service fee to see them again.
 */
export const areContactsMasked = ({ status }: FreightOrder, view: FreightView) =>
  view === 'driverDetails' && Number(status) < freightAgreeing

/** Returns the seconds left until a time such as "2024-03-05 08:07", or 0 if the time is invalid or in the past. */
export function getSecondsUntil(time: string | null | undefined) {
  // Some browsers can't parse "2024-03-05 08:07", but all can parse "2024/03/05 08:07".
  const parsableTime = String(time ?? '').replace(/^(\d+)-(\d+)-(\d+) /, '$1/$2/$3 ')
  const endInMs = Date.parse(parsableTime)
  if (Number.isNaN(endInMs)) return 0
  const secondsLeft = Math.floor((endInMs - Date.now()) / 1000)
  return Math.max(0, secondsLeft)
}
