/*
 * Checks what each role sees of a freight order: the buttons, the status label, masked contacts
 * and the seconds left to pay. Most tests build an order with `createOrder` and change only the
 * fields that matter for the case. The table of views is the main specification, since it fixes
 * the texts and also the order of the buttons.
 */
import { expect, test, vi } from 'vitest'
import type { FreightOrder } from '@/records/freight'
import {
  areContactsMasked,
  getFreightButtons,
  getFreightStatusLabel,
  getSecondsUntil,
  type FreightView,
  type RecordedOrder,
} from './getFreightButtons'

/**
 * With these values, the route, both payments and the review are all still pending.
 */
const newOrderFields = { guiji_status: 0, shiji_postage_status: 0, jishufei_status: 0, comment_status: 0 }
const createOrder = (status: number, fields: FreightOrder = {}): FreightOrder => ({
  id: 7,
  order_id: 70,
  status,
  ...newOrderFields,
  ...fields,
})
/**
 * The ID is a string here but a number in `createOrder`, so the rows with this order also check
 * that the two are compared as numbers.
 */
const thisOrder: RecordedOrder = { order_id: '70' }
const otherOrder: RecordedOrder = { order_id: 71 }

// An empty `buttons` text means that there are no buttons. An `undefined` label isn't checked,
// whereas an empty one must really be empty. Status 0 has no label of its own, so it shows the
// fallback '已收货'.
test.each<[FreightView, FreightOrder, RecordedOrder, label: string | undefined, buttons: string]>([
  ['available', createOrder(2), undefined, '待接单', '立即接单'],
  ['available', createOrder(3), undefined, '', ''],
  ['driver', createOrder(2), undefined, '待支付', '物流服务费支付'],
  ['driver', createOrder(3), undefined, '待确认', '取消订单 确认运费'],
  ['driver', createOrder(4), undefined, '待收货', '上传图片或视频 查看上传记录 开始录轨迹'],
  ['driver', createOrder(4), thisOrder, '待收货', '上传图片或视频 查看上传记录 继续录轨迹'],
  ['driver', createOrder(4), otherOrder, '待收货', '上传图片或视频 查看上传记录'],
  ['driver', createOrder(4, { guiji_status: 1 }), otherOrder, '待收货', '上传图片或视频 查看上传记录 已记录轨迹'],
  ['driver', createOrder(5, { guiji_status: 1 }), undefined, '已收货', '查看上传记录'],
  // The recipient has signed before the driver has ended the recording.
  ['driver', createOrder(5), thisOrder, '已收货', '查看上传记录 继续录轨迹'],
  ['driver', createOrder(5), undefined, '已收货', '查看上传记录'],
  ['shipper', createOrder(1), undefined, '待接单', ''],
  ['shipper', createOrder(3), undefined, '待确认', '修改技术服务费和运费'],
  ['shipper', createOrder(4), undefined, '待收货', '查看上传记录 支付运费 支付技术服务费'],
  ['shipper', createOrder(4, { shiji_postage_status: 1 }), undefined, '待收货', '查看上传记录 支付技术服务费'],
  // The recipient has signed before the shipper has paid.
  ['shipper', createOrder(5), undefined, '已收货', '查看上传记录 支付运费 支付技术服务费'],
  ['shipper', createOrder(5, { shiji_postage_status: 1, jishufei_status: 1 }), undefined, '已收货', '查看上传记录'],
  ['shipper', createOrder(0), undefined, '已收货', ''],
  ['driverDetails', createOrder(2), undefined, undefined, '物流服务费支付'],
  ['driverDetails', createOrder(3), undefined, undefined, ''],
  ['driverDetails', createOrder(4), thisOrder, undefined, '开始记录轨迹'],
  ['paidDriverDetails', createOrder(4), otherOrder, undefined, ''],
  ['availableDetails', createOrder(4), undefined, undefined, '立即接单'],
  ['shipperDetails', createOrder(4), undefined, undefined, ''],
  // Drivers can't rate themselves, and nobody can rate an order twice.
  ['driverDetails', createOrder(5), undefined, undefined, ''],
  ['shipperDetails', createOrder(5), undefined, undefined, '评价'],
  ['shipperDetails', createOrder(5, { comment_status: 1 }), undefined, undefined, ''],
])('view "%s" labels order %o and offers the right buttons', (view, order, recordedOrder, label, buttons) => {
  const texts = getFreightButtons(order, view, recordedOrder).map(({ text }) => text)
  expect(texts.join(' ')).toBe(buttons)
  // Compare with `undefined`, because a truthiness check would skip the row that expects an empty
  // label.
  if (label !== undefined) expect(getFreightStatusLabel(order, view)).toBe(label)
})

test('opens the payment page with the id of the right payment', () => {
  // All three payment IDs differ (70, 80 and 81), so a button that uses the wrong one fails the
  // test.
  const unpaidOrder = createOrder(4, { shiji_postage_pay_orderid: 80, jishu_pay_orderid: 81 })
  const queries = [...getFreightButtons(createOrder(2), 'driver'), ...getFreightButtons(unpaidOrder, 'shipper')]
    .filter(({ page }) => page?.[0] === 'pages/pay/vxPay')
    .map(({ page }) => page![1])
  // The driver's query contains `type: undefined`, which `toEqual` treats like a missing property.
  expect(queries).toEqual([{ orderId: 70 }, { orderId: 80, type: 3 }, { orderId: 81, type: 2 }])
})

test('masks names and phone numbers only while a driver owes the fee', () => {
  // Status 2 is before the fee is paid, and status 3 after it.
  const areMaskedByStatus = (view: FreightView) => [2, 3].map((status) => areContactsMasked(createOrder(status), view))
  expect([
    areMaskedByStatus('driverDetails'),
    areMaskedByStatus('availableDetails'),
    areMaskedByStatus('paidDriverDetails'),
    areMaskedByStatus('shipperDetails'),
  ]).toEqual([
    [true, false],
    [false, false],
    [false, false],
    [false, false],
  ])
})

test('counts down to the payment deadline and stops at 0', () => {
  // The extra half second checks the rounding: 08:07 is 419.5 seconds away, which becomes 419. The
  // time 07:59 would give -61, which becomes 0.
  vi.useFakeTimers({ now: new Date(2024, 2, 5, 8, 0, 0, 500) })
  const times = ['2024-03-05 08:07', '2024-03-05 08:00:30', '2024-03-05 07:59', 'bald', null]
  expect(times.map(getSecondsUntil)).toEqual([419, 29, 0, 0, 0])
  vi.useRealTimers()
})
