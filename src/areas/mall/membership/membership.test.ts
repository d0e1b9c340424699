/*
 * Covers three separate parts of the membership area: the payment request for a plan, the month
 * arithmetic for a leader's term, and the paged sum of commissions. The API methods are replaced
 * by spies, which are restored after each test.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { OrderKind } from '@/records/orderKind'
import { store } from '@/store'
import { addOneMonth, loadTotalCommission } from './groupLeader'
import { createPlanPayHandler, memberTaskPlans } from './plans'

vi.mock('@/runtime', async (original) => ({ ...(await original<object>()), replaceUrl: vi.fn() }))
afterEach(() => vi.restoreAllMocks())

test('paying for a plan sends its price and duration', async () => {
  store.login = true
  store.userInfo = { id: 345 }
  const pay = vi.spyOn(api.payment, 'CZ_doPay').mockResolvedValue({ code: 0, msg: '余额不足', data: null } as never)
  // Index 1 is the plan for 88 yuan and 180 days. The 4 ends up as `type` in the request, next to
  // the password.
  await createPlanPayHandler(OrderKind.membership, () => memberTaskPlans[1]!)(4, { password: '123456' })
  expect(pay).toHaveBeenCalledWith({
    total_money: 88,
    money: 88,
    user_id: 345,
    order_type: 25,
    vip_time: 180 * 86_400,
    pay_mode: 'app',
    type: 4,
    password: '123456',
  })
})

// December rolls over into the next year. January 31 first becomes March 3, and `setDate(0)` then
// goes back to February 28.
test.each([
  ['2026-12-20T15:41:23', '2027-01-20T15:41:23'],
  ['2026-03-20T08:05:00', '2026-04-20T08:05:00'],
  ['2027-01-31T09:00:00', '2027-02-28T09:00:00'],
])('one month after %s is %s', (date, oneMonthLater) => {
  expect(addOneMonth(new Date(date))).toEqual(new Date(oneMonthLater))
})

test('adds up the commissions of all pages, but counts a repeated page only once', async () => {
  const pages = [
    [
      { id: 1, order_price: '10' },
      { id: 2, order_price: 2.5 },
    ],
    [{ id: 3, order_price: '0.30' }, null],
    [],
  ]
  const shareOrder = vi.spyOn(api.user, 'share_order')
  shareOrder.mockImplementation((async ({ page }: { page: number }) => ({
    code: 1,
    msg: '',
    data: pages[page - 1],
  })) as never)
  // 1000 + 250 + 30 cents. The null row adds nothing, and the empty third page ends the loop.
  expect((await loadTotalCommission()).data.cents).toBe(1280)
  // Now each page number returns the same rows, so loading stops at page 2 with 1000 + 250 cents.
  shareOrder.mockResolvedValue({ code: 1, msg: '', data: pages[0] } as never)
  expect((await loadTotalCommission()).data.cents).toBe(1250)
})
