/*
 * Tests the amounts and labels that lists of bills show. The amounts come from
 * `findBillAmountInCents`, the labels from four tables that name the same order type differently.
 */
import { expect, test } from 'vitest'
import { getCodeLabel } from '@/common/labels'
import { billDetailLabels, billKindLabels, fullIncomeLabels, incomeLabels } from '@/records/bill'
import { findBillAmountInCents } from './billAmounts'

// The first case has a price and a subsidy that must be ignored. In the third, 0.1 + 0.2 would not
// be exactly 0.3 in floating point, while 10 + 20 cents is 30.
test.each([
  ['the given amount if no coupon was used', { is_coupon: 0, order_price: '9.00', subsidy: '3.00' }, 1250],
  [
    'the price plus the subsidy if a subsidised coupon was used',
    { is_coupon: '1', order_price: '12.5', subsidy: 5 },
    1750,
  ],
  ['the exact sum without rounding errors', { is_coupon: 1, order_price: 0.1, subsidy: '0.2' }, 30],
  ['no amount if the coupon has no subsidy', { is_coupon: 1, order_price: '12.50', subsidy: '0.00' }, undefined],
  ['no amount if the subsidy is empty', { is_coupon: 1, order_price: '12.50', subsidy: '' }, undefined],
])('returns %s', (_case, bill, cents) => {
  // '12.50' is the amount without a coupon, so only the first case may return it.
  expect(findBillAmountInCents(bill, '12.50')).toBe(cents)
})

test.each([
  // Order type, then its labels in the bill list, on the bill, in the wallet and in the old wallet
  [1, 'Lumaro商城订单', 'Lumaro商城订单', '已收货订单', '已收货订单'],
  [3, 'Lumaro超值购', 'Lumaro扫码', '优惠券订单', '优惠券订单'],
  ['12', 'app扫码支付', 'Lumaro扫码', '抵扣券支付', ''],
  [13, 'app扫码支付', 'Lumaro扫码', '', ''],
  [14, '', '水费', '', ''],
  [30, '', '', '', ''],
])('labels bills of order type %s', (orderType, ...labels) => {
  const labelTables = [billKindLabels, billDetailLabels, fullIncomeLabels, incomeLabels]
  // Codes can be numbers or numeric strings, and a code that a table doesn't contain gives an
  // empty label.
  expect(labelTables.map((table) => getCodeLabel(table, orderType))).toEqual(labels)
})
