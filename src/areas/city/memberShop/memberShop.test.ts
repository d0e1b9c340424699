import { expect, test, vi } from 'vitest'
import { getLabel } from '@/common/labels'
import { buttonOf, memberWords, type QueueType } from './orders'
import { payableCents, type ShopMember, type Way } from './shop'

const server = vi.hoisted(() => ({
  pickOrderStatus: vi.fn(),
  ztOrderStatus: vi.fn(),
  sendOrderStatus: vi.fn(),
}))
vi.mock('@/api', () => ({ api: { vantel: server } }))

/** What the member reads, then the button of the picker, at the pickup point and of the deliverer; ! does something. */
test.each([
  [1, '进行中', '未拣货!', '未提!', '已完成'],
  [2, '已拣货', '待取货', '未提!', '确认发货!'],
  [3, '配送中', '待取货', '未提!', '确认送达!'],
  [4, '已完成', '待取货', '已提', '已完成'],
  [5, '已退货', '已退货', '已退货!', '已完成'],
  [6, '未支付', '待取货', '未提!', '已完成'],
  [7, '', '待取货', '未提!', '已完成'],
])('an order in state %i', (status, forMember, ...forStaff) => {
  expect(getLabel(memberWords, status)).toBe(forMember)
  const seen = ([1, 2, 3] as QueueType[]).map((type) => {
    const { text, deed } = buttonOf(type, { status: String(status) })
    return text + (deed ? '!' : '')
  })
  expect(seen).toEqual(forStaff)
})

test.each([
  [2, 3],
  [3, 4],
])('the deliverer moves an order from %i to %i', (from, to) => {
  void buttonOf(3, { status: from }).deed!.send(7)
  expect(server.sendOrderStatus).toHaveBeenLastCalledWith({ orderId: 7, status: to })
})

const full = { type: '1' }
test.each<[string, [price: string | number, num: number][], Way, ShopMember | undefined, string | undefined, number]>([
  [
    'lines add up without a rest',
    [
      ['3.30', 2],
      [0.1, 1],
    ],
    1,
    full,
    '0.20',
    670,
  ],
  ['bringing costs its fee', [['10.10', 1]], 2, full, '0.20', 1030],
  ['fetching costs none', [['10.10', 1]], 1, full, '0.20', 1010],
  ['others have nothing brought', [['10.10', 1]], 2, { type: 2 }, '0.20', 1010],
  ['nobody is known', [['10.10', 1]], 2, undefined, '0.20', 1010],
  ['nothing is chosen', [], 1, full, undefined, 0],
])('payable in cents: %s', (_, lines, way, member, fee, cents) => {
  const goods = lines.map(([retailprice, good_num]) => ({ retailprice, good_num }))
  expect(payableCents(goods, way, member, fee)).toBe(cents)
})
