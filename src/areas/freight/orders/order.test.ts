/*
 * Checks the rules of `./order` from the outside: which buttons and label a view gets, where
 * payments lead, when contact details are masked and how a deadline counts down. The cases share
 * one order builder whose marks start at zero, so a row names just what differs.
 */
import { expect, test, vi } from 'vitest'
import type { FreightOrder } from '@/records/freight'
import { freightActions, freightLabel, isMasked, secondsUntil, type FreightView, type Recording } from './order'

/**
 * The zeros must be spelled out: `freightActions` tests `Number(mark) === 0`, and a missing mark
 * would become NaN and hide its button.
 */
const unpaid = { guiji_status: 0, shiji_postage_status: 0, jishufei_status: 0, comment_status: 0 }
/**
 * `more` is spread last, so it overrides the marks. `id` and `order_id` differ, so mixing them up
 * in a payment query fails a test.
 */
const order = (status: number, more: FreightOrder = {}): FreightOrder => ({
  id: 7,
  order_id: 70,
  status,
  ...unpaid,
  ...more,
})
/**
 * Text here, a number in the order: both must still count as the same order.
 */
const mine: Recording = { order_id: '70' }
const other: Recording = { order_id: 71 }

// Buttons are joined by spaces, so their order counts too. An undefined label skips that check,
// while an empty one is compared.
test.each<[FreightView, FreightOrder, Recording, label: string | undefined, buttons: string]>([
  ['hall', order(2), undefined, '待接单', '立即接单'],
  ['hall', order(3), undefined, '', ''],
  ['driver', order(2), undefined, '待支付', '物流服务费支付'],
  ['driver', order(3), undefined, '待确认', '取消订单 确认运费'],
  ['driver', order(4), undefined, '待收货', '上传图片或视频 查看上传记录 开始录轨迹'],
  ['driver', order(4), mine, '待收货', '上传图片或视频 查看上传记录 继续录轨迹'],
  ['driver', order(4), other, '待收货', '上传图片或视频 查看上传记录'],
  ['driver', order(4, { guiji_status: 1 }), other, '待收货', '上传图片或视频 查看上传记录 已记录轨迹'],
  ['driver', order(5, { guiji_status: 1 }), undefined, '已收货', '查看上传记录'],
  // Signed for before he has ended his recording.
  ['driver', order(5), mine, '已收货', '查看上传记录 继续录轨迹'],
  ['driver', order(5), undefined, '已收货', '查看上传记录'],
  ['shipper', order(1), undefined, '待接单', ''],
  ['shipper', order(3), undefined, '待确认', '修改技术服务费和运费'],
  ['shipper', order(4), undefined, '待收货', '查看上传记录 支付运费 支付技术服务费'],
  ['shipper', order(4, { shiji_postage_status: 1 }), undefined, '待收货', '查看上传记录 支付技术服务费'],
  // Signed for before he has paid.
  ['shipper', order(5), undefined, '已收货', '查看上传记录 支付运费 支付技术服务费'],
  ['shipper', order(5, { shiji_postage_status: 1, jishufei_status: 1 }), undefined, '已收货', '查看上传记录'],
  ['shipper', order(0), undefined, '已收货', ''],
  ['owed', order(2), undefined, undefined, '物流服务费支付'],
  ['owed', order(3), undefined, undefined, ''],
  ['owed', order(4), mine, undefined, '开始记录轨迹'],
  ['agreed', order(4), other, undefined, ''],
  ['offered', order(4), undefined, undefined, '立即接单'],
  ['party', order(4), undefined, undefined, ''],
  // Whoever drove it doesn't rate himself, and nobody rates twice.
  ['owed', order(5), undefined, undefined, ''],
  ['party', order(5), undefined, undefined, '评价'],
  ['party', order(5, { comment_status: 1 }), undefined, undefined, ''],
])('%s sees %o', (view, seen, recording, label, buttons) => {
  const texts = freightActions(seen, view, recording).map(({ text }) => text)
  expect(texts.join(' ')).toBe(buttons)
  if (label !== undefined) expect(freightLabel(seen, view)).toBe(label)
})

test('each sum goes to the cashier under its own number', () => {
  const due = order(4, { shiji_postage_pay_orderid: 80, jishu_pay_orderid: 81 })
  // The shipper's upload record button has a `to` as well, so payments are picked out by page.
  const queries = [...freightActions(order(2), 'driver'), ...freightActions(due, 'shipper')]
    .filter(({ to }) => to?.[0] === 'pages/pay/vxPay')
    .map(({ to }) => to![1])
  expect(queries).toEqual([{ orderId: 70 }, { orderId: 80, type: 3 }, { orderId: 81, type: 2 }])
})

test('masks names and phone numbers only while a driver owes the fee', () => {
  const seen = (view: FreightView) => [2, 3].map((status) => isMasked(order(status), view))
  expect([seen('owed'), seen('offered'), seen('agreed'), seen('party')]).toEqual([
    [true, false],
    [false, false],
    [false, false],
    [false, false],
  ])
})

test('the time for paying runs out', () => {
  // The half second shows the rounding down: 08:07:00 minus 08:00:00.5 is 419.5 seconds, giving
  // 419. A past time is clamped to 0, and unreadable text yields NaN, which also ends as 0.
  vi.useFakeTimers({ now: new Date(2024, 2, 5, 8, 0, 0, 500) })
  const times = ['2024-03-05 08:07', '2024-03-05 08:00:30', '2024-03-05 07:59', 'bald', null]
  expect(times.map(secondsUntil)).toEqual([419, 29, 0, 0, 0])
  vi.useRealTimers()
})
