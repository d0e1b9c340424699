import { expect, test } from 'vitest'
import { storage } from '@/common/storage'
import { feeAction, rememberedNumber, rememberNumber } from './fees'

test.each([
  [1, '202612', '去缴费'],
  [1, 202611, '已过期'],
  [1, '202512', '已过期'],
  [1, '202701', '未开始'],
  [1, null, '去缴费'],
  ['2', '202701', '已缴费'],
  [3, '', ''],
])('a fee with status %s of %s: %s', (status, water_month, action) => {
  for (const day of [1, 31]) expect(feeAction({ status, water_month }, new Date(2026, 11, day))).toBe(action)
})

test("a pupil's number is remembered for a school, and nothing else is touched by it", () => {
  storage.set('token_mobile', 'mine')
  rememberNumber('2372', '7')
  rememberNumber('token_mobile', '7')
  expect([rememberedNumber('2372'), rememberedNumber('2313'), rememberedNumber('token_mobile')]).toEqual(['7', '', ''])
  rememberNumber('2372', '')
  rememberNumber('token_mobile', '')
  expect([rememberedNumber('2372'), storage.get('token_mobile')]).toEqual(['', 'mine'])
})
