import { expect, test } from 'vitest'
import { $MdrPhone, maskName, maskPhone } from './masks'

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
  [undefined, ''],
])('the number %s is shown as %s', (phone, shown) => expect(maskPhone(phone)).toBe(shown))

test('friends see one digit more', () => expect($MdrPhone('13812345678')).toBe('1381****5678'))
