import { splitImagePaths } from '@/actions/images'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber } from '@/common/numeric'
import { timeFMD } from '@/common/time'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { DoorOrder } from '@/records/doorOrder'
import type { DoorOrderStage } from '../orders'
import { formatPaymentPeriod, getPurchaseTypeLabel, getOrderSupplierType } from '../suppliers'

export const getPaymentPeriodRow = (order: DoorOrder): KeyValueRow => [
  `${getPurchaseTypeLabel(getOrderSupplierType(order))}时间`,
  formatPaymentPeriod(order.credit_time),
]

/** Returns when a request or order was created. The server sends the time of a request as display text. */
export function getCreationTimeRow(order: DoorOrder, stage: DoorOrderStage): KeyValueRow {
  const orderTime = order.create_time && timeFMD(order.create_time)
  return ['创建时间', stage === 'request' ? order.create_at : orderTime]
}

const getPicturesOrNone = (paths: string[]) => (paths.length ? paths : '无')

/** Returns the buyer's note and its photos. */
export const getNoteRows = (order: DoorOrder, noteLabel = '型号尺寸等信息'): KeyValueRow[] => [
  [noteLabel, order.order_message || '无'],
  ['备注图片', getPicturesOrNone(arrayOrEmpty(order.order_message_img))],
]

/** Returns the photos of the sizes that a salesman has agreed on with the consumer. */
export const getSizePhotoRow = (order: DoorOrder): KeyValueRow => [
  '确认图片',
  getPicturesOrNone(splitImagePaths(order.small_img)),
]

/** Returns the picture of the supplier's order confirmation. */
export const getConfirmationRow = (order: DoorOrder): KeyValueRow => [
  '订单确认',
  splitImagePaths(order.merchant_check_img),
]

/** Dealers who order through this trading company don't see the factory's confirmation. */
const tradingCompanyWithoutFactoryPicture = 3520

/** Returns pictures of the order's documents: the confirmations of the supplier and the factory, and the waybill. */
export function getDocumentRows(order: DoorOrder): KeyValueRow[] {
  const hideFactoryPicture = isSameNumber(order.maoyi_merchant_id, tradingCompanyWithoutFactoryPicture)
  return [
    getConfirmationRow(order),
    ['物流单据', splitImagePaths(order.wuliu_img)],
    ['工厂回传图片', hideFactoryPicture ? undefined : splitImagePaths(order.merchant_check_imgb)],
  ]
}

/** Returns the times and amounts of an order, or of a request with the amounts that the supplier has set. */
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
