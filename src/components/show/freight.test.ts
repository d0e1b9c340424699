import { expect, test } from 'vitest'
import { maskGivenName, maskPhoneMiddle, getPaidLabel } from './freight'

test('a sum is marked from the moment it is due', () => {
  expect([0, 1].map((paid) => getPaidLabel({ status: 3 }, paid))).toEqual(['', ''])
  expect([4, 5].flatMap((status) => [0, '1'].map((paid) => getPaidLabel({ status }, paid)))).toEqual([
    '(未支付)',
    '(已支付)',
    '(未支付)',
    '(已支付)',
  ])
})

test('strangers stay unnamed, and only a plain number is hidden', () => {
  expect(['周德海', '周', '', undefined].map(maskGivenName)).toEqual(['周**', '周**', '', ''])
  const phones = ['13800000001', 13800000001, '68101234', '6810123', '+8613800000001', '0771-6810123', '', null]
  expect(phones.map(maskPhoneMiddle)).toEqual([
    '138****0001',
    '138****0001',
    '681****1234',
    '6810123',
    '+8613800000001',
    '0771-6810123',
    '',
    '',
  ])
})
