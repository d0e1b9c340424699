/*
 * Checks the labels, buttons and tabs of orders, the reading of incomplete or invalid records, and
 * the handling of tracking replies that come late. Orders are built with `parseOrder` from raw
 * records, so the views are tested on what it really produces. Tracking requests go to a spy whose
 * replies the last test holds back and sends one by one.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope, shallowRef } from 'vue'
import { api } from '@/api'
import { getBoughtProducts, parseOrder, type Order, type OrderRecord } from '@/records/order'
import {
  getOrderStatusAndActions,
  isOrderInTab,
  orderDetailView,
  orderTabs,
  orderListView,
  type OrderView,
} from './orderViews'
import { useParcelTracking } from './useParcelTracking'

const requestTracking = vi.spyOn(api.third_goods, 'handleGetExpress')

/**
 * The return request goes in as JSON text, the form in which `parseOrder` gets it. Without a
 * return status the field is an empty string.
 */
const createOrder = (order_type: number, status: number, returnStatus?: number) =>
  parseOrder({ order_type, status, refund_i: returnStatus ? JSON.stringify({ status: returnStatus }) : '' })

/** Returns the texts on the screen: the status label, and the buttons next to it. */
const getVisibleTexts = (order: Order, view: OrderView) => {
  const { label, actions } = getOrderStatusAndActions(order, view)
  // An empty label still takes part in the join, so the texts of an unpaid mall order in the list
  // begin with a space.
  return [label, ...actions.map(({ text }) => text)].join(' ')
}

const getTabs = (order: Order) => orderTabs.filter(([filter]) => isOrderInTab(order, filter)).map(([, name]) => name)

// Orders of shop products appear in every tab for which the server returns them.
const allTabs = '全部 待发货 待收货 待评价 已完成'
// Columns: order, tabs, texts in the list, texts on the order page. An unpaid coupon order appears
// under 待发货 because its status 1 equals that tab's number. Type 11 has no entry in the list view,
// which has no fallback either, so its texts there are empty; the order page falls back to entry
// 0.
test.each([
  [createOrder(1, 1), allTabs, '待支付 取消订单 立即付款', '待支付 取消订单 立即付款'],
  [createOrder(1, 2), allTabs, '待发货', '待发货'],
  [createOrder(1, 3), allTabs, '待收货 确认收货', '待收货 确认收货'],
  [createOrder(50, 4), allTabs, '待评价 立即评价', '待评价 去评价'],
  [createOrder(50, 5), allTabs, '已完成', '已完成 已完成'],
  [createOrder(1, 6, 1), allTabs, '退货申请中', '退货申请中'],
  [createOrder(1, 6, 2), allTabs, '同意退货', '商家同意退货'],
  [createOrder(1, 6, 4), allTabs, '', ''],
  [createOrder(1, 7), '', '', ''],
  [createOrder(1, 9), allTabs, '商家拒绝退货', '商家拒绝退货'],
  [createOrder(6, 3), allTabs, '待收货', '待收货'],
  [createOrder(3, 1), '全部 待发货', '待支付 取消订单 立即付款', '待支付 取消订单 立即付款'],
  [createOrder(3, 3), '全部 待收货', '待核销 确认收货', '待收货'],
  [createOrder(3, 5), '全部 已完成', '已支付', '已完成'],
  [createOrder(9, 3), '全部 待收货', '待核销', '待收货'],
  [createOrder(9, 4), '全部 待评价', '待评价', '待评价 去评价'],
  [createOrder(24, 1), '全部 待发货', ' 取消订单 立即付款', '待支付 取消订单 立即付款'],
  [createOrder(24, 2), '全部 待发货', '待发货', '待发货'],
  [createOrder(24, 3), '全部 待收货', '待收货 确认收货', '待收货'],
  [createOrder(26, 3), '全部 待收货', '待领取', '待收货'],
  [createOrder(26, 8), '全部 已完成', '已退款', '已退款'],
  [createOrder(11, 3), '', '', '待收货'],
])('shows an order of type $order_type in status $status', (order, tabs, inList, onOrderPage) => {
  const visibleTexts = [getVisibleTexts(order, orderListView), getVisibleTexts(order, orderDetailView)]
  expect([getTabs(order).join(' '), ...visibleTexts]).toEqual([tabs, inList, onOrderPage])
})

test('reads the valid parts of an order with invalid data', () => {
  // Numbers come as text, `refund_i` is broken JSON, and `school_data` parses to a number instead
  // of an object. None of this may make `parseOrder` throw.
  const invalidRecord = {
    order_type: '24',
    status: '3',
    orderDetails: null,
    address_data: '',
    refund_i: '{',
    school_data: '5',
  }
  const order = parseOrder(invalidRecord as OrderRecord)
  expect(order).toMatchObject({ order_type: 24, status: 3, orderDetails: [], address_data: undefined })
  expect(getBoughtProducts(order)).toEqual([])

  const variant = { id: 1, name: '5 公斤', price: '45.00' }
  const good_data = { good_name: '一季稻', good_price: '9.00' }
  // The price of a variant wins over that of the product, 45.00 over 9.00. An empty string means
  // no variant, and a line without a product still gets a name.
  const lines = [
    { good_data, specification_id: variant, order_num: 2 },
    { good_data, specification_id: '' as const, order_num: 1 },
    { good_data: null, order_num: 1 },
  ]
  expect(getBoughtProducts(parseOrder({ order_type: 1, orderDetails: lines }))).toMatchObject([
    { name: '一季稻', option: '5 公斤', price: '45.00' },
    { name: '一季稻', option: '', price: '9.00' },
    { name: '商品已删除', price: undefined },
  ])
  // A coupon order has no lines here: the name comes from the discount of 100, the price from what
  // the order cost.
  const couponOrder = parseOrder({ order_type: 3, order_price: '88.00', coupon: { discount: 100 } })
  expect(getBoughtProducts(couponOrder)).toMatchObject([{ name: '¥100.00抵扣券', price: '88.00' }])
})

test('ignores tracking information that arrives after the order has been reloaded', async () => {
  /** Sends the reply to each request, in the order of the requests. */
  const sendReply: ((waybillNumber: string) => void)[] = []
  // Each request adds its resolver, so 0 and 1 belong to the two SKUs of the first order, 2 and 3
  // to those of the reloaded one.
  const waitForReply = () =>
    new Promise((resolve) =>
      sendReply.push((no) => resolve({ code: 1, data: { data: { info: { name: '中通', no } } } })),
    )
  requestTracking.mockImplementation(waitForReply as never)
  const createMallOrder = () => parseOrder({ order_type: 24, school_data: '{"goods":[{"sku":1},{"sku":2}]}' })
  const order = shallowRef<Order>()
  const parcels = effectScope().run(() => useParcelTracking(() => order.value))!
  const getWaybillNumbers = () => parcels.value.map((parcel) => parcel.number)

  order.value = createMallOrder()
  await flushPromises()
  // Only the second parcel has an answer, and it must show without waiting for the first or
  // leaving a gap.
  sendReply[1]!('old 2')
  await flushPromises()
  expect(getWaybillNumbers()).toEqual(['old 2'])

  order.value = createMallOrder()
  await flushPromises()
  // Reply 0 belongs to the replaced order and must not show up. Reply 3 comes before 2, yet the
  // parcels keep the order of the goods.
  sendReply[0]!('late 1')
  sendReply[3]!('new 2')
  sendReply[2]!('new 1')
  await flushPromises()
  expect(getWaybillNumbers()).toEqual(['new 1', 'new 2'])
})
