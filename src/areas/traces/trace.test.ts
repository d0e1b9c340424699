/*
 * Checks how names and phone numbers are masked, including empty and short ones.
 */
import { expect, test } from 'vitest'
import { maskName, maskPhone } from './trace'

// `𠮷` takes two UTF-16 units and must not be cut in half.
test.each([
  ['', ''],
  ['林', '林*'],
  ['林满', '林*'],
  ['林小满', '林*满'],
  ['欧阳小满', '欧**满'],
  ['𠮷田小满', '𠮷**满'],
])('the name %s is shown as %s', (name, shown) => expect(maskName(name)).toBe(shown))

test.each([
  ['', ''],
  ['13800000001', '138****0001'],
  ['13813800001', '138****0001'],
  ['68100', '681****'],
])('the number %s is shown as %s', (phone, shown) => expect(maskPhone(phone)).toBe(shown))
