import { expect, test, vi } from 'vitest'
import { nextTick, ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { PlatformCoupon } from '@/records/coupon'
import type { MallGoodsLine } from '@/records/mall'
import { cartGoods } from './cart'
import { usable, useCoupons } from './coupons'
import { orderAmounts, orderFields, type MallOrder } from './order'
import { useFreight } from './suppliers'

vi.mock('@/runtime', () => ({
  onShow: vi.fn(),
  onRefetch: vi.fn(),
  onPullDownRefresh: vi.fn(),
  onBeforeSubmit: vi.fn(),
  push: vi.fn(),
  pageUrl: vi.fn(),
}))

const line = (more: object) => ({ sku: '', num: 1, price: '10.00', transport: '', type: 1, ...more }) as MallGoodsLine
const row = (id: number, more: object) => ({ id, data: JSON.stringify(line(more)) })

test('each cart shows its own goods, one choice once, in a fixed order', () => {
  const rows = [
    row(1, { sku: 305, num: 3 }),
    row(2, { sku: 12 }),
    row(3, { sku: '305', num: '2' }),
    row(4, { sku: 12, is_sell: 1 }),
    row(5, { sku: 12, is_sell: 2 }),
    row(6, { sku: 7, is_sell: '1' }),
    row(7, { goods_id: 1 }),
    row(8, { goods_id: 2 }),
    { id: 9, data: '{"sku"' },
    { id: 10, data: 'null' },
  ]
  const shown = (resale: boolean) => cartGoods(rows, resale).map(({ ids, line: { num } }) => [ids, num])
  expect(shown(false)).toEqual([
    [[2], 1],
    [[1, 3], 5],
    [[7], 1],
    [[8], 1],
  ])
  expect(shown(true)).toEqual([
    [[6], 1],
    [[4], 1],
  ])
})

const own = (num: number, transport: string) => line({ type: 2, num, transport })
const member = { num: 3, member_price: '0.50', member_discount: 95 }
const single = { single_coupon: 4, single_coupon_money: '8' }
test.each<[string, Partial<MallOrder>, object]>([
  ['own and suppliers’ freight', { lines: [own(2, '3.5'), own(1, '0'), line({})], supplied: 750 }, { freight: 1450 }],
  ['a member', { lines: [line(member)] }, { goods: 3000, saving: 150, due: 2850 }],
  ['a member without a discount', { lines: [line({ ...member, member_discount: 100 })] }, { saving: 0, due: 3000 }],
  [
    'everything at once',
    {
      lines: [line({ num: 2, member_price: '0.50', member_discount: 95 })],
      supplied: 500,
      coupon: { coupon_money: '10' },
      card: { coupon_money: 4 },
    },
    { goods: 2000, freight: 500, saving: 100, rest: 1400, due: 1000 },
  ],
  ['a coupon that came with the line', { lines: [line(single)], cartCoupons: [{ coupon_money: 5 }] }, { single: 800 }],
  [
    'coupons found for the cart',
    { cartCoupons: [{ coupon_money: 5 }, { coupon_money: '3' }] },
    { single: 800, due: 200 },
  ],
  ['coupons above the price', { cartCoupons: [{ coupon_money: 50 }] }, { due: 0 }],
])('amounts of an order: %s', (_name, order, amounts) => {
  expect(orderAmounts({ lines: [line({})], supplied: 0, ...order })).toMatchObject(amounts)
})

test('a coupon must be unused, hold, and fit into what may be paid with it', () => {
  const now = Date.now() / 1000
  const coupons: PlatformCoupon[] = [
    { id: 1, coupon_money: '5.00', over_time: null, status: 0 },
    { id: 2, coupon_money: 5.01, over_time: null },
    { id: 3, coupon_money: 5, over_time: now - 1 },
    { id: 4, coupon_money: 5, over_time: now + 60, status: '0' },
    { id: 5, coupon_money: 5, status: 1 },
  ]
  expect(usable(coupons, 500).map(({ id }) => id)).toEqual([1, 4])
})

test('an order is paid with its full amount and names what is to come off', () => {
  const address = {
    id: 2,
    nickname: '林小满',
    phone: '138',
    address: '重庆市/重庆市/青禾县/桑溪镇',
    detailed_address: '1 号',
  }
  const lines = [line({ sku: 'a', num: 2, merchant_id: 11 }), { ...own(1, '6'), merchant_id: 12 }]
  const order = { lines, supplied: 600, coupon: { id: 7, coupon_money: 5 }, cartCoupons: [{ id: 8, coupon_money: 3 }] }
  expect(orderFields(order, { id: 101, address, sharer: '9', resale: false })).toEqual({
    total_money: '42.00',
    money: '42.00',
    user_id: 101,
    address_id: 2,
    order_type: 24,
    third_address: {
      consignee: '林小满',
      phone: '138',
      province: '重庆市',
      city: '重庆市',
      area: '青禾县',
      street: address.address,
      description: '1 号',
    },
    goods: lines,
    spu: [{ sku: 'a', number: 2 }],
    transport: 12,
    goods_type: 1,
    pay_mode: 'app',
    share_user_id: '9',
    user_coupon_id: 7,
    single_coupon: [8],
    merchant_id: '11,12',
  })
  const bare = orderFields({ lines: [own(1, '')], supplied: 0 }, { id: 101, address, resale: true })
  expect(bare).toMatchObject({ goods_type: 2, spu: [], is_sell: 1 })
  for (const name of ['share_user_id', 'user_coupon_id', 'single_coupon', 'merchant_id'])
    expect(bare).not.toHaveProperty(name)
})

test('the largest coupon that fits is applied, also when the order shrinks; a card is chosen anew', async () => {
  const list = [5, 20, 10].map((coupon_money, at) => ({ id: at + 1, coupon_money, classify_one: at % 2 }))
  vi.spyOn(api.coupon, 'couponMore').mockResolvedValue({ code: 1, msg: '', data: { list } } as never)
  const most = ref(2000)
  const coupons = useCoupons('platform', () => most.value)
  const cards = useCoupons('card', () => most.value)
  await vi.waitFor(() => expect(cards.loaded.data && coupons.loaded.data).toBeTruthy())
  expect([coupons.list.map(({ id }) => id), coupons.chosen?.id]).toEqual([[2, 3, 1], 2])
  expect([cards.list.map(({ id }) => id), cards.chosen]).toEqual([[1, 3], undefined])

  cards.pick(1)
  most.value = 1500
  await nextTick()
  expect([coupons.chosen?.id, cards.chosen]).toEqual([3, undefined])
  coupons.pick(3)
  most.value = 600
  await nextTick()
  expect(coupons.chosen).toBeUndefined()
})

test('a supplier can stop an order, a busy server only asks to be asked again', async () => {
  const ask = vi.spyOn(api.third_goods, 'doGetOrderDetail')
  const says = (data: object | null) => ask.mockResolvedValue({ code: data ? 1 : 0, msg: '系统繁忙', data } as never)
  const to = shallowRef({ id: 1, address: '重庆市' })
  const freight = useFreight([line({ sku: 'a' })], () => to.value)

  says(null)
  await freight.settle()
  expect([freight.known, freight.refused]).toEqual([false, false])
  says({ code: 1, data: [{ freight: 600 }, { freight: '500' }] })
  await freight.settle()
  expect([freight.known, freight.cents]).toEqual([true, 1100])
  says(null)
  to.value = { id: 3, address: '重庆市' }
  await nextTick()
  await freight.settle()
  expect([freight.known, freight.cents]).toEqual([false, 1100])

  says({ code: 10002, msg: '您的地址暂时不能配送' })
  to.value = { id: 2, address: '青海省' }
  await vi.waitFor(() => expect([freight.refused, freight.cents]).toEqual([true, 0]))
})
