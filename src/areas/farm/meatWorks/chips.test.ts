/*
 * Checks the order in which `chipRefusal` tests a chip: a repeated number comes first, then a
 * missing code, then the limit.
 */
import { expect, test } from 'vitest'
import { chipRefusal } from './chips'

const chosen = [
  { niu_xinpian: '101', jieliuma: 'A' },
  { niu_xinpian: '102', jieliuma: 'B' },
]

// Chip 102 breaks all three rules, yet only the duplicate is reported. The text "3" is compared as
// a number, so two chosen chips leave room.
test.each([
  ['102', '', 2, '芯片:102已添加'],
  ['103', '', 2, '请输入接牛码'],
  ['103', 'C', 2, '最多只能添加2张芯片'],
  ['103', 'C', '3', ''],
])('chip %s with the code "%s", where %s fit: %s', (niu_xinpian, jieliuma, most, refusal) => {
  expect(chipRefusal({ niu_xinpian, jieliuma }, chosen, most, '请输入接牛码')).toBe(refusal)
})
