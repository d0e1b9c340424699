import { expect, test, vi } from 'vitest'
import { getCodeLabel } from '@/common/labels'
import type { DeliveryMethod, QueueType } from './codes'
import { getStaffOrderButton, orderStatusLabels } from './orders'
import { getOrderTotalInCents, type ShopMember } from './shop'

const server = vi.hoisted(() => ({
  pickOrderStatus: vi.fn(),
  ztOrderStatus: vi.fn(),
  sendOrderStatus: vi.fn(),
}))
vi.mock('@/api', () => ({ api: { vantel: server } }))

// The member's status label, and then the buttons in the picking, pickup and delivery queues. "!" marks active buttons.
test.each([
  [1, '进行中', '未拣货!', '未提!', '已完成'],
  [2, '已拣货', '待取货', '未提!', '确认发货!'],
  [3, '配送中', '待取货', '未提!', '确认送达!'],
  [4, '已完成', '待取货', '已提', '已完成'],
  [5, '已退货', '已退货', '已退货!', '已完成'],
  [6, '未支付', '待取货', '未提!', '已完成'],
  [7, '', '待取货', '未提!', '已完成'],
])('shows an order with status %i to the member and to staff', (status, memberLabel, ...staffButtons) => {
  expect(getCodeLabel(orderStatusLabels, status)).toBe(memberLabel)
  const buttons = ([1, 2, 3] as QueueType[]).map((queueType) => {
    const { text, action } = getStaffOrderButton(queueType, { status: String(status) })
    return text + (action ? '!' : '')
  })
  expect(buttons).toEqual(staffButtons)
})

test.each([
  [2, 3],
  [3, 4],
])('the delivery staff change an order from status %i to status %i', (currentStatus, newStatus) => {
  void getStaffOrderButton(3, { status: currentStatus }).action!.sendRequest(7)
  expect(server.sendOrderStatus).toHaveBeenLastCalledWith({ orderId: 7, status: newStatus })
})

const fullMember = { type: '1' }
test.each<
  [
    title: string,
    lines: [price: string | number, quantity: number][],
    DeliveryMethod,
    ShopMember | undefined,
    deliveryFee: string | undefined,
    cents: number,
  ]
>([
  [
    'adds up prices without rounding errors',
    [
      ['3.30', 2],
      [0.1, 1],
    ],
    1,
    fullMember,
    '0.20',
    670,
  ],
  ['adds the fee for a delivery', [['10.10', 1]], 2, fullMember, '0.20', 1030],
  ['adds no fee for a pickup', [['10.10', 1]], 1, fullMember, '0.20', 1010],
  ['adds no fee for members who have to pick up their orders', [['10.10', 1]], 2, { type: 2 }, '0.20', 1010],
  ['adds no fee if the member is unknown', [['10.10', 1]], 2, undefined, '0.20', 1010],
  ['is 0 without products', [], 1, fullMember, undefined, 0],
])('the total of an order %s', (_, lines, deliveryMethod, member, deliveryFee, cents) => {
  const products = lines.map(([retailprice, good_num]) => ({ retailprice, good_num }))
  expect(getOrderTotalInCents(products, deliveryMethod, member, deliveryFee)).toBe(cents)
})
