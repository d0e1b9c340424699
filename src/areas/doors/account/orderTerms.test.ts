/*
 * Checks the arithmetic and the validation of order terms, including how typed amounts become
 * valid ones.
 */
import { expect, test } from 'vitest'
import { findOrderTermsError, getOrderTotals, normalizeYuanInput } from './orderTerms'

test('adds the fee only to the deposit, and truncates both totals to whole cents', () => {
  const terms = { use_deposit: '100', use_small_balance: 300.1, use_postage: 20.5 }
  expect(getOrderTotals(terms)).toEqual({ depositWithFee: '120.50', total: '400.10' })
  // The exact sums are 12.355 and 12.346. Rounding would give 12.36 and 12.35, so these values
  // tell truncation apart from it.
  expect(getOrderTotals({ use_deposit: 12.345, use_small_balance: 0.001, use_postage: 0.01 })).toEqual({
    depositWithFee: '12.35',
    total: '12.34',
  })
})

// The expected error applies to a 30-day payment period, where a final payment of 0.00 is refused.
test.each([
  ['-3', '0.00', '尾款需大于0'],
  ['', '0.00', '尾款需大于0'],
  ['12.3456', '12.35', ''],
])('validates a final payment that was entered as "%s"', (input, finalPayment, error) => {
  expect(normalizeYuanInput(input)).toBe(finalPayment)
  const terms = { use_deposit: 1, use_small_balance: finalPayment, use_postage: 0 }
  expect(findOrderTermsError({ ...terms, credit_time: 30 })).toBe(error)
  // Without a payment period, the buyer pays everything at once, so the final payment may be 0.
  expect(findOrderTermsError({ ...terms, credit_time: '0' })).toBe('')
})
