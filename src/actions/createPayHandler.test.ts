/*
 * Drives `createPayHandler` with the dialogs, the navigation and the payment apps mocked, and
 * checks what is sent, where the user ends up and when he is asked about an earlier payment. The
 * handler's lock and the records of earlier payments are shared by all handlers and outlive a
 * test. So each test gets a user of its own, and the timers are run out at its end. Time has two
 * sources here: fake timers for the pause before the next page, and the `Date.now` spy for the age
 * of records.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { NoResponseError, type Reply } from '@/api'
import { showConfirm, askYesNo, toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import { push, pushUrl, refetchTopPage, replace, replaceUrl } from '@/runtime'
import { parseUrl } from '@/runtime/pageUrl'
import { restorePersistedState, getPersistedState } from '@/runtime/persist'
import { stack } from '@/runtime/stack'
import { store } from '@/store'
import { $pay } from './pay'
import { createTalentPayer } from './payer'
import type { PayType } from '@/records/payType'
import { createPayHandler } from './createPayHandler'
import { $getUserInfo } from './user'

vi.mock('./user', () => ({ $getUserInfo: vi.fn(async () => false), waitForUser: vi.fn() }))
vi.mock('@/common/feedback', () => ({
  $Loading: vi.fn(),
  showConfirm: vi.fn(),
  askYesNo: vi.fn(),
  toast: vi.fn(),
  toastSuccess: vi.fn(),
}))
// `ensureLoaded` waits for its promises and then gives true whatever they resolve to, since an
// array is truthy. So the false from `$getUserInfo` stops no payment; a test that wants the login
// to end must change `store.login`. Everything not listed here stays real, such as the check
// whether the user is still on the page.
vi.mock('@/runtime', async (original) => ({
  ...(await original<object>()),
  emitToTopPage: vi.fn(),
  ensureLoaded: vi.fn(async (...needed: unknown[]) => Boolean(await Promise.all(needed))),
  ensurePageLoaded: vi.fn(async () => true),
  push: vi.fn(),
  pushUrl: vi.fn(),
  refetchTopPage: vi.fn(),
  replace: vi.fn(async () => true),
  replaceUrl: vi.fn(async () => true),
}))
const wxpay = vi.spyOn($pay, 'wxpay')
const alipay = vi.spyOn($pay, 'alipay')
const appletPay = vi.spyOn($pay, 'appletPay')

/**
 * Code 1 means success. There is no `pay_info.url` in it, so Alipay goes through `$pay.alipay`
 * instead of opening a payment page.
 */
const paid: Reply<unknown> = { code: 1, msg: '', data: { prepayid: 'p1' } }
const order = () => ({ order_type: 25, money: 88 })
const result = '/pages/my/order/order'

/**
 * The URL serves as the page's id too. Opening the same URL again therefore counts as returning to
 * the same page, and another query makes another page.
 */
const openPage = (url: string) => void (stack.top = { id: url, path: parseUrl(url).path, url } as never)

/**
 * Without a value set by a test, the spy lets the real time through.
 */
const clock = vi.spyOn(Date, 'now')
/** The phone has closed the app in the back, and brings its pages back as they were when it went there. */
function comeBackAfter(minutes: number) {
  const now = Date.now()
  // The state is captured with the clock set back and restored with the clock at the present. At
  // minute 52 with 29 minutes away, it is the state of minute 23 that comes back.
  clock.mockReturnValue(now - minutes * 60_000)
  storage.set('hidden', Date.now())
  const left = getPersistedState()
  // Removed between capture and restore, so that these records can only come back out of the
  // captured state.
  storage.remove('unsure')
  clock.mockReturnValue(now)
  restorePersistedState(left)
}

let user = 0
beforeEach(() => {
  // What one person may have paid already is no question for the next.
  store.userInfo = { id: ++user }
  // `Date` is not among the faked ones, so running timers doesn't make a record older. Only
  // `clock` does that.
  vi.useFakeTimers({ toFake: ['setTimeout', 'setInterval', 'clearInterval'] })
  vi.clearAllMocks()
  // For `appletPay`, true only means that the mini program has opened. The handler marks a payment
  // there as done only on 'paid', so in these tests it stays unconfirmed.
  for (const one of [wxpay, alipay, appletPay]) one.mockResolvedValue(true)
  store.login = true
  openPage('/pages/publicPage/pay?merchant_id=11')
  return async () => {
    // Ends the pause after a successful payment, which holds the handler's lock. Left pending, it
    // would make the first payment of the next test return false. It must run before the real
    // timers are back.
    await vi.runAllTimersAsync()
    vi.useRealTimers()
    clock.mockReset()
  }
})

// The columns are name, payment type, extra options, the fields that `send` gets besides the
// order, the function where the payment must end, and its arguments. With undefined in the fourth
// column, `send` must not be called at all, because the mini program receives the order itself.
test.each([
  ['WeChat', 1, {}, undefined, appletPay, [{ ...order(), type: 1 }]],
  ['WeChat in the app', 1, { weChatInApp: true }, { type: 1 }, wxpay, [paid.data, 25, result]],
  [
    'WeChat in the app, as it turns out',
    1,
    { weChatInApp: (): boolean => true },
    { type: 1 },
    wxpay,
    [paid.data, 25, result],
  ],
  [
    'WeChat outside the app, as it turns out',
    1,
    { weChatInApp: (): boolean => false },
    undefined,
    appletPay,
    [{ ...order(), type: 1 }],
  ],
  ["WeChat's browser", 3, {}, { type: 3 }, wxpay, [paid.data, 25, result]],
  ['Alipay', 2, {}, { type: 2 }, alipay, [paid, 25, result]],
  ['balance', 4, {}, { type: 4, password: '123456' }, replaceUrl, [result]],
  ['talent wallet', 5, {}, { type: 5 }, replaceUrl, [result]],
  ['a way of its own', undefined, {}, {}, replaceUrl, [result]],
] as const)('%s', async (_, type, plan, sent, end, given) => {
  const send = vi.fn(async () => paid)
  // The sheet closes with the answer, before the next page opens.
  expect(await createPayHandler({ order, next: result, send, ...plan })(type, type === 4 ? '123456' : undefined)).toBe(
    true,
  )
  // Payments that the server takes itself open the next page only after 1000 ms, so `replaceUrl`
  // has no call before this.
  await vi.runAllTimersAsync()
  expect(send.mock.calls).toEqual(sent ? [[{ ...order(), ...sent }]] : [])
  expect(vi.mocked(end).mock.calls).toEqual([given])
  const ends = [appletPay, wxpay, alipay, replaceUrl]
  // Exactly one of the four ends was reached, so no payment goes two ways.
  expect(ends.filter((one) => vi.mocked(one).mock.calls.length > 0)).toEqual([end])
})

test('two payments at once are one, on whatever page, until the next page is there', async () => {
  let answer: (reply: Reply<unknown>) => void = () => {}
  const send = vi.fn(() => new Promise<Reply<unknown>>((resolve) => (answer = resolve)))
  const pay = createPayHandler({ order, send })
  // Not awaited. The lock is set before the handler's first `await`, so it already holds on the
  // next line.
  const first = pay(4, '111111')
  expect(await pay(4, '222222')).toBe(false)
  // Another handler is refused too, because the lock belongs to the module and not to the handler.
  expect(await createPayHandler({ order })(1)).toBe(false)
  // The checks before the request are asynchronous. Only after them is `send` called and `answer`
  // replaced by the real resolver.
  await flushPromises()
  answer({ code: 0, msg: '支付密码不对', data: null })
  expect(await first).toBe(false)
  expect(toast).toHaveBeenCalledWith('支付密码不对')

  const second = pay(4, '123456')
  await flushPromises()
  answer(paid)
  expect(await second).toBe(true)
  // The lock now stands at 'paid' until the reading time is over, so this tap does nothing,
  // although the payment before has already resolved.
  expect(await pay(4, '123456')).toBe(false)
  await vi.runAllTimersAsync()
  expect(send).toHaveBeenCalledTimes(2)
  expect(appletPay).not.toHaveBeenCalled()
  expect(replace).toHaveBeenCalledWith('pages/publicPage/successpay', { type: 25, order_id: undefined })
})

test('whoever has left the page is not sent on, and pays the same again only if he wants to', async () => {
  const send = vi.fn(async () => paid)
  const pay = createPayHandler({ order, send })
  // The user leaves while the request is under way. The money is taken all the same, so the page
  // he is on now is reloaded instead of being replaced.
  send.mockImplementationOnce(async () => {
    openPage('/pages/tabBar/my/my')
    return paid
  })
  expect(await pay(4, '123456')).toBe(true)
  await vi.runAllTimersAsync()
  expect(replace).not.toHaveBeenCalled()
  expect(refetchTopPage).toHaveBeenCalledOnce()

  // Same URL, so he is back on the page he paid from. The handler kept a record because he had
  // left it, and that leads to the question. Declining still gives true, since the sheet should
  // close.
  openPage('/pages/publicPage/pay?merchant_id=11')
  vi.mocked(askYesNo).mockResolvedValue(false)
  expect(await pay(4, '123456')).toBe(true)
  expect(askYesNo).toHaveBeenCalledWith(expect.objectContaining({ title: expect.stringMatching(/ 已经付好了$/) }))
  expect(send).toHaveBeenCalledOnce()
})

test('after a lost answer the user is asked before anything else is paid', async () => {
  const send = vi.fn(async (): Promise<Reply<unknown>> => Promise.reject(new NoResponseError('')))
  const pay = createPayHandler({ order, send })
  vi.mocked(showConfirm).mockResolvedValue(false)
  // What was only to be prepared has cost nothing.
  await expect(pay(2)).rejects.toBeInstanceOf(NoResponseError)
  // Here the server itself would have taken the money, so the lost answer leaves a record. The
  // result is true because there is nothing to try again before the user has checked.
  expect(await pay(4, '123456')).toBe(true)
  expect(showConfirm).toHaveBeenCalledTimes(1)

  send.mockResolvedValue(paid)
  const other = createPayHandler({ order: () => ({ money: 5 }), send })
  vi.mocked(askYesNo).mockResolvedValue(undefined)
  // The back key only closes the question.
  expect(await other(4, '123456')).toBe(false)
  vi.mocked(askYesNo).mockResolvedValue(false)
  expect(await other(4, '123456')).toBe(true)
  await flushPromises()
  // The two are the Alipay preparation and the payment whose answer was lost. Neither attempt at
  // the other order got as far as sending.
  expect(send).toHaveBeenCalledTimes(2)
  // There the order will stand that may have been paid, not the one that is asked about.
  expect(pushUrl).toHaveBeenCalledExactlyOnceWith('/pages/my/check/check')
  vi.mocked(askYesNo).mockResolvedValue(true)
  expect(await pay(4, '123456')).toBe(true)
  await vi.runAllTimersAsync()
  // No fourth question: the successful payment has settled the lost one. It leaves no record of
  // its own, because the user is still on the page and the order carries no number or id.
  expect(await pay(4, '123456')).toBe(true)
  expect(askYesNo).toHaveBeenCalledTimes(3)
})

test('who pays something else all the same is asked once more where he pays the lost one again', async () => {
  const send = vi.fn(async () => paid).mockRejectedValueOnce(new NoResponseError(''))
  vi.mocked(askYesNo).mockResolvedValue(true)
  const asked: number[] = []
  // The answer for ticket 1 gets lost. Ticket 2 brings the question, and paying on marks the lost
  // payment as passed, so ticket 3 goes through without one. Ticket 1 is the same order again,
  // which is asked about even when passed: 0, 1, 1, 2.
  for (const ticketing_id of [1, 2, 3, 1]) {
    await createPayHandler({ order: () => ({ order_type: 18, ticketing_id }), send })(4, '123456')
    await vi.runAllTimersAsync()
    asked.push(vi.mocked(askYesNo).mock.calls.length)
  }
  expect(asked).toEqual([0, 1, 1, 2])
})

test('whose login has ended signs in before he is asked, since his balance would be the old one', async () => {
  const send = vi.fn(async (): Promise<Reply<unknown>> => Promise.reject(new NoResponseError('')))
  const pay = createPayHandler({ order, send })
  await pay(4, '123456')
  await vi.runAllTimersAsync()
  // Set only now, because showing the unknown result of the first payment also calls
  // `$getUserInfo` and would use up this single answer.
  vi.mocked($getUserInfo).mockImplementationOnce(async () => void (store.login = false))
  void pay(4, '123456')
  await flushPromises()
  expect(askYesNo).not.toHaveBeenCalled()
  expect(push).toHaveBeenCalledWith('pages/login/login', { url: stack.top?.url })
  expect(send).toHaveBeenCalledOnce()
})

test('what the mini program has got is paid again only if the user wants it, whatever he has chosen since', async () => {
  vi.mocked(askYesNo).mockResolvedValue(false)
  let coupon: number | undefined = 7
  const pay = createPayHandler({ order: () => ({ order_type: 1, money: 60, coupon }) })
  await pay(1)
  // Spent, and no longer applied.
  coupon = undefined
  // Balance after WeChat is recognized as the same order, too, because the record is made from the
  // order without its payment type.
  for (const way of [1, 4] as const) {
    await flushPromises()
    // The sheet closes, so that he sees his orders.
    expect(await pay(way)).toBe(true)
  }
  expect(vi.mocked(pushUrl).mock.calls).toEqual([[result], [result]])
  await flushPromises()
  // Another order doesn't make one forget this one. On the page that lists them, it doesn't open once more.
  openPage(`${result}?status=1`)
  const other = createPayHandler({ order: () => ({ order_type: 1, goods_message: [{ id: 5 }] }) })
  // The first tap on the other order pays it, as the earlier record is neither the same order nor
  // a lost answer. The second tap and the return to the first order are questioned and declined.
  // The page with the orders is already open, so it is reloaded each time.
  for (const [one, times] of [
    [other, 0],
    [other, 1],
    [pay, 2],
  ] as const) {
    expect(await one(1)).toBe(true)
    await flushPromises()
    expect(refetchTopPage).toHaveBeenCalledTimes(times)
  }
  expect(pushUrl).toHaveBeenCalledTimes(2)
  expect(appletPay).toHaveBeenCalledTimes(2)

  // Of some the server knows whether they are paid.
  openPage('/pages/my/driverorder/orderdetail?id=9')
  // The server refuses with code 0, so the handler stops before it opens the mini program or keeps
  // a record.
  const check = vi.fn(async () => ({ ...paid, code: 0, msg: '订单不用付款' }))
  expect(await createPayHandler({ order, checkUnpaid: check })(1)).toBe(false)
  expect(appletPay).toHaveBeenCalledTimes(2)
})

test('the same breakfast is bought without a question some minutes later, also if the phone has closed the app', async () => {
  const pay = createPayHandler({ order })
  // Eleven minutes after the last payment nothing is asked, one minute after it the question
  // comes: 0 to 11 passes, 11 to 12 asks, 12 to 23 passes. At 52 the 29 minutes in the back don't
  // count, so it asks again, and at 63 it passes.
  const minutes = [0, 11, 12, 23, 52, 63]
  const asked: number[] = []
  for (const [at, minute] of minutes.entries()) {
    // Another page each time, because on the same page the doubt lasts far longer, as the next
    // test shows.
    openPage(`/pages/publicPage/pay?merchant_id=11&at=${at}`)
    clock.mockReturnValue(minute * 60_000)
    // After half an hour in WeChat he has only just paid there.
    if (minute === 52) comeBackAfter(29)
    await pay(1)
    await flushPromises()
    asked[at] = vi.mocked(askYesNo).mock.calls.length
  }
  expect(asked).toEqual([0, 0, 1, 1, 2, 2])
})

test('on the page where something was paid in WeChat it is doubted for half a day, also if the phone has closed the app', async () => {
  const pay = createPayHandler({ order })
  const noon = new Date().setHours(12, 19, 0, 0)
  const asked: unknown[][] = []
  // The page stays the same for all four attempts. Three and five hours later the payment is still
  // doubted, 18 hours later no more.
  for (const hours of [0, 3, 5, 18]) {
    clock.mockReturnValue(noon + hours * 3_600_000)
    if (hours === 5) comeBackAfter(20)
    // Cleared in each round, so that an entry of `asked` holds the questions of that round alone.
    vi.mocked(askYesNo).mockClear()
    await pay(1)
    await flushPromises()
    asked.push(vi.mocked(askYesNo).mock.calls.map(([{ title }]) => title))
  }
  const question = '今天 12:19 在微信付好了吗？'
  expect(asked).toEqual([[], [question], [question], []])
})

test('a paid order whose page comes back as before is paid again only if its user wants that', async () => {
  const send = vi.fn(async () => paid)
  const pay = createPayHandler({ order, send })
  const other = createPayHandler({ order: () => ({ order_type: 18, ticketing_id: 1 }), send })
  for (const one of [pay, other, pay]) {
    await one(4, '123456')
    // Just the reading time of 1000 ms, after which the lock is open for the next payment.
    await vi.advanceTimersByTimeAsync(1000)
  }
  // The first order is paid twice here without a question, since its page is still open and the
  // order has no number. Only the restored page makes the same order doubtful.
  expect(askYesNo).not.toHaveBeenCalled()
  comeBackAfter(20)
  vi.mocked(askYesNo).mockResolvedValue(false)
  await pay(4, '123456')
  await other(4, '123456')
  const paidAlready = expect.stringMatching(/ 已经付好了$/)
  expect(vi.mocked(askYesNo).mock.calls.map(([{ title }]) => title)).toEqual([paidAlready, paidAlready])
  await createPayHandler({ order: () => ({ order_type: 18, ticketing_id: 2 }), send })(4, '123456')
  // Three payments before the app was closed and the one for ticket 2, which was never paid
  // before. The two declined ones sent nothing.
  expect(send).toHaveBeenCalledTimes(4)
})

test('a refusal, or giving up, says nothing of the payment before whose answer was lost', async () => {
  const send = vi.fn(async () => paid).mockRejectedValueOnce(new NoResponseError(''))
  const pay = createPayHandler({ order, send })
  const inApp = createPayHandler({ order, send, weChatInApp: true })
  vi.mocked(askYesNo).mockResolvedValue(true)
  await pay(4, '123456')
  await vi.runAllTimersAsync()
  // The refusal concerns this attempt only. The record of the lost answer must survive it, and
  // also the two attempts below that are given up in the payment apps, where undoing the new
  // record must bring back the old one.
  send.mockResolvedValueOnce({ ...paid, code: 0 })
  await pay(4, '111111')
  wxpay.mockResolvedValueOnce(false)
  await inApp(1)
  appletPay.mockResolvedValueOnce(false)
  await pay(1)
  await pay(4, '123456')
  await vi.runAllTimersAsync()
  expect(vi.mocked(askYesNo).mock.calls.map(([{ title }]) => title)).toEqual(Array(4).fill('上一笔可能已经付过了'))
  // The payment before went through and settled the lost one, so the count stays at four.
  await pay(4, '123456')
  expect(askYesNo).toHaveBeenCalledTimes(4)
})

test('a lost answer is still asked about hours later, and after somebody else had the phone', async () => {
  const send = vi.fn(async () => paid).mockRejectedValueOnce(new NoResponseError(''))
  const pay = createPayHandler({ order, send })
  // The lost payment begins at time 0, so the hours further down are its age.
  clock.mockReturnValue(0)
  storage.remove('unsure')
  storage.switchToUser(user)
  await pay(4, '123456')
  await vi.runAllTimersAsync()
  // Signing out clears the user's data but must not lose the record. The next user pays an equal
  // order unasked, because records belong to a user.
  storage.clearUserData()
  store.userInfo = { id: ++user }
  await pay(4, '123456')
  await vi.runAllTimersAsync()
  expect(askYesNo).not.toHaveBeenCalled()

  store.userInfo = { id: user - 1 }
  // At 11 hours the question comes and is closed unanswered, which leaves the record in place. At
  // 13 hours the count is still 1, so the record has expired by then.
  for (const [hours, times] of [
    [11, 1],
    [13, 1],
  ] as const) {
    clock.mockReturnValue(hours * 3_600_000)
    vi.mocked(askYesNo).mockResolvedValue(undefined)
    await pay(4, '123456')
    await vi.runAllTimersAsync()
    expect(askYesNo).toHaveBeenCalledTimes(times)
  }
  expect(storage.get('unsure')).toEqual([])
})

// An ended login shows in the code or, with code 0, only in the message. Other refusals with code
// 0 must not lead to the login page.
test.each([
  [{ code: 401, msg: '' }, true],
  [{ code: 302, msg: '' }, true],
  [{ code: 0, msg: 'token已过期' }, true],
  [{ code: 0, msg: '余额不足' }, false],
])('%o ends the login: %s', async (reply, ended) => {
  await createPayHandler({ order, send: async () => ({ ...reply, data: null }) })(4, '123456')
  const login = ['pages/login/login', { url: stack.top?.url }]
  expect(vi.mocked(push).mock.calls).toEqual(ended ? [login] : [])
})

test('the mini program gets no order from somebody whose login has ended', async () => {
  // The user's data is reloaded before the mini program opens, and here this reveals that the
  // login has ended.
  vi.mocked($getUserInfo).mockImplementationOnce(async () => (store.login = false))
  expect(await createPayHandler({ order: () => ({ money: 70 }) })(1)).toBe(false)
  expect(appletPay).not.toHaveBeenCalled()
  expect(push).toHaveBeenCalledExactlyOnceWith('pages/login/login', { url: stack.top?.url })
})

test('an order that exists already is asked about wherever it is paid again, and no other one of its list is', async () => {
  vi.mocked(askYesNo).mockResolvedValue(false)
  const pay = (orderid: number) => createPayHandler({ order: () => ({ order_type: 20, orderid, money: 60 }) })(1)
  openPage('/pages/userModule/housekeeping/housekeepingOrder')
  await pay(1)
  await flushPromises()
  // Order 2 has the same kind, price and page as order 1, and only its id tells them apart.
  await pay(2)
  await flushPromises()
  expect(askYesNo).not.toHaveBeenCalled()
  openPage('/pages/userModule/housekeeping/orderDetail?id=1')
  // The page is another one now, so the id alone must lead back to the earlier payment.
  await pay(1)
  expect(askYesNo).toHaveBeenCalledOnce()
  expect(appletPay).toHaveBeenCalledTimes(2)

  // A request for doors and an order may have the same number.
  for (const kind of ['order_door_id', 'order_id']) {
    openPage(`/pages/doorDupplyChain/buyWood/lijipay?${kind}=7`)
    await createPayHandler({ order: () => ({ [kind]: 7, payment_order: 1 }) })(1)
    await flushPromises()
  }
  expect(askYesNo).toHaveBeenCalledOnce()
})

test('nothing is paid without an order; without a signed-in user only where guests may pay', async () => {
  const send = vi.fn(async () => paid)
  const ways: PayType[] = [1, 4]
  // Without an order the handler stops before it keeps a record or opens anything, so the attempts
  // below start afresh.
  for (const way of ways) await createPayHandler({ order: () => undefined, send })(way)
  store.login = false
  for (const way of ways) await createPayHandler({ order, send })(way)
  expect(send).not.toHaveBeenCalled()
  expect(appletPay).not.toHaveBeenCalled()
  expect(push).toHaveBeenCalledTimes(2)
  // Guests may pay only with type 1. The balance would need a login even with `allowGuests`.
  await createPayHandler({ order: () => ({ money: 7 }), allowGuests: true })(1)
  expect(appletPay).toHaveBeenCalledTimes(1)
  openPage('/pages/index/school/index')
  await createPayHandler({ order, send, allowGuests: true, weChatInApp: true })(1)
  expect(send).toHaveBeenCalledTimes(1)
})

test('what is reserved first belongs to the order; nothing is paid without it', async () => {
  const reserve = vi.fn(async (): Promise<{ recid: number } | undefined> => undefined)
  const send = vi.fn(async () => paid)
  const plan = { order, send, reserve }
  // A failed reservation has already told the user why, so both ways end with false and nothing is
  // sent or opened.
  expect(await createPayHandler(plan)(1)).toBe(false)
  expect(await createPayHandler({ ...plan, weChatInApp: true })(1)).toBe(false)
  expect([...appletPay.mock.calls, ...send.mock.calls]).toEqual([])
  reserve.mockResolvedValue({ recid: 7 })
  await createPayHandler({ ...plan, weChatInApp: true })(1)
  await vi.runAllTimersAsync()
  await createPayHandler(plan)(1)
  // The reserved fields are merged into the request after the payment type and reach `send` and
  // the mini program alike.
  expect(send).toHaveBeenCalledWith({ ...order(), type: 1, recid: 7 })
  expect(appletPay).toHaveBeenCalledWith({ ...order(), type: 1, recid: 7 })
})

test("within WeChat's own browser a guest pays there, with the account that WeChat has named", async () => {
  const agent = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 MicroMessenger/8.0')
  // WeChat's bridge reports through a callback. 'cancel' makes the payment false and takes its
  // record back, so the second attempt below needs no question.
  const invoke = vi.fn((_name, _order, done) => done({ err_msg: 'get_brand_wcpay_request:cancel' }))
  vi.stubGlobal('WeixinJSBridge', { invoke })
  store.login = false
  storage.set('openid', 'payer')
  // The time stamp comes as a number but must reach the bridge as a string, 5 as '5'.
  const prepared = vi.fn(async () => ({ ...paid, data: { pay_info: { appId: 'a', timeStamp: 5, paySign: 's' } } }))
  const pay = createPayHandler({ order, allowGuests: true, prepareForWeChatBrowser: prepared, next: result })
  expect(await pay(1)).toBe(false)
  // The sheet asked for type 1. In this browser the handler turns it into 3 and adds the stored
  // `openid`.
  expect(prepared).toHaveBeenCalledWith({ ...order(), type: 3, openid: 'payer' })
  expect(invoke.mock.calls[0]?.[1]).toMatchObject({ appId: 'a', timeStamp: '5', paySign: 's' })
  invoke.mockImplementation((_name, _order, done) => done({ err_msg: 'get_brand_wcpay_request:ok' }))
  expect(await pay(1)).toBe(true)
  expect(replaceUrl).toHaveBeenCalledExactlyOnceWith(result)
  expect(appletPay).not.toHaveBeenCalled()
  agent.mockRestore()
  vi.unstubAllGlobals()
})

test("the talent portal's user pays with its own login, and is led back to that one", async () => {
  const send = vi.fn(async (): Promise<Reply<unknown>> => ({ code: 401, msg: '', data: null }))
  const pay = createPayHandler({ order, send, payer: createTalentPayer() })
  const login = ['pages/userModule/talent/signIn/signIn', { url: stack.top?.url }]
  // The app's own login doesn't count.
  await pay()
  expect([send.mock.calls.length, vi.mocked(push).mock.calls]).toEqual([0, [login]])
  store.login = false
  storage.set('talent_token', 'talent')
  // Now the token lets the request go out although the app's login is gone. The server answers
  // 401, which leads to the portal's login page a second time.
  await pay()
  expect([send.mock.calls.length, vi.mocked(push).mock.calls]).toEqual([1, [login, login]])
  storage.remove('talent_token')
})
