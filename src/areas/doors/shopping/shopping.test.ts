/*
 * Checks which payment periods each channel offers, and how a saved cart becomes order lines and
 * estimated amounts. The second test runs in order: it saves a snapshot, reads it back, then
 * overwrites the same storage key.
 */
import { expect, test } from 'vitest'
import { storage } from '@/common/storage'
import { getOrderFormContents, saveCartSnapshot } from './cartSnapshot'
import { estimateOrderAmounts, getPaymentPeriods } from './paymentTerms'

test.each([
  ['dealer', 1, [30, 60, 90, 180], 180],
  ['dealer', '3', [5, 10, 15, 20, 25, 30], 30],
  ['factory', 1, [0, 30, 60, 90, 180], undefined],
  ['factory', 8, [5, 10, 15, 20, 25, 30], undefined],
  ['salesman', 3, [1, 5, 10, 15, 20, 25, 30], 30],
] as const)('offers payment periods in the %s channel for supplier type %s', (channel, type, days, defaultDays) => {
  expect(getPaymentPeriods(channel, type)).toEqual({ days, defaultDays })
})

test('orders only the selected cart lines, and truncates the deposit to whole cents', () => {
  const list = [
    { id: 1, norm_id: 11, price: '100', start_num: 0.125, good_num: 3, inventory: '无限大' },
    { id: 2, norm_id: 12, price: 50.5, start_num: 10, good_num: 1, inventory: 4 },
  ]
  saveCartSnapshot({ list }, list.slice(0, 1), { merchant_message_id: 3446 })
  const { lines } = getOrderFormContents({})
  expect(lines.map(({ norm_id, quantity, stock }) => [norm_id, quantity, stock])).toEqual([[11, 3, 99999999]])
  // The deposit is 0.125 × 3 = 0.375 yuan, so 37.5 cents are cut to 37. The final payment is the
  // rest: 30000 - 37 = 29963.
  expect(estimateOrderAmounts('dealer', lines)).toEqual({
    totalCents: 30_000,
    depositCents: 37,
    shippingFeeCents: 0,
    finalPaymentCents: 29_963,
  })

  // The old version of the door mall saves a cart with another format under the same key.
  storage.set('doorDupplyChaincarInfo', [{ storeName: '木门店', goodsList: [{ goodsNum: 1, selected: true }] }])
  // An array has no `list`, so the form stays empty.
  expect(getOrderFormContents({}).lines).toEqual([])
})
