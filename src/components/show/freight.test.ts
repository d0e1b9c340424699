import { expect, test } from 'vitest'
import { maskGivenName, maskPhoneMiddle, getFreightPaymentLabel } from './freight'

test('shows whether an amount is paid only once the shipment is on its way', () => {
  expect([0, 1].map((paymentStatus) => getFreightPaymentLabel({ status: 3 }, paymentStatus))).toEqual(['', ''])
  expect(
    [4, 5].flatMap((status) => [0, '1'].map((paymentStatus) => getFreightPaymentLabel({ status }, paymentStatus))),
  ).toEqual(['(未支付)', '(已支付)', '(未支付)', '(已支付)'])
})

test('masks given names, and phone numbers that consist only of digits', () => {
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
