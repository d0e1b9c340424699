import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope, shallowRef } from 'vue'
import { api } from '@/api'
import { useExpress } from './express'
import { getBoughtProducts, parseOrder, type Order, type OrderRecord } from '@/records/order'
import { detailView, isListed, listView, orderFilters, stateOf, type OrderView } from './states'

const express = vi.spyOn(api.third_goods, 'handleGetExpress')

const order = (order_type: number, status: number, refund?: number) =>
  parseOrder({ order_type, status, refund_i: refund ? JSON.stringify({ status: refund }) : '' })

/** What stands on the screen: the label, and the buttons behind it. */
const words = (one: Order, view: OrderView) => {
  const { label, steps } = stateOf(one, view)
  return [label, ...steps.map(({ text }) => text)].join(' ')
}

const filters = (one: Order) => orderFilters.filter(([filter]) => isListed(one, filter)).map(([, name]) => name)

// Of what the server sends for a filter, the list shows these. Goods of a shop stand wherever the server puts them.
const everywhere = '全部 待发货 待收货 待评价 已完成'
test.each([
  [order(1, 1), everywhere, '待支付 取消订单 立即付款', '待支付 取消订单 立即付款'],
  [order(1, 2), everywhere, '待发货', '待发货'],
  [order(1, 3), everywhere, '待收货 确认收货', '待收货 确认收货'],
  [order(50, 4), everywhere, '待评价 立即评价', '待评价 去评价'],
  [order(50, 5), everywhere, '已完成', '已完成 已完成'],
  [order(1, 6, 1), everywhere, '退货申请中', '退货申请中'],
  [order(1, 6, 2), everywhere, '同意退货', '商家同意退货'],
  [order(1, 6, 4), everywhere, '', ''],
  [order(1, 7), '', '', ''],
  [order(1, 9), everywhere, '商家拒绝退货', '商家拒绝退货'],
  [order(6, 3), everywhere, '待收货', '待收货'],
  [order(3, 1), '全部 待发货', '待支付 取消订单 立即付款', '待支付 取消订单 立即付款'],
  [order(3, 3), '全部 待收货', '待核销 确认收货', '待收货'],
  [order(3, 5), '全部 已完成', '已支付', '已完成'],
  [order(9, 3), '全部 待收货', '待核销', '待收货'],
  [order(9, 4), '全部 待评价', '待评价', '待评价 去评价'],
  [order(24, 1), '全部 待发货', ' 取消订单 立即付款', '待支付 取消订单 立即付款'],
  [order(24, 2), '全部 待发货', '待发货', '待发货'],
  [order(24, 3), '全部 待收货', '待收货 确认收货', '待收货'],
  [order(26, 3), '全部 待收货', '待领取', '待收货'],
  [order(26, 8), '全部 已完成', '已退款', '已退款'],
  [order(11, 3), '', '', '待收货'],
])('$order_type in status $status', (one, shown, inList, inDetail) => {
  expect([filters(one).join(' '), words(one, listView), words(one, detailView)]).toEqual([shown, inList, inDetail])
})

test('an order is read as far as it can be', () => {
  const damaged = {
    order_type: '24',
    status: '3',
    orderDetails: null,
    address_data: '',
    refund_i: '{',
    school_data: '5',
  }
  const read = parseOrder(damaged as OrderRecord)
  expect(read).toMatchObject({ order_type: 24, status: 3, orderDetails: [], address_data: undefined })
  expect(getBoughtProducts(read)).toEqual([])

  const norm = { id: 1, name: '5 公斤', price: '45.00' }
  const good_data = { good_name: '一季稻', good_price: '9.00' }
  const lines = [
    { good_data, specification_id: norm, order_num: 2 },
    { good_data, specification_id: '' as const, order_num: 1 },
    { good_data: null, order_num: 1 },
  ]
  expect(getBoughtProducts(parseOrder({ order_type: 1, orderDetails: lines }))).toMatchObject([
    { name: '一季稻', option: '5 公斤', price: '45.00' },
    { name: '一季稻', option: '', price: '9.00' },
    { name: undefined, price: undefined },
  ])
  const coupon = parseOrder({ order_type: 3, order_price: '88.00', coupon: { discount: 100 } })
  expect(getBoughtProducts(coupon)).toMatchObject([{ name: '¥100.00抵扣券', price: '88.00' }])
})

test('express answers to an order that was loaded again meanwhile are dropped', async () => {
  const answers: ((no: string) => void)[] = []
  const answer = () =>
    new Promise((done) => answers.push((no) => done({ code: 1, data: { data: { info: { name: '中通', no } } } })))
  express.mockImplementation(answer as never)
  const load = () => parseOrder({ order_type: 24, school_data: '{"goods":[{"sku":1},{"sku":2}]}' })
  const current = shallowRef<Order>()
  const parcels = effectScope().run(() => useExpress(() => current.value))!
  const numbers = () => parcels.value.map((parcel) => parcel.number)

  current.value = load()
  await flushPromises()
  answers[1]!('old 2')
  await flushPromises()
  expect(numbers()).toEqual(['old 2'])

  current.value = load()
  await flushPromises()
  answers[0]!('late 1')
  answers[3]!('new 2')
  answers[2]!('new 1')
  await flushPromises()
  expect(numbers()).toEqual(['new 1', 'new 2'])
})
