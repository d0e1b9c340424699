import { afterEach, expect, test } from 'vitest'
import { storage } from '@/common/storage'
import type { DoorOrder } from '@/records/doorOrder'
import {
  findStatusAfterDelivery,
  getAmountDue,
  doorOrderActionLabels,
  getDoorOrderActions,
  doorLabel,
  getDoorOrderTabs,
  isPaymentDue,
  parts,
  type DoorOrderView,
} from './orders'
import { orderTypeFor, getPurchaseTypeLabel, getOrderSupplierType } from './suppliers'

afterEach(() => localStorage.clear())

const [credit, reserved, sales, other] = [30, 31, 32, 33]
const unpaid = { deposit_time: 0, small_balance_time: 0, postage_time: 0, repair_status: 0, is_discuss: 0 }
const order = (order_type: number, status: number, more: DoorOrder = {}): DoorOrder => ({
  ...unpaid,
  order_type,
  status,
  deposit: '300',
  small_balance: '700',
  postage: '20.5',
  ...more,
})
const paid = { small_balance_time: 1700000000 }
const allPaid = { ...paid, postage_time: 1700000000 }

test.each<[DoorOrderView, DoorOrder, label: string, deeds: string, place?: { tab?: number; mayRepair?: boolean }]>([
  ['list', order(credit, 1), '待付订金', '付订金'],
  ['list', order(credit, 2), '待发货', ''],
  ['list', order(reserved, 2), '备货中', ''],
  ['list', order(credit, 3), '待收货', '付尾款 确认收货'],
  ['list', order(credit, 3), '待收货', '确认收货', { tab: 3 }],
  ['list', order(sales, 3), '待收货', '付尾款 确认收货 维修服务'],
  ['list', order(sales, 3, { repair_status: 1 }), '待收货', '付尾款 确认收货 维修中', { mayRepair: true }],
  ['list', order(reserved, 3), '', ''],
  ['list', order(credit, 4), '待付尾款', '付尾款'],
  ['list', order(reserved, 4), '（已备货）待付尾款', '付尾款'],
  ['list', order(reserved, 5, paid), '待收货', '付运费 已付尾款 确认收货 维修服务', { mayRepair: true }],
  ['list', order(reserved, 5, { repair_status: '2' }), '待收货', '确认收货 维修完成', { mayRepair: true }],
  ['list', order(credit, 5), '', ''],
  ['list', order(credit, 6, paid), '待评价', '付运费 已付尾款'],
  ['list', order(credit, 4, { small_balance: '0' }), '待付尾款', '付运费'],
  ['list', order(credit, 6, allPaid), '待评价', '去评价'],
  ['list', order(credit, 6, { ...allPaid, is_discuss: 1 }), '已完成', ''],
  ['list', order(other, 3), '', ''],
  ['list', order(credit, 7), '', ''],

  ['detail', order(credit, 1, { deposit_time: 1700000000 }), '已付订金', ''],
  ['detail', order(credit, 3), '待收货', '确认收货 维修服务'],
  ['detail', order(reserved, 4), '待付尾款', ''],
  ['detail', order(reserved, 4), '待付尾款', '付尾款', { tab: 99 }],

  ['factory', order(credit, 1), '待付定金', '付订金'],
  ['factory', order(credit, 3), '待收货', '确认收货 退货/退款'],
  ['factory', order(credit, 4), '待付款', '付尾款 付运费'],
  ['factory', order(credit, 5, paid), '待评价', '已付尾款 付运费'],
  ['factory', order(credit, 4), '待付款', '付尾款 付运费', { tab: 4 }],
  ['factory', order(sales, 3), '待收货', '确认收货 退货/退款'],
  ['factory', order(reserved, 4, { postage: 0 }), '待付款', '付尾款 无运费'],
  ['factory', order(reserved, 5), '待收货', '确认收货 退货/退款'],
  ['factory', order(reserved, 6, allPaid), '待评价', '去评价'],
  ['factory', order(credit, 8), '已退款/退货', ''],
])('%s: %o', (view, seen, label, deeds, place) => {
  expect([
    doorLabel(seen, view),
    getDoorOrderActions(seen, view, place)
      .map((deed) => doorOrderActionLabels[deed])
      .join(' '),
  ]).toEqual([label, deeds])
})

test('receiving leads on by the kind of order', () => {
  const seen = [order(credit, 3), order(sales, 3), order(reserved, 5), order(reserved, 3), order(other, 3)]
  expect(seen.map(findStatusAfterDelivery)).toEqual([4, 4, 6, undefined, undefined])
})

test('each part has its amount, and is due once', () => {
  const seen = order(credit, 4, { credit_time: 30, price: 1000, use_deposit: 310 })
  const all = { restWithFreight: true }
  expect([
    getAmountDue(seen, parts.deposit),
    getAmountDue({ ...seen, credit_time: 0 }, parts.deposit),
    getAmountDue(seen, parts.deposit, { stage: 'request' }),
    getAmountDue(seen, parts.rest),
    getAmountDue(seen, parts.rest, all),
    getAmountDue({ ...seen, postage_time: 1 }, parts.rest, all),
    getAmountDue(seen, parts.freight),
  ]).toEqual(['300', 1000, 310, '700', '720.50', '700.00', '20.5'])

  const due = (one: DoorOrder) =>
    [
      isPaymentDue(one, parts.deposit),
      isPaymentDue(one, parts.rest),
      isPaymentDue(one, parts.rest, all),
      isPaymentDue(one, parts.freight),
    ]
      .map(Number)
      .join('')
  expect(due(order(credit, 1))).toBe('1000')
  expect(due(order(credit, 1, { deposit_time: 1 }))).toBe('0000')
  expect(due(order(credit, 2))).toBe('0000')
  expect(due(order(credit, 3))).toBe('0111')
  expect(due(order(credit, 6, paid))).toBe('0001')
  expect(due(order(credit, 6, allPaid))).toBe('0000')
  expect(due(order(credit, 7))).toBe('0000')
})

test('an order goes by its own supplier, not by the store that was seen last', () => {
  storage.set('merchant_type', 2)
  expect([order(credit, 1), order(sales, 1), {}].map((one) => getPurchaseTypeLabel(getOrderSupplierType(one)))).toEqual(
    ['赊账', '预定', '预定'],
  )
  expect([1, '2', 7, 8, undefined].map(orderTypeFor)).toEqual([30, 31, 36, 30, 30])
  const texts = (type?: number, view?: DoorOrderView) =>
    getDoorOrderTabs(type, view).map(({ text, status }) => `${text}${status}`)
  expect(texts(2).slice(1, 6)).toEqual(['预定233', '待付订金1', '已付订金2', '待付尾款4', '待收货3'])
  expect(texts(3).slice(4, 6)).toEqual(['待付尾款4', '待收货3'])
  expect(texts(undefined, 'factory').slice(4)).toEqual(['待收货3', '待付款4', '待评价99', '已完成6', '退货/退款7'])
  expect(texts(3, 'factory').slice(4, 6)).toEqual(['待付款4', '待收货3'])
})
