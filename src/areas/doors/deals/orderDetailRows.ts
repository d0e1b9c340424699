import { splitImagePaths } from '@/actions/images'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber } from '@/common/numeric'
import { timeFMD } from '@/common/time'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { DoorOrder } from '@/records/doorOrder'
import { DoorState } from '@/records/doorState'
import type { DoorOrderStage } from '../orders'
import { formatPaymentPeriod, getPurchaseTypeLabel, getOrderSupplierType } from '../suppliers'

export const getPaymentPeriodRow = (order: DoorOrder): KeyValueRow => [
  `${getPurchaseTypeLabel(getOrderSupplierType(order))}时间`,
  formatPaymentPeriod(order.credit_time),
]

/** Returns the row with the creation time. For requests, the server has already formatted the time. */
export function getCreationTimeRow(order: DoorOrder, stage: DoorOrderStage): KeyValueRow {
  const { create_at: formattedRequestTime, create_time: orderTime } = order
  const formattedOrderTime = orderTime && timeFMD(orderTime)
  return ['创建时间', stage === 'request' ? formattedRequestTime : formattedOrderTime]
}

/** Returns the pictures, or "无" (none) if there are none. */
const getPicturesOrNone = (paths: string[]) => (paths.length ? paths : '无')

/** Returns the rows with the buyer's note and its photos. */
export const getOrderNoteRows = (order: DoorOrder, noteLabel = '型号尺寸等信息'): KeyValueRow[] => [
  [noteLabel, order.order_message || '无'],
  ['备注图片', getPicturesOrNone(arrayOrEmpty(order.order_message_img))],
]

/** Returns the row with photos of the door sizes that the salesman and the consumer have agreed on. */
export const getDoorSizePhotoRow = (order: DoorOrder): KeyValueRow => [
  '确认图片',
  getPicturesOrNone(splitImagePaths(order.small_img)),
]

/** Returns the row with pictures of the supplier's order confirmation. */
export const getOrderConfirmationRow = (order: DoorOrder): KeyValueRow => [
  '订单确认',
  splitImagePaths(order.merchant_check_img),
]

/** Id of a trading company whose dealers can't see the factory's order confirmation. */
const companyHidingFactoryConfirmation = 3520

/**
 * Returns the rows with pictures of the supplier's confirmation, the shipping document and the factory's confirmation.
 */
export function getOrderDocumentRows(order: DoorOrder): KeyValueRow[] {
  const shippingDocument = splitImagePaths(order.wuliu_img)
  const factoryConfirmation = splitImagePaths(order.merchant_check_imgb)
  const hideFactoryConfirmation = isSameNumber(order.maoyi_merchant_id, companyHidingFactoryConfirmation)
  return [
    getOrderConfirmationRow(order),
    ['物流单据', shippingDocument],
    // The page hides rows whose value is undefined.
    ['工厂回传图片', hideFactoryConfirmation ? undefined : factoryConfirmation],
  ]
}

/** Labels of the rows with the total price of an order or request. Pages show these rows in bold. */
export const orderTotalLabels = ['支付金额', '订单金额']

/**
 * Returns the rows with the times and amounts of an order or request. For a request, these are the supplier's amounts.
 */
export function getOrderInfoRows(order: DoorOrder, stage: DoorOrderStage): KeyValueRow[] {
  if (stage === 'request') {
    return [
      getCreationTimeRow(order, stage),
      getPaymentPeriodRow(order),
      ['订单金额', { yuan: order.use_price }],
      ['订金', { yuan: order.use_deposit }],
      ['尾款', { yuan: order.use_small_balance }],
    ]
  }
  return [
    ['订单编号', order.order_number, 'copy'],
    getCreationTimeRow(order, stage),
    ['支付方式', order.order_pay_way],
    getPaymentPeriodRow(order),
    ['支付金额', { yuan: order.order_price }],
    ['订金', { yuan: order.deposit }],
    ['尾款', { yuan: order.small_balance }],
  ]
}

/** Returns the row with the deadline for the final payment. Its value is undefined if the buyer has nothing to pay. */
export function getFinalPaymentDeadlineRow(order: DoorOrder): KeyValueRow {
  const isUnpaid = Number(order.small_balance) > 0 && !Number(order.small_balance_time)
  const isReturned = Number(order.status) >= DoorState.returning
  return ['尾款截止日期', isUnpaid && !isReturned ? timeFMD(order.small_balance_time_up) : undefined]
}
