import { expect, test } from 'vitest'
import { findTermsError, getOrderTotals, normalizeYuan } from './orderTerms'

test('the fee stands in the deposit’s subtotal, not in the total; sums are cut to the cent', () => {
  const terms = { use_deposit: '100', use_small_balance: 300.1, use_postage: 20.5 }
  expect(getOrderTotals(terms)).toEqual({ deposit: '120.50', total: '400.10' })
  expect(getOrderTotals({ use_deposit: 12.345, use_small_balance: 0.001, use_postage: 0.01 })).toEqual({
    deposit: '12.35',
    total: '12.34',
  })
})

test.each([
  ['-3', '0.00', '尾款需大于0'],
  ['', '0.00', '尾款需大于0'],
  ['12.3456', '12.35', ''],
])('a typed rest of "%s" is %s', (typed, kept, fault) => {
  expect(normalizeYuan(typed)).toBe(kept)
  const terms = { use_deposit: 1, use_small_balance: kept, use_postage: 0 }
  expect(findTermsError({ ...terms, credit_time: 30 })).toBe(fault)
  // Who has no time to pay pays all at once.
  expect(findTermsError({ ...terms, credit_time: '0' })).toBe('')
})
