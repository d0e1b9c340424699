import { expect, test } from 'vitest'
import { lineSaving, refuseBalance, refuseCards, refuseCoupon, type CouponKind } from './discounts'

const line = { cents: 0, num: 1, norm_id: 0 as number | string, norm_name: '' }

test.each([
  ['a tenth of each', { good_price: 100, vip_scale: 90 }, 1000],
  ['whole cents for each line', { good_price: '3.33', vip_scale: '90', num: 2 }, 67],
  ['nothing on a variant', { good_price: 100, vip_scale: 90, norm_id: '21' }, 0],
  ['nothing where members have no price', { good_price: 100, vip_scale: '' }, 0],
])('a member saves %s', (_what, fields, cents) => expect(lineSaving({ ...line, ...fields })).toBe(cents))

const worth = (...amounts: number[]) => amounts.map((money) => ({ id: money, money }))
const covered = '订单金额需大于提货券金额'

test.each<[CouponKind, number, number[], number[], number, number, string | undefined]>([
  // kind, its worth, chosen vouchers, chosen group coupons, the order, what a member saves
  ['voucher', 40, [30], [], 100, 0, undefined],
  ['voucher', 70, [30], [], 100, 0, covered],
  ['voucher', 95, [], [], 100, 0, undefined],
  ['voucher', 95, [], [], 100, 10, covered],
  ['voucher', 5, [30, 40], [], 100, 0, '只能选择两张券'],
  ['voucher', 40, [30, 40], [], 100, 0, undefined],
  ['voucher', 5, [], [10], 100, 0, '不能同时选择两张类型券'],
  ['group', 5, [10], [], 100, 0, '不能同时选择两张类型券'],
  ['group', 50, [], [], 50, 0, covered],
  ['group', 49.99, [], [], 50, 0, undefined],
  ['group', 5, [], [10], 50, 0, '只能选择一张团团券'],
  ['group', 10, [], [10], 50, 0, undefined],
])('a %s of %d beside %j and %j on %d', (kind, money, vouchers, groups, amount, saving, refusal) => {
  const applied = { voucher: worth(...vouchers), group: worth(...groups) }
  const bill = { amount: amount * 100, saving: saving * 100 }
  expect(refuseCoupon(kind, { id: money, money }, applied, bill)).toBe(refusal)
})

test('stored-value cards pay an order whole, up to ten thousand yuan', () => {
  const bill = { amount: 1_000_000, saving: 0 }
  const none = { voucher: [], group: [] }
  expect(refuseCards(none, bill)).toBeUndefined()
  expect(refuseCards(none, { amount: 1_000_001, saving: 0 })).toBe('支付金额大于1万,请使用其他支付方式')
  expect(refuseCards({ ...none, group: worth(1) }, bill)).toBe('不能同时使用团团券和臻享卡支付')
  expect(refuseCards({ ...none, voucher: worth(1) }, bill)).toBe('不能同时使用提货券和臻享卡支付')

  const small = { amount: 9000, saving: 1000 }
  expect(refuseBalance([], small)).toBe('请选择卡')
  expect(refuseBalance(worth(30, 40), small)).toBe('卡余额不足')
  expect(refuseBalance(worth(30, 50), small)).toBeUndefined()
})
