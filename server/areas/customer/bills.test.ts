/*
 * Tests the bill list and the bill details through the API, from payment to refund. The tests log
 * in as a buyer and a seller, pay or refund through the endpoints, and then read the bills back.
 * They depend on the sample data, such as order 5002, the meter numbers and pickup cards 781 and
 * 782.
 */
import { beforeEach, expect, test } from 'vitest'
import { OrderKind } from '../../../src/records/orderKind.ts'
import type { Fields } from '../../area.ts'
import { findOrderById } from '../../data/orders.ts'
import { gasCompanyId, waterCompanyId } from '../../data/places.ts'
import { resetTables } from '../../tables.ts'
import { callApi, logIn } from '../../testing.ts'

// Payments and refunds change the shared tables, so each test has to start from fresh sample data.
beforeEach(resetTables)

test('lists payments and refunds on their own day, and only for the user who has paid', async () => {
  const [buyer, seller] = [await logIn('13800000001'), await logIn('13800000002')]
  // The range has no end date, so it takes in everything since its start, including the refund
  // made during the test.
  const loadBills = async (dateran = '2000-01-01 至 ', token = buyer) =>
    (await callApi('/api/my_bill/MyBillList', { page: 1, dateran }, token)).data
  const before = await loadBills()
  // The seller's status change refunds the order. It should add a bill of its own instead of
  // changing the one for the payment.
  await callApi('/api/order/OrderEditor', { id: 5002, status: 8 }, seller)
  const after = await loadBills()
  expect(after.count).toBe(before.count + 1)
  expect(after.list[0]).toMatchObject({ classify: { name: '商家购物退款' }, pay_money: '-78.00' })
  // The totals are decimal numbers, so an exact comparison could fail on a rounding error.
  expect(Number(after.total_money)).toBeCloseTo(before.total_money - 78)
  // No payment falls into this range, which shows that the dates really filter the list. The days
  // have a single digit, so that form has to be accepted as well.
  expect((await loadBills('1999-02-1 至 1999-02-9')).count).toBe(0)
  expect((await loadBills(undefined, seller)).count).toBe(0)
})

test('names what the user has paid for', async () => {
  const token = await logIn('13800000001')
  // The amounts for water and gas must equal what the meters owe, or the payment is refused. The
  // last payment has no order type and should be listed as a payment by scanned code.
  const payments = [
    { order_type: OrderKind.utilities, merchant_id: waterCompanyId, house_number: '10026018', money: '38.40' },
    { order_type: OrderKind.utilities, merchant_id: gasCompanyId, house_number: '60018', money: '46.25' },
    { merchant_id: 11, money: '8' },
  ]
  for (const payment of payments) await callApi('/standin/pay', { type: 1, ...payment }, token)
  const { data } = await callApi('/api/my_bill/MyBillList', { page: 1, dateran: '2000-01-01 至 ' }, token)
  // Takes as many bills from the top as were just paid. Comparing sets leaves their order among
  // themselves open.
  const latestCategories = data.list.slice(0, payments.length).map((bill: Fields) => bill.classify.name)
  expect(new Set(latestCategories)).toEqual(new Set(['水费', '燃气费', '扫码付款']))
})

test('shows all pickup cards on the bills of the buyer and the shop, and shows refunded orders as refunded', async () => {
  const [buyer, seller] = [await logIn('13800000001'), await logIn('13800000002')]
  // Two bags at 45 make 90.00. The two cards cover 70.00 together, which leaves 20.00 to pay.
  const rice = { id: 2101, norm_id: 21011, num: 2, money: '45' }
  const fields = { order_type: 1, type: 1, shop_id: 11, goods_message: [rice], user_third_coupon_id: [781, 782] }
  const { order_id } = (await callApi('/standin/pay', fields, buyer)).data
  const { id } = (await callApi('/api/my_bill/MyBillList', { page: 1, dateran: '2000-01-01 至 ' }, buyer)).data.list[0]
  // Fetches the bill anew on each call, so the last check sees the status after the refund.
  const loadBill = async () => (await callApi('/api/my_bill/getMyBill', { id }, buyer)).data
  const cards = { id: '781、782', coupon_money: '70.00' }
  const amounts = { deposit: '90.00', order_price: '20.00' }
  expect(await loadBill()).toMatchObject({ status: 2, thirdCouponInfo: cards, orderInfo: amounts })
  const soldOrder = (await callApi('/api/order/orderDetail', { id }, seller)).data
  expect(soldOrder).toMatchObject({ thirdCouponInfo: cards, total_price: '90.00', order_price: '20.00' })

  const order = findOrderById(order_id)!
  // Writes the state before the refund directly into the stored order, which skips the requests
  // that would normally lead there. The refund call then finds the order by its number, and the
  // bill's status goes from 2 to 8.
  Object.assign(order, { status: 6, refund_i: JSON.stringify({ status: 1 }) })
  await callApi('/api/NewBornPay/CZ_refund', { out_trade_no: order.order_number }, seller)
  expect((await loadBill()).status).toBe(8)
})
