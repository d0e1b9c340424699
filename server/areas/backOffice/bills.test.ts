/*
 * Tests through API calls that QR code payments show up with consistent amounts in the bill lists,
 * bill details, turnover and withdrawal totals of shop 11. The tests pay through `/standin/pay`
 * and then read the results as the shop's owner. The first two compare the figures before and
 * after paying, while the last one empties the payments and withdrawals first and can expect exact
 * totals.
 */
import { beforeEach, expect, test } from 'vitest'
import { toCents } from '../../../src/common/money.ts'
import type { Fields } from '../../area.ts'
import { withdrawals } from '../../data/wallets.ts'
import { payments } from '../../pay.ts'
import { hoursAgo } from '../../tables.ts'
import { callApi, logIn } from '../../testing.ts'

// The tests share the server's tables and change them. Returning the promise makes Vitest wait for
// the reset before it starts a test.
beforeEach(() => callApi('/standin/reset'))

const filters = {
  all: { order_type: 0, is_coupon: 0 },
  scannedWithThisApp: { order_type: '12,13', is_coupon: '0,1' },
  scannedWithOtherApps: { order_type: 2, is_coupon: 0 },
}

test('adds a QR code payment to the bills of the shop immediately, and hides it from everybody else', async () => {
  const [owner, buyer] = [await logIn('13800000002'), await logIn('13800000001')]
  const loadBills = async (filter: keyof typeof filters, token = owner, dates = {}) => {
    const params = { page: 1, merchant_message_id: 11, ...filters[filter], ...dates }
    return (await callApi('/api/order/getAllOrder', params, token)).data
  }
  const loadAllLists = async () => [
    await loadBills('all'),
    await loadBills('scannedWithThisApp'),
    await loadBills('scannedWithOtherApps'),
  ]
  // The shop may already have bills, so only the increases are checked.
  const before = await loadAllLists()

  await callApi('/standin/pay', { type: 1, merchant_id: 11, money: '60', user_coupon_id: 751 }, buyer)
  await callApi('/standin/pay', { type: 1, merchant_id: 11, money: '8' })
  const after = await loadAllLists()
  // The payment of 60 is sent with the buyer's token and the payment of 8 without one. Each
  // filtered list therefore gains one bill, and the unfiltered list gains both.
  expect(after.map(({ count }, index) => count - before[index]!.count)).toEqual([2, 1, 1])
  // Each list shows today's total of its own bills, even while it shows the bills of another period.
  const getIncreaseInCents = ({ today_money }: Fields, index: number) =>
    toCents(today_money) - toCents(before[index]!.today_money)
  // The payment of 60 counts in full, although the voucher lowers the order price to 50: 6000 +
  // 800 = 6800 cents.
  expect(after.map(getIncreaseInCents)).toEqual([6800, 6000, 800])
  const oldBills = await loadBills('scannedWithThisApp', owner, { startingTime: '', endTime: '2001-01-01' })
  expect(oldBills).toMatchObject({ count: 0, today_money: after[1]!.today_money })

  // Relies on the list starting with the newest bill.
  const newBill = after[1]!.order[0]
  expect(newBill).toMatchObject({ is_coupon: 1, order_price: '50.00', subsidy: '10.00' })
  const voucher = { total_price: '60.00', consume_number: expect.stringMatching(/^CQ/) }
  expect((await callApi('/api/order/orderDetail', { id: newBill.id }, owner)).data).toMatchObject(voucher)
  expect((await callApi('/api/merchant/couponDetail', { id: newBill.id }, owner)).data).toMatchObject(voucher)

  // The buyer asks for the same shop but gets null instead of a list, and a third user is refused
  // the bill's details.
  expect(await loadBills('all', buyer)).toBeNull()
  expect((await callApi('/api/order/orderDetail', { id: newBill.id }, await logIn('13800000009'))).code).toBe(0)
})

test('shows the same total everywhere if the buyer has used a voucher and a pickup card', async () => {
  const [owner, buyer] = [await logIn('13800000002'), await logIn('13800000001')]
  const loadTodaysTurnover = async () =>
    (await callApi('/api/merchant/MerMoneyNum', { merchant_message_id: 11, type: 1 }, owner)).data
  const turnoverBefore = await loadTodaysTurnover()
  const usedCards = { user_coupon_id: 751, user_third_coupon_id: 781 }
  await callApi('/standin/pay', { type: 1, merchant_id: 11, money: '60', ...usedCards }, buyer)
  const listParams = { page: 1, merchant_message_id: 11, ...filters.scannedWithThisApp }
  const row = (await callApi('/api/order/getAllOrder', listParams, owner)).data.order[0]
  const bill = (await callApi('/api/order/orderDetail', { id: row.id }, owner)).data
  const collection = (await callApi('/api/merchant/couponDetail', { id: row.id }, owner)).data
  expect(row).toMatchObject({ order_price: '50.00', subsidy: '10.00' })
  expect(bill).toMatchObject({ total_price: '60.00', thirdCouponInfo: { coupon_money: '20.00' } })
  expect(collection).toMatchObject({ total_price: '60.00', now_money: '50.00', subsidy: '10.00' })
  // The turnover rises by the full 60, not by the 50 left after the voucher. Subtracting decimals
  // can leave a tiny rounding error, hence `toBeCloseTo`.
  expect(Number(await loadTodaysTurnover()) - Number(turnoverBefore)).toBeCloseTo(60)
})

test('counts only the oldest payments as withdrawn, up to the withdrawn amount', async () => {
  const owner = await logIn('13800000002')
  // Empties the imported arrays in place, because the server works with the same array objects.
  payments.length = 0
  withdrawals.length = 0
  for (const money of ['60', '30', '20']) await callApi('/standin/pay', { type: 1, merchant_id: 11, money })
  // The payments of 60, 30 and 20 become 5, 4 and 3 hours old, so 60 is the oldest and all of them
  // precede both withdrawals.
  payments.forEach((payment, index) => (payment.paidAt = hoursAgo(5 - index)))
  const loadAmounts = (status: number) =>
    callApi('/api/order/financeTotal', { page: 1, merchant_message_id: 11, status, order_type: 0 }, owner)
  async function withdrawAndLoadTotals(cents: number, time: number) {
    withdrawals.push({ id: withdrawals.length + 1, shopId: 11, personId: 102, isToBankCard: false, time, cents })
    // Status 1 gives the total counted as withdrawn and status 2 the rest, so the two always add
    // up to 110 here.
    return [(await loadAmounts(1)).data.total_money, (await loadAmounts(2)).data.total_money]
  }
  // 70 covers the 60 but not 60 + 30 = 90. The payment of 30 isn't split, so 30 + 20 = 50 remains.
  expect(await withdrawAndLoadTotals(7000, hoursAgo(2))).toEqual(['60.00', '50.00'])
  // Both withdrawals together make 70 + 20 = 90, which now covers 60 + 30 exactly. The 10 left
  // over from the first withdrawal isn't lost.
  expect(await withdrawAndLoadTotals(2000, hoursAgo(1))).toEqual(['90.00', '20.00'])
})
