/*
 * Compares pairs of payment requests through `hashOrder`: the rows of the first table must give
 * equal hashes, those of the second different ones. The rows cover the three sources of a hash in
 * order of precedence: the order number, the products, and the other identifying fields. The
 * shared orders below are spread into variants, so a row shows just the fields that matter to it.
 */
import { expect, test } from 'vitest'
import { hashOrder } from './hashOrder'

const createMallOrder = (product: object, fields = {}) => ({ order_type: 24, goods: [product], ...fields })
/**
 * Hashed as goods_id and sku, so `num` and `single_coupon` have no effect. '885001' and 885001
 * give the same text once joined.
 */
const honey = { goods_id: '885001', sku: 31, num: 1, single_coupon: 7 }
/**
 * An empty `norm_id` and 0 both become empty text, so either form of this product yields the same
 * key.
 */
const rice = { id: 5, norm_id: '', num: 1, money: '6.00' }
const cardTopUp = { order_type: 4, shop_id: 7286, school_code: '101', money: 100 }
const errand = { order_type: 11, takefood_address: '广场|人民路', address_id: 3 }
const homestay = {
  order_type: 9,
  merchant_id: 30,
  garden_type_name: '大床房',
  garden_arrive_time: '2026-03-05至2026-03-06',
}

// The optional fourth element is an order number that the page knows but the second request lacks.
// With 'QH2' and `payment_order` 1, both sides hash "QH2 1".
test.each([
  [
    'a mall product after its coupon is used up',
    createMallOrder(honey, { single_coupon: [7], merchant_id: '3' }),
    createMallOrder({ goods_id: 885001, sku: '31', num: 2 }),
  ],
  [
    'products of a shop, first with WeChat and then with stored-value cards',
    { order_type: 1, shop_id: 11, goods_message: [rice, { id: 6, norm_id: 2 }], user_third_coupon_id: [8] },
    {
      merchant_id: '11',
      goods_message: [
        { id: 6, norm_id: 2 },
        { ...rice, norm_id: 0, good_price: '6.00' },
      ],
    },
  ],
  ['an errand to the same destination', errand, { ...errand, address_id: 4, remarks: '快一点', money: 12 }],
  ['a membership with a different duration', { order_type: 25, vip_time: 1 }, { order_type: 25, vip_time: 2 }],
  ['an order in a list and on the detail page', { out_trade_no: 'QH1' }, { order_id: 5001, order_type: 1 }, 'QH1'],
  [
    'the deposit for a request that has become an order',
    { order_number: 'QH2', payment_order: 1 },
    { order_door_id: 7, payment_order: 1, order_type: 32 },
    'QH2',
  ],
])('recognizes the same order: %s', (_, order, repeatedOrder, orderNumber?: string) => {
  expect(hashOrder(repeatedOrder, orderNumber)).toBe(hashOrder(order))
})

// Empty values keep their place in the joined text. That is why `goods_id` 5 and `id` 5 differ in
// the last row: the 5 comes before the separators in one and after three of them in the other.
test.each([
  ['another variant', createMallOrder(honey), createMallOrder({ ...honey, sku: 32 })],
  ["another student's campus card", cardTopUp, { ...cardTopUp, school_code: '102' }],
  [
    "another student's card in a different card system",
    { school_type: 2, acc_no: 'a' },
    { school_type: 2, acc_no: 'b' },
  ],
  ['another night', homestay, { ...homestay, garden_arrive_time: '2026-03-06至2026-03-07' }],
  ['a gift for another friend', { order_type: 26, toUserPhone: '1' }, { order_type: 26, toUserPhone: '2' }],
  ['another coupon of the shop', { shop_id: 11, coupon_id: '1' }, { shop_id: 11, coupon_id: '2' }],
  ['another shop', { merchant_id: '11', money: 5 }, { merchant_id: '12', money: 5 }],
  ['the final payment after the deposit', { order_id: 7, payment_order: 1 }, { order_id: 7, payment_order: 2 }],
  [
    'the final payment of an order with a number',
    { order_number: 'QH2', payment_order: 1 },
    { order_number: 'QH2', payment_order: 2 },
  ],
  ['orders of two kinds with the same id', { orderid: 7, order_type: 20 }, { orderid: 7, order_type: 8 }],
  [
    'products of the mall and of a shop with the same id',
    createMallOrder({ goods_id: 5 }),
    { goods_message: [{ id: 5 }] },
  ],
])('distinguishes a different order: %s', (_, order, otherOrder) => {
  expect(hashOrder(otherOrder)).not.toBe(hashOrder(order))
})
