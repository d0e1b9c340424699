/*
 * Drives the bill and coupon pages on a simulated phone and checks them against the data behind
 * the mock server. The tests import that data directly, so they can rewrite `payments` or
 * `claimableOffers` before a page opens, and count `pickupCards` or read the recorded requests
 * afterwards. Changes are made inside the shared arrays and objects, and they have to be in place
 * before the page loads them.
 */
import { expect, test } from 'vitest'
import { claimableOffers } from '../server/data/claims.ts'
import { pickupCards } from '../server/data/coupons.ts'
import { findPersonByMobile } from '../server/data/people.ts'
import { createSamplePayments } from '../server/data/samplePayments.ts'
import { receivedRequests } from '../server/faults.ts'
import { payments } from '../server/pay.ts'
import { nowInSeconds } from '../server/tables.ts'
import { OrderKind } from '../src/records/orderKind.ts'
import { openPhone } from './browser.ts'

test('lets a merchant see all payments of one type, filter them by date and open their details', async () => {
  // Make sure that there are payments from today, even shortly after midnight.
  for (const payment of payments) payment.paidAt = nowInSeconds()
  const phone = await openPhone({ as: '周德海' })
  await phone.openPage('pages/appmerchant/index/index2')
  await phone.tap('Lumaro扫码收款')
  await phone.expectPage('pages/appmerchant/index/purchaseVoucher/purchaseVoucher2')
  await phone.expectText('app扫码支付')
  // `count()` reads the page once without waiting. It proves something only because the line
  // before has already waited for the list; on an empty page it would pass as well.
  expect(await phone.locateText('微信/支付宝扫码').count()).toBe(0)

  const getRequestedDates = () =>
    receivedRequests.filter(({ path }) => path.endsWith('/getAllOrder')).map(({ fields }) => fields.startingTime)
  // The app doesn't send the chosen date to the server until the merchant taps the search button.
  await phone.tap('请选择起始时间')
  await phone.page.locator('.van-calendar__day:not(.van-calendar__day--disabled)').last().tap()
  await phone.expectText(/^\d{4}-\d\d-\d\d$/)
  const datesBeforeSearch = getRequestedDates()
  await phone.tap('明细查询')
  await phone.waitUntilLoaded()
  // Expects exactly one request more than before the search, so a search that sends none or two
  // fails, as does one without a date.
  expect(getRequestedDates()).toEqual([...datesBeforeSearch, expect.stringMatching(/^\d{4}-\d\d-\d\d$/)])
  await phone.tap('app扫码支付')
  await phone.expectText('订单类型')
  await phone.expectText('Lumaro扫码')
})

test.each([
  ['merchant', '周德海', 'pages/appmerchant/index/purchaseVoucher/purchaseVoucher2', { id: 11, order_type: 0 }],
  ['customer', '林小满', 'pages/my/check/check', {}],
] as const)('shows a %s the total of an earlier period', async (_, user, billPage, query) => {
  const now = new Date()
  // Noon keeps the time well inside the day. In January the month becomes -1, which `Date` turns
  // into December of the previous year.
  const getTimeLastMonth = (day: number) => new Date(now.getFullYear(), now.getMonth() - 1, day, 12).getTime() / 1000
  const samplePayment = createSamplePayments().find(({ orderType }) => orderType === OrderKind.outsideTheApp)!
  const createPayment = (cents: number, paidAt: number) => ({ ...samplePayment, personId: 101, cents, paidAt })
  // Empties the array that the server module holds. An imported binding can't be assigned a new
  // array.
  payments.length = 0
  // The payments on the 4th and 16th lie one day outside the period that is chosen below. Only
  // 1250 + 3400 = 4650 cents may count, which gives 2 payments and 46.50. Before a period is
  // chosen, only the 5000 cents from today count, not the sum of 104.50.
  payments.push(
    createPayment(100, getTimeLastMonth(4)),
    createPayment(1250, getTimeLastMonth(5)),
    createPayment(3400, getTimeLastMonth(15)),
    createPayment(700, getTimeLastMonth(16)),
    createPayment(5000, nowInSeconds()),
  )
  const phone = await openPhone({ as: user })
  await phone.openPage(billPage, query)
  await phone.expectText('50.00元')
  for (const [dateButton, day] of [
    ['请选择起始时间', '5'],
    ['请选择终止时间', '15'],
  ] as const) {
    await phone.tap(dateButton)
    await phone.page.locator('.van-calendar__header-action').nth(1).tap()
    // Without `exact`, the text 5 would also match 15 and 25.
    await phone.page.locator('.van-calendar__day').getByText(day, { exact: true }).tap()
  }
  await phone.tap('明细查询')
  await phone.expectText('2笔')
  await phone.expectText('46.50元')
})

test('claims a free coupon only once after several quick taps, then claims the rest together and opens the wallet', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/appmerchant/index/purchaseVoucher/vouchers', { isTan: 1 })
  const initialCardCount = pickupCards.length
  await phone.tapRepeatedly(phone.page.getByRole('button', { name: '立即领取' }).first(), { times: 3 })
  await phone.expectText('领取成功')
  // A second claim could still be under way when the success message appears, so the cards are
  // counted only after loading has ended.
  await phone.waitUntilLoaded()
  expect(pickupCards.length).toBe(initialCardCount + 1)
  await phone.tap('一键智能领取')
  await phone.expectNoText('立即领取')
  expect(pickupCards.length).toBe(initialCardCount + 2)
  await phone.tap('关闭')
  await phone.expectPage('pages/my/discount_conpon/discount_conpon')
})

test('shows even the last of 250 free coupons in the popup, which scrolls by itself', async () => {
  const offer = claimableOffers.find(({ giver }) => giver === 'platform')!
  // Each entry is a copy with its own ID, from 1001 to 1250, so the new title below changes only
  // the last one.
  claimableOffers.push(...Array.from({ length: 250 }, (_, index) => ({ ...offer, id: 1001 + index })))
  claimableOffers.at(-1)!.title = '最后一张'
  const phone = await openPhone()
  await phone.openPage('pages/appmerchant/index/purchaseVoucher/vouchers', { isTan: 1 })
  await phone.expectText('最后一张')
})

test('creates an account for a guest who claims vouchers from a shared link', async () => {
  const phone = await openPhone()
  await phone.openPage('pages/appmerchant/index/purchaseVoucher/taskVouchers2', { id: 12, top_user: 101 })
  await phone.tap('立即领取')
  await phone.expectText('请正确输入手机号')
  await phone.fillIn('输入手机号一键快捷注册', '13900001234')
  await phone.tap('立即领取')
  await phone.expectPage('pages/publicPage/web')
  // The list must contain just the new account, so a second claim or a claim by someone else
  // fails.
  expect(claimableOffers.find(({ taskId }) => taskId === 12)?.claimedBy).toEqual([
    findPersonByMobile('13900001234')?.id,
  ])
})
