/*
 * Checks how a bill's amount comes out in cents, and which words four label tables give for one
 * order type.
 */
import { expect, test } from 'vitest'
import { getLabel } from '@/common/labels'
import { billDetailLabels, billKindLabels, fullIncomeLabels, incomeLabels } from '@/records/bill'
import { amountOf } from './amounts'

test.each([
  ['without a coupon, what the list says', { is_coupon: 0, order_price: '9.00', subsidy: '3.00' }, 1250],
  ['with a subsidised one, both parts', { is_coupon: '1', order_price: '12.5', subsidy: 5 }, 1750],
  ['exact in cents', { is_coupon: 1, order_price: 0.1, subsidy: '0.2' }, 30],
  ['no subsidy: two sums stand in its place', { is_coupon: 1, order_price: '12.50', subsidy: '0.00' }, undefined],
  ['an empty one is none', { is_coupon: 1, order_price: '12.50', subsidy: '' }, undefined],
])('the amount of a bill %s', (_, bill, cents) => {
  expect(amountOf(bill, '12.50')).toBe(cents)
})

test.each([
  // kind, in lists, on the bill, in the wallet, in the older wallet
  [1, 'Lumaro商城订单', 'Lumaro商城订单', '已收货订单', '已收货订单'],
  [3, 'Lumaro超值购', 'Lumaro扫码', '优惠券订单', '优惠券订单'],
  ['12', 'app扫码支付', 'Lumaro扫码', '抵扣券支付', ''],
  [13, 'app扫码支付', 'Lumaro扫码', '', ''],
  [14, '', '水费', '', ''],
  [30, '', '', '', ''],
])('kind %s is called', (kind, ...words) => {
  // Keep this order in step with the word columns above. A kind without a label gives ''.
  const tables = [billKindLabels, billDetailLabels, fullIncomeLabels, incomeLabels]
  expect(tables.map((table) => getLabel(table, kind))).toEqual(words)
})
