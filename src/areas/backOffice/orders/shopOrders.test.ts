import { mount } from '@vue/test-utils'
import Vant from 'vant'
import { expect, test } from 'vitest'
import { isYuanAmount } from '@/common/money'
import { settings } from '@/common/settings'
import { getOrderStatusLabel, parseOrder, type OrderRecord } from '@/records/order'
import { paidBy } from './facts'
import SoldOrder from './SoldOrder.vue'
import { detailWords, isListed, sentStatus } from './states'

const order = (status: number, refund?: number, more: OrderRecord = {}) =>
  parseOrder({ order_type: 1, status, refund_i: refund ? JSON.stringify({ status: refund }) : '', ...more })

test.each([
  [order(1), '待支付', '待支付', []],
  [order(2), '待发货', '待发货', ['确认发货']],
  [order(3), '已发货', '待收货', []],
  [order(4), '待评价', '待评价', []],
  [order(5), '交易完成', '交易完成', []],
  [order(6, 1), '退货待处理', '用户退货待处理', ['拒绝退货', '同意退货']],
  [order(6, 2), '已同意退货', '已同意退货', []],
  [order(6, 3), '已拒绝退货', '已拒绝退货', []],
  [order(6), undefined, '', []],
  [order(8), '已退款', '已退款', []],
  [order(9, 3), '已拒绝退货', '已拒绝退货', []],
])('an order in status $status with $refund_i is called %s in the list', (one, label, inDetail, buttons) => {
  const row = mount(SoldOrder, { props: { order: one, ship() {}, answer() {} }, global: { plugins: [Vant] } })
  expect(row.find('.lm-tag').exists() ? row.find('.lm-tag').text() : undefined).toBe(label)
  expect(row.findAll('button').map((button) => button.text())).toEqual(buttons)
  expect(getOrderStatusLabel(one, detailWords)).toBe(inDetail)
})

test('cancelled orders and takeaways have no row', () => {
  const shown = [order(7), ...[1, 2, 3, 5, 8, 10, 50].map((order_type) => order(2, 0, { order_type }))]
  expect(shown.filter(isListed).map(({ order_type }) => order_type)).toEqual([1, 3, 50])
})

test('an order with any goods of the public supply is done once it is sent', () => {
  const sold = (...classes: (string | number)[]) =>
    order(2, 0, {
      orderDetails: [{ good_data: null }, ...classes.map((classify_one) => ({ good_data: { classify_one } }))],
    })
  expect([sold(1, '3065'), sold(3065), sold(1, 2)].map(sentStatus)).toEqual([5, 5, 3])
})

const card = { third_coupon_info: '提货卡', user_third_coupon_id: 787, discount: '0' }
const returned = { refund_i: '{"status":1,"reason":"破了","img":"/a.png"}' }
test.each([
  ['goods on their way', order(3), ['差额支付 ¥30', '支付金额 ¥30', '物流公司和单号 无']],
  ['a coupon', order(2, 0, { order_type: 3 }), ['支付方式 微信', '支付金额 ¥30']],
  [
    'what a pickup card paid',
    order(2, 0, card),
    [
      `接单店铺 ${settings.pickupShopName}`,
      '提货卡卡号 787',
      '提货卡金额 未使用提货卡',
      '差额支付 ¥30',
      '支付金额 ¥30',
    ],
  ],
  ['a return', order(6, 0, returned), ['差额支付 ¥30', '支付金额 ¥30', '退货理由 破了', '退货图片 /a.png']],
])('the facts about %s', (_what, one, told) => {
  const facts = paidBy({ ...one, order_price: '30', order_pay_way: '微信' })
  const words = facts.filter(([, value]) => value)
  expect(words.map(([label, value]) => `${label} ${isYuanAmount(value) ? `¥${value.yuan}` : value}`)).toEqual(told)
})
