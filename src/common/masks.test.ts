/*
 * Checks which characters stay readable in masked names and phone numbers, including empty and
 * short ones.
 */
import { expect, test } from 'vitest'
import { $MdrPhone, maskName, maskPhone } from './masks'

// 𠮷 takes two UTF-16 units, so masking by string index would cut it in half.
test.each([
  ['', ''],
  ['林', '林*'],
  ['林满', '林*'],
  ['林小满', '林*满'],
  ['欧阳小满', '欧**满'],
  ['𠮷田小满', '𠮷**满'],
])('masks the name %s as %s', (name, masked) => expect(maskName(name)).toBe(masked))

test.each([
  ['', ''],
  ['13800000001', '138****0001'],
  ['13813800001', '138****0001'],
  ['68100', '681****'],
  [undefined, ''],
])('masks the phone number %s as %s', (phone, masked) => expect(maskPhone(phone)).toBe(masked))

test('keeps one more digit with $MdrPhone', () => expect($MdrPhone('13812345678')).toBe('1381****5678'))
