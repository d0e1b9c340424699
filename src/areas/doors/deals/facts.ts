/*
 * Turns an order into label and value rows for display. The stage decides which fields are read: a
 * request shows the `use_` amounts, while any other stage shows the order's own amounts along with
 * its number and payment method. Smaller row builders are shared by the larger ones, so a change
 * to one shows up in each list that includes it.
 */
import { splitImages } from '@/actions/images'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber } from '@/common/numeric'
import { timeFMD } from '@/common/time'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { DoorOrder } from '@/records/doorOrder'
import type { DoorOrderStage } from '../orders'
import { periodText, getPurchaseTypeLabel, getOrderSupplierType } from '../suppliers'

/** This trading company's dealers don't see what comes back from the factory. */
const withoutFactoryPicture = 3520

/**
 * The label depends on the supplier type of this order, so it can differ between orders.
 */
export const getPaymentPeriodRow = (order: DoorOrder): KeyValueRow => [
  `${getPurchaseTypeLabel(getOrderSupplierType(order))}时间`,
  periodText(order.credit_time),
]
/**
 * Only `create_time` goes through `timeFMD`. If it is missing or 0, it is passed on as it is
 * instead of being formatted as a date.
 */
export const getCreationTimeRow = (order: DoorOrder, stage: DoorOrderStage): KeyValueRow => [
  '创建时间',
  stage === 'request' ? order.create_at : order.create_time && timeFMD(order.create_time),
]

/**
 * An empty array is truthy, so `||` would not bring up the "无" text; the length has to be tested.
 */
const pictures = (paths: string[]) => (paths.length ? paths : '无')
export const noteFacts = (order: DoorOrder, word = '型号尺寸等信息'): KeyValueRow[] => [
  [word, order.order_message || '无'],
  ['备注图片', pictures(arrayOrEmpty(order.order_message_img))],
]
export const sizePictures = (order: DoorOrder): KeyValueRow => ['确认图片', pictures(splitImages(order.small_img))]
/**
 * Unlike `sizePictures`, this puts no "无" in place of an empty list.
 */
export const confirmation = (order: DoorOrder): KeyValueRow => ['订单确认', splitImages(order.merchant_check_img)]

/** What supplier, carrier and factory have attached. */
export const getDocumentRows = (order: DoorOrder): KeyValueRow[] => [
  confirmation(order),
  ['物流单据', splitImages(order.wuliu_img)],
  [
    '工厂回传图片',
    isSameNumber(order.maoyi_merchant_id, withoutFactoryPicture) ? undefined : splitImages(order.merchant_check_imgb),
  ],
]

/** Number, times and amounts of an order, or of the request as the supplier has priced it. */
export const mainFacts = (order: DoorOrder, stage: DoorOrderStage): KeyValueRow[] =>
  stage === 'request'
    ? [
        getCreationTimeRow(order, stage),
        getPaymentPeriodRow(order),
        ['订单金额', { yuan: order.use_price }],
        ['订金', { yuan: order.use_deposit }],
        ['尾款', { yuan: order.use_small_balance }],
      ]
    : [
        ['订单编号', order.order_number, 'copy'],
        getCreationTimeRow(order, stage),
        ['支付方式', order.order_pay_way],
        getPaymentPeriodRow(order),
        ['支付金额', { yuan: order.order_price }],
        ['订金', { yuan: order.deposit }],
        ['尾款', { yuan: order.small_balance }],
      ]
