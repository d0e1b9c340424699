import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { FreightOrder } from '@/records/freight'
import { maskGivenName, maskPhoneMiddle, getFreightPaymentLabel } from './freight'
import FreightCard from './FreightCard.vue'
import FreightDetails from './FreightDetails.vue'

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

test('only offers to copy addresses that the order contains', () => {
  const countCopyButtons = (order: FreightOrder) => {
    const details = mount(FreightDetails, { props: { order, statusLabel: '待收货' } })
    return details.findAll('a').filter((link) => link.text() === '复制').length
  }
  const addresses = { send_address: '槐树街12号', get_user_address: '人民路86号' }
  expect([addresses, { send_address: '槐树街12号' }, {}].map(countCopyButtons)).toEqual([2, 1, 0])
})

test('shows "–" for a freight charge that is not known yet, and ¥0.00 for a free transport', () => {
  const getAmounts = (shiji_postage?: number) =>
    mount(FreightCard, { props: { order: { jishufei: 18, shiji_postage } } })
      .findAll('footer p')
      .map((amount) => amount.text())
  expect(getAmounts()).toEqual(['技术服务费¥18.00', '运费金额–'])
  expect(getAmounts(0)).toEqual(['技术服务费¥18.00', '运费金额¥0.00'])
})
