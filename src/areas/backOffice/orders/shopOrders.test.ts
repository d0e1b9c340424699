/*
 * Checks what a shop sees of its orders: status labels and buttons, recipient, products, payment
 * details, and which orders the list contains. `createOrder` builds orders through `parseOrder`,
 * so the tests start from fields as the server sends them. Some tests mount the order card and
 * read its text; the others call the functions behind it or behind the detail page directly.
 */
import { mount } from '@vue/test-utils'
import Vant from 'vant'
import { expect, test } from 'vitest'
import { isYuanAmount } from '@/common/money'
import { settings } from '@/common/settings'
import { getOrderStatusLabel, parseOrder, type Order, type OrderRecord } from '@/records/order'
import { OrderKind } from '@/records/orderKind'
import { OrderState } from '@/records/orderState'
import { getPaymentAndShippingRows } from './getPaymentAndShippingRows'
import { detailLabels, getStatusAfterShipping, isShownInShopOrderList } from './orderStatus'
import ShopOrderCard from './ShopOrderCard.vue'

/**
 * Builds an order of type 1 unless `otherFields` says otherwise: they come last and override the
 * defaults. A `returnStatus` of 0 or undefined leaves `refund_i` empty; 2, for example, becomes
 * the JSON text {"status":2}.
 */
const createOrder = (status: number, returnStatus?: number, otherFields: OrderRecord = {}) =>
  parseOrder({
    order_type: 1,
    status,
    refund_i: returnStatus ? JSON.stringify({ status: returnStatus }) : '',
    ...otherFields,
  })
const mountOrderCard = (order: Order) =>
  mount(ShopOrderCard, { props: { order, ship() {}, answerReturnRequest() {} }, global: { plugins: [Vant] } })

// The columns are the order, its label in the list, its label on the detail page, and the buttons
// on its card. Status 3 shows that the two labels can differ: 已发货 in the list, 待收货 on the detail
// page. Status 6 without a return status has no label, so the card shows no tag.
test.each([
  [createOrder(1), '待支付', '待支付', []],
  [createOrder(2), '待发货', '待发货', ['确认发货']],
  [createOrder(3), '已发货', '待收货', []],
  [createOrder(4), '待评价', '待评价', []],
  [createOrder(5), '交易完成', '交易完成', []],
  [createOrder(6, 1), '退货待处理', '用户退货待处理', ['拒绝退货', '同意退货']],
  [createOrder(6, 2), '已同意退货', '已同意退货', []],
  [createOrder(6, 3), '已拒绝退货', '已拒绝退货', []],
  [createOrder(6), undefined, '', []],
  [createOrder(8), '已退款', '已退款', []],
  [createOrder(9, 3), '已拒绝退货', '已拒绝退货', []],
])('the list shows status $status with return request $refund_i as %s', (order, label, detailLabel, buttons) => {
  // Reading the text of a missing element would throw, so the test first asks whether the tag
  // exists.
  const card = mountOrderCard(order)
  expect(card.find('.lm-tag').exists() ? card.find('.lm-tag').text() : undefined).toBe(label)
  expect(card.findAll('button').map((button) => button.text())).toEqual(buttons)
  expect(getOrderStatusLabel(order, detailLabels)).toBe(detailLabel)
})

test('the list shows a deleted product that the shop still has to ship, but no product for a school fee', () => {
  const orderDetails = [{ good_data: null, specification_id: { name: '5 公斤' }, price: 45, order_num: 1 }]
  // Both orders contain the same deleted product and differ only in their type, so the type alone
  // decides whether the card shows it.
  const [productOrder, schoolFee] = [1, 7].map((order_type) => createOrder(2, 0, { order_type, orderDetails }))
  expect(mountOrderCard(productOrder!).text()).toContain('商品已删除(5 公斤)')
  expect(mountOrderCard(schoolFee!).text()).not.toContain('5 公斤')
})

test.each([
  ['an order that still has to be shipped', OrderKind.goods, OrderState.paid, true],
  ['a shipped order', OrderKind.goods, OrderState.sent, false],
  ['a meal that the canteen still has to hand out', OrderKind.meal, OrderState.sent, true],
  ['a meal that the guest has received', OrderKind.meal, OrderState.received, false],
])(
  'the list shows whom to call about %s, and the address and note if needed',
  (_order, order_type, status, isNeeded) => {
    // The address is JSON text here, and `parseOrder` turns it into the object that the card
    // reads.
    const address_data = JSON.stringify({ nickname: '陈阿婆', phone: '13800000007', detailed_address: '槐花巷3号' })
    const card = mountOrderCard(createOrder(status, 0, { order_type, address_data, order_message: '少放盐' }))
    expect(card.findAll('dl > div').map((row) => row.text())).toEqual([
      '收货人陈阿婆',
      '电话13800000007',
      ...(isNeeded ? ['收货地址槐花巷3号', '备注少放盐'] : []),
    ])
    expect(card.get('.lm-act').text()).toBe('拨打电话')
  },
)

test('the list leaves out cancelled orders and takeaways', () => {
  // The cancelled order also has type 1. If the filter let it through, the result would start with
  // 1 twice.
  const orders = [createOrder(7), ...[1, 2, 3, 5, 8, 10, 50].map((order_type) => createOrder(2, 0, { order_type }))]
  expect(orders.filter(isShownInShopOrderList).map(({ order_type }) => order_type)).toEqual([1, 3, 50])
})

test('shipping an order completes it if any of its products is an essential supply', () => {
  const createOrderOf = (...categories: (string | number)[]) =>
    createOrder(2, 0, {
      orderDetails: [{ good_data: null }, ...categories.map((classify_one) => ({ good_data: { classify_one } }))],
    })
  expect([createOrderOf(1, '3065'), createOrderOf(3065), createOrderOf(1, 2)].map(getStatusAfterShipping)).toEqual([
    5, 5, 3,
  ])
})

/**
 * This card has a number but a discount of "0", so the rows show 787 next to 未使用提货卡 for the
 * amount.
 */
const pickupCard = { third_coupon_info: '提货卡', user_third_coupon_id: 787, discount: '0' }
const returnRequest = { refund_i: '{"status":1,"reason":"破了","img":"/a.png"}' }
// An empty list in `third_coupon_info` means that no card was used, so the card rows must be
// missing. The coupon order shows the payment method, whereas orders of type 1 show 差额支付.
test.each([
  ['an order that is being delivered', createOrder(3), ['差额支付 ¥30', '支付金额 ¥30', '物流公司和单号 无']],
  ['a coupon', createOrder(2, 0, { order_type: 3 }), ['支付方式 微信', '支付金额 ¥30']],
  [
    'an order with an empty pickup card',
    createOrder(2, 0, { third_coupon_info: [] }),
    ['差额支付 ¥30', '支付金额 ¥30'],
  ],
  [
    'an order paid with a pickup card',
    createOrder(2, 0, pickupCard),
    [
      `接单店铺 ${settings.pickupShopName}`,
      '提货卡卡号 787',
      '提货卡金额 未使用提货卡',
      '差额支付 ¥30',
      '支付金额 ¥30',
    ],
  ],
  [
    'an order with a return request',
    createOrder(6, 0, returnRequest),
    ['差额支付 ¥30', '支付金额 ¥30', '退货理由 破了', '退货图片 /a.png'],
  ],
])('shows the payment and shipping details of %s', (_description, order, expected) => {
  // Price and payment method are added after parsing, so they are the same for all rows of the
  // table.
  const rows = getPaymentAndShippingRows({ ...order, order_price: '30', order_pay_way: '微信' })
  // Drops rows without a value, such as 支付时间, because these orders have no `create_time`.
  const visibleRows = rows.filter(([, value]) => value)
  // Amounts are objects with a `yuan` field and are written as "¥30". The list with the return
  // picture becomes plain text in the template: ["/a.png"] gives "/a.png".
  expect(visibleRows.map(([label, value]) => `${label} ${isYuanAmount(value) ? `¥${value.yuan}` : value}`)).toEqual(
    expected,
  )
})
