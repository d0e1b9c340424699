/*
 * Runs three door-order scenarios through the API as logged-in buyers, dealers, salesmen and
 * managers. The requests change shared tables, so the data is reset before each test. The refund
 * test also edits a stored order directly, to put it into the needed state and to skip waiting
 * time.
 */
import { beforeEach, expect, test } from 'vitest'
import { DoorState } from '../../../src/records/doorState.ts'
import { doorOrders } from '../../data/doorOrders.ts'
import { callApi, logIn } from '../../testing.ts'

beforeEach(() => callApi('/standin/reset'))

test('a refund reduces the supplier’s income, and the order stays in the buyer’s refund tab', async () => {
  const buyer = await logIn('13800000002')
  const manager = await logIn('13800000021')
  const supplier = { merchant_message_id: 3446 }
  // Reads the income in two ways: over the last 24 hours and since the last printed statement.
  // Type 1 stores no statement, so repeated calls keep the same start and stay comparable.
  const getDepositIncome = async () => {
    const today = await callApi('/api/door/bossMerchantInfo', supplier, manager)
    const statement = await callApi('/api/door/merchantPrintLog', { type: 1 }, manager)
    return [today.data.todayAllDeposit, statement.data.depositMoney]
  }
  const getStatusesInRefundTab = async () => {
    const { data: orders } = await callApi('/api/door/myOrder', { ...supplier, status: 7 }, buyer)
    return orders.map(({ status }: { status: number }) => status)
  }

  const order = doorOrders.find(({ id }) => id === 91017)!
  // A refund can only be requested once the doors are on their way, so force that status. This is
  // the same object that the API methods read.
  order.status = DoorState.sent
  const incomeBefore = await getDepositIncome()
  expect((await callApi('/api/door/refundApply', { id: order.id, refund_remarks: '尺寸不对' }, buyer)).code).toBe(1)
  // A requested refund doesn't reduce the income yet. The simulated supplier accepts it after 6
  // seconds, so these checks must run sooner than that.
  expect(await getDepositIncome()).toEqual(incomeBefore)
  expect(await getStatusesInRefundTab()).toEqual([DoorState.returning])

  // Let the time pass that the supplier needs to accept the refund.
  order.statusSince = 0
  // Both figures must drop by exactly this deposit. `toFixed(2)` matches the two decimals in the
  // replies: 1500.00 minus 600.00 must read '900.00', not 900.
  const incomeAfter = incomeBefore.map((income) => (income - Number(order.deposit)).toFixed(2))
  // Reading the income is what triggers the acceptance: the order's progress is simulated first,
  // and the refunded order is then left out.
  expect(await getDepositIncome()).toEqual(incomeAfter)
  expect(await getStatusesInRefundTab()).toEqual([DoorState.refunded])
})

test('an order appears in the store where the dealer placed it, even if the product has another brand', async () => {
  const dealer = await logIn('13800000005')
  const store = { merchant_message_id: 3446, pinpai: 3446 }
  const { data: addresses } = await callApi('/api/user/getAddressList', { type: 2 }, dealer)
  const doors = { goodsInfo: JSON.stringify([{ norm_id: 55040, good_num: 1 }]), address_id: addresses[0].id }
  const { door_order_id } = (await callApi('/api/door/createOrder', { ...store, ...doors }, dealer)).data
  // `door_order_id` is the id of the request, and this list also uses request ids, so the two can
  // be compared.
  const { data: requests } = await callApi('/api/door/myCheckOrder', store, dealer)
  expect(requests).toContainEqual(expect.objectContaining({ id: door_order_id }))
})

test('the total of a consumer’s order follows the final payment that the salesman sets', async () => {
  const salesman = await logIn('13800000022')
  // Sent with one decimal to check the formatting too. The deposit of 60000 cents plus 88850 gives
  // 148850, hence the total of '1488.50'.
  await callApi('/api/door/changeOrderSmall', { id: 91014, small_balance: '888.5' }, salesman)
  const { data: order } = await callApi('/api/door/orderDetail', { id: 91014, type: 2 }, salesman)
  expect(order).toMatchObject({ deposit: '600.00', small_balance: '888.50', order_price: '1488.50' })
})
