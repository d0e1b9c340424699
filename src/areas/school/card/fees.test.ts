/*
 * Checks which label a fee gets in a given month, and that remembered student numbers stay apart
 * from other stored values.
 */
import { expect, test } from 'vitest'
import { storage } from '@/common/storage'
import { forgetStudentNumber, getRememberedStudentNumber, getSchoolFeeStatusLabel, rememberStudentNumber } from './fees'

test.each([
  [1, '202612', '去缴费'],
  [1, 202611, '已过期'],
  [1, '202512', '已过期'],
  [1, '202701', '未开始'],
  [1, null, '去缴费'],
  ['2', '202701', '已缴费'],
  [3, '', ''],
])('labels a fee with status %s and billing month %s in December 2026: %s', (status, water_month, label) => {
  // The first and last day must give the same label, since only year and month count. Month 11 is
  // December.
  for (const day of [1, 31])
    expect(getSchoolFeeStatusLabel({ status, water_month }, new Date(2026, 11, day))).toBe(label)
})

test('remembers a student number for a school and never touches other stored values', () => {
  storage.set('token_mobile', 'mine')
  rememberStudentNumber('2372', '7')
  // This id isn't made of digits, so nothing may be written; otherwise "mine" would be lost.
  rememberStudentNumber('token_mobile', '7')
  const schoolIds = ['2372', '2313', 'token_mobile']
  expect(schoolIds.map(getRememberedStudentNumber)).toEqual(['7', '', ''])
  forgetStudentNumber('2372')
  forgetStudentNumber('token_mobile')
  expect([getRememberedStudentNumber('2372'), storage.get('token_mobile')]).toEqual(['', 'mine'])
})
