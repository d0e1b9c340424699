/*
 * Checks the message for adding one more chip to a selection of two, where an empty string means
 * no error.
 */
import { expect, test } from 'vitest'
import { findChipSelectionError } from './selectedChips'

const selectedChips = [
  { niu_xinpian: '101', jieliuma: 'A' },
  { niu_xinpian: '102', jieliuma: 'B' },
]

// The last two rows differ only in the limit: 2 is already reached, '3' leaves room.
test.each([
  ['102', '', 2, '芯片:102已添加'],
  ['103', '', 2, '请输入接牛码'],
  ['103', 'C', 2, '最多只能添加2张芯片'],
  ['103', 'C', '3', ''],
])('checks chip %s with the receiving code "%s" for an order of %s animals: %s', (chip, code, maxCount, error) => {
  const rules = { maxCount, missingCodeMessage: '请输入接牛码' }
  expect(findChipSelectionError({ niu_xinpian: chip, jieliuma: code }, selectedChips, rules)).toBe(error)
})
