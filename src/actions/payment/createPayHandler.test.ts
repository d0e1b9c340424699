/*
 * Drives `createPayHandler` from the tap on a payment type to the page that follows. Feedback,
 * navigation and the requests for the user are mocks, and three `$pay` methods are spies, so a
 * test can read which payment ran, which questions `askYesNo` got and where the user was sent.
 * What the app remembers about earlier payments outlives a single handler; tests steer it through
 * the user, the clock and the page in `stack.top`. A handler may go on working after its promise
 * has resolved, which is why tests flush promises or run the timers before they check the outcome.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { NoResponseError, type Reply } from '@/api'
import { showConfirm, askYesNo, toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import { OrderKind } from '@/records/orderKind'
import type { PayType } from '@/records/payType'
import { push, pushUrl, refetchTopPage, replace, replaceUrl } from '@/runtime'
import { pageUrl, parseUrl } from '@/runtime/pageUrl'
import { restorePersistedState, getPersistedState } from '@/runtime/persist'
import { stack } from '@/runtime/stack'
import { store } from '@/store'
import { $getUserInfo, reloadUser } from '../user'
import { createPayHandler } from './createPayHandler'
import { $pay } from './pay'
import { createTalentPayer } from './payer'
import { findCancelWarning } from './unconfirmedPayments'

// By default the server confirms the user and the login stays as it is. A test lets the login
// expire by replacing one call with a function that sets `store.login` to false.
vi.mock('../user', () => ({
  $getUserInfo: vi.fn(async () => false),
  reloadUser: vi.fn(async () => ({ code: 1 })),
  waitForUserOnly: vi.fn(),
}))
vi.mock('@/common/feedback', () => ({
  $Loading: vi.fn(),
  showConfirm: vi.fn(),
  askYesNo: vi.fn(),
  toast: vi.fn(),
  // Forwards the message whatever the time, so that tests find it in the calls of `toast`.
  toastIfNoneSince: (_time: number, message: string) => toast(message),
  toastSuccess: vi.fn(),
}))
// Keeps the real runtime except for what would navigate or load. `ensureLoaded` waits for its
// arguments and turns a rejection into false instead of throwing. `replace` and `replaceUrl`
// report true, as if the next page had opened.
vi.mock('@/runtime', async (original) => ({
  ...(await original<object>()),
  emitToTopPage: vi.fn(),
  ensureLoaded: vi.fn(async (...needed: unknown[]) =>
    Promise.all(needed).then(
      () => true,
      () => false,
    ),
  ),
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

const paid: Reply<unknown> = { code: 1, msg: '', data: { prepayid: 'p1' } }
/**
 * A function, so that each payment gets a fresh object. The fields describe a purchase but contain
 * no id or number of an existing order. That is why the same purchase may be repeated later
 * without a question, while tests about one particular order add a field such as `ticketing_id` or
 * `orderid`.
 */
const order = () => ({
  order_type: OrderKind.membership,
  total_money: 88,
  money: 88,
  user_id: 1,
  vip_time: 86_400,
  pay_mode: 'app',
})
const resultPage = '/pages/my/order/order'

/**
 * Puts a page on top without real navigation. The address doubles as the id: opening the same
 * address again brings back the same page, and a different query makes another one. The unsent
 * field shows whether a payment has cleared the form, and tests can register hooks in the empty
 * map.
 */
const openPage = (url: string) =>
  void (stack.top = {
    id: url,
    path: parseUrl(url).path,
    url,
    unsentFields: { remarks: 'important' },
    hooks: new Map(),
  } as never)

/**
 * The tests set the time through this spy. Until a test gives it a value, it returns the real
 * time.
 */
const clock = vi.spyOn(Date, 'now')
/** Simulates that the phone has closed the app in the background, and that the user reopens it after some minutes. */
function reopenAppAfter(minutes: number) {
  // The state is saved with the clock set back, so that it dates from the moment when the app was
  // hidden. With 20 minutes at 17:19, 'hidden' becomes 16:59, and the state is restored at 17:19
  // again.
  const now = Date.now()
  clock.mockReturnValue(now - minutes * 60_000)
  storage.set('hidden', Date.now())
  const savedState = getPersistedState()
  // Removes the stored list, so that records found after the restart must come from `savedState`.
  storage.remove('unsure')
  clock.mockReturnValue(now)
  restorePersistedState(savedState)
}

let user = 0
beforeEach(() => {
  // Each test has a new user, who isn't asked about the payments of earlier tests.
  store.userInfo = { id: ++user }
  // `Date` isn't faked, because the tests control it through `clock`. Running the timers therefore
  // finishes delayed steps without making earlier payments any older.
  vi.useFakeTimers({ toFake: ['setTimeout', 'setInterval', 'clearInterval'] })
  vi.clearAllMocks()
  // `clearAllMocks` forgets the calls but keeps the implementations. A result that an earlier test
  // has set for one of these spies is replaced here.
  for (const method of [wxpay, alipay, appletPay]) method.mockResolvedValue(true)
  store.login = true
  openPage('/pages/publicPage/pay?merchant_id=11')
  // Vitest runs the returned function after each test. Only one payment can be under way in the
  // whole app, so one that still waits for a timer would block the first payment of the next test.
  // The timers must run before the real ones come back.
  return async () => {
    await vi.runAllTimersAsync()
    vi.useRealTimers()
    clock.mockReset()
  }
})

// The columns are the payment type, extra options, the fields that `send` gets on top of the
// order, the call that ends the payment, and its arguments. `undefined` as the fourth column means
// that `send` isn't called, because the mini program receives the order itself. `weChatInApp` may
// be a value or a function, which is why both forms appear. In the last row no type is given, and
// the order is sent without a `type` field.
test.each([
  ['the WeChat mini program', 1, {}, undefined, appletPay, [{ ...order(), type: 1 }]],
  ['WeChat Pay', 1, { weChatInApp: true }, { type: 1 }, wxpay, [paid.data, 25, resultPage]],
  [
    'WeChat Pay, decided when the user pays',
    1,
    { weChatInApp: (): boolean => true },
    { type: 1 },
    wxpay,
    [paid.data, 25, resultPage],
  ],
  [
    'the WeChat mini program, decided when the user pays',
    1,
    { weChatInApp: (): boolean => false },
    undefined,
    appletPay,
    [{ ...order(), type: 1 }],
  ],
  ["WeChat's built-in browser", 3, {}, { type: 3 }, wxpay, [paid.data, 25, resultPage]],
  ['Alipay', 2, {}, { type: 2 }, alipay, [paid, 25, resultPage]],
  ['the balance', 4, {}, { type: 4, password: '123456' }, replaceUrl, [resultPage]],
  ['the talent wallet', 5, {}, { type: 5 }, replaceUrl, [resultPage]],
  ['a request without a payment type', undefined, {}, {}, replaceUrl, [resultPage]],
] as const)('pays with %s', async (_, type, options, sentFields, finalCall, finalArguments) => {
  const send = vi.fn(async () => paid)
  // The talent portal has a login of its own. The token is removed at the end of the test, since
  // `beforeEach` doesn't clear the storage.
  if (type === 5) storage.set('talent_token', 'talent')
  const pay = createPayHandler({ order, next: resultPage, send, ...options })
  // The promise resolves before the next page opens, so that the payment sheet closes immediately.
  expect(await pay(type, { password: '123456' })).toBe(true)
  await vi.runAllTimersAsync()
  expect(send.mock.calls).toEqual(sentFields ? [[{ ...order(), ...sentFields }]] : [])
  expect(vi.mocked(finalCall).mock.calls).toEqual([finalArguments])
  // Compares all four possible endings, so a payment that ran in two ways would fail here.
  const finalCalls = [appletPay, wxpay, alipay, replaceUrl]
  expect(finalCalls.filter((call) => vi.mocked(call).mock.calls.length > 0)).toEqual([finalCall])
  // After a successful payment the form counts as sent, so leaving the page needs no question.
  expect(stack.top?.unsentFields).toEqual({})
  storage.remove('talent_token')
})

const shopOrder = {
  order_type: 1,
  address_id: 3,
  goods_message: [
    { id: 5, norm_id: 2, num: 1, good_introduce: '现磨' },
    { id: 6, num: 3 },
  ],
}
const [flour, rice] = shopOrder.goods_message
const orderChange = '订单有变动，请核对后支付'
const priceChange = '价格有变动，请核对订单'
// Each row names what the reload changes and the message that the user then sees. The sheet has
// shown an amount of 55: 60 stops the payment, and so does 0. If both the order and the amount
// change, as in the row with the order paid elsewhere, the message about the order wins. The last
// row reorders the products, changes a description and adds `openid`, none of which alters what is
// bought, so the payment goes on.
test.each<[string, { order?: object; amount?: number }, string | undefined]>([
  ['nothing', {}, undefined],
  ['the price', { amount: 60 }, priceChange],
  ['the price, which is now unknown because a fee hasn’t loaded', { amount: 0 }, priceChange],
  ['a quantity', { order: { ...shopOrder, goods_message: [flour, { ...rice, num: 1 }] } }, orderChange],
  ['the address', { order: { ...shopOrder, address_id: 4 } }, orderChange],
  ['a coupon that is used up', { order: { ...shopOrder, user_third_coupon_id: [] } }, orderChange],
  ['the order, which has been paid on another phone', { order: undefined, amount: 0 }, orderChange],
  ['only the payment that is due', { order: { ...shopOrder, payment_order: 2 } }, orderChange],
  [
    'only descriptions, the order of the products, and the user’s `openid`',
    { order: { ...shopOrder, openid: 'o1', goods_message: [rice, { ...flour, good_introduce: '石磨' }] } },
    undefined,
  ],
])('loads the order again before the payment, and only pays if nothing has changed: %s', async (_, change, message) => {
  const shown = { order: { ...shopOrder, user_third_coupon_id: [7] } as object | undefined, amount: 55 }
  const reload = () => {
    // Adds the coupon to each changed order unless the row sets its own, so that the coupon
    // differs only in the row about it. An `undefined` order stays undefined.
    const order = change.order && { user_third_coupon_id: [7], ...change.order }
    // `'order' in change` tells a row that removes the order from a row that doesn't mention it.
    // In the second case the last argument is false, which `Object.assign` ignores, and the shown
    // order stays.
    Object.assign(shown, change, 'order' in change && { order })
  }
  // The handler runs this hook before it pays. Both `order` and `getAmount` read from `shown`, so
  // they give the new values afterwards.
  stack.top!.hooks.set('beforePayment', new Set([reload]))
  const send = vi.fn(async () => paid)
  const pay = createPayHandler({ order: () => shown.order, send })
  // The payment sheet closes in any case.
  expect(await pay(4, { getAmount: () => shown.amount })).toBe(true)
  expect([send.mock.calls.length, vi.mocked(toast).mock.lastCall?.[0]]).toEqual(message ? [0, message] : [1, undefined])
})

test('pays nothing if the user closes the payment sheet meanwhile, or if the server refuses to send the user', async () => {
  const send = vi.fn(async () => paid)
  const pay = createPayHandler({ order, send })
  expect(await pay(4, { isCancelled: () => true })).toBe(false)
  const busyReply = { code: 0, msg: '系统繁忙', data: {} }
  // Takes two busy replies, because the handler repeats the request after the first. With only
  // one, the payment would go through. The user sees the message once, not once per attempt.
  vi.mocked(reloadUser).mockResolvedValueOnce(busyReply).mockResolvedValueOnce(busyReply)
  expect(await pay(4)).toBe(false)
  expect([send.mock.calls, vi.mocked(toast).mock.calls]).toEqual([[], [['系统繁忙']]])
})

test('allows only one payment at a time, until the next page has opened', async () => {
  // Holds the `resolve` of the latest request, so that the test decides when the server replies.
  let receiveReply: (reply: Reply<unknown>) => void = () => {}
  const send = vi.fn(() => new Promise<Reply<unknown>>((resolve) => (receiveReply = resolve)))
  const pay = createPayHandler({ order, send })
  const firstPayment = pay(4, { password: '111111' })
  expect(await pay(4, { password: '222222' })).toBe(false)
  // A second handler is refused as well: the lock covers the app, not just the handler that
  // started the payment.
  expect(await createPayHandler({ order })(1)).toBe(false)
  // The handler first asks for the user, and only then calls `send`. Without this pause,
  // `receiveReply` could still be the empty function, and the first payment would never end.
  await flushPromises()
  receiveReply({ code: 0, msg: '支付密码不对', data: null })
  expect(await firstPayment).toBe(false)
  expect(toast).toHaveBeenCalledWith('支付密码不对')
  expect(stack.top?.unsentFields).toEqual({ remarks: 'important' })

  const secondPayment = pay(4, { password: '123456' })
  await flushPromises()
  receiveReply(paid)
  expect(await secondPayment).toBe(true)
  // The second payment has succeeded, but the timers haven't run and the next page isn't open yet.
  // A tap in this gap must not pay again.
  expect(await pay(4, { password: '123456' })).toBe(false)
  await vi.runAllTimersAsync()
  expect(send).toHaveBeenCalledTimes(2)
  expect(appletPay).not.toHaveBeenCalled()
  expect(replace).toHaveBeenCalledWith('pages/publicPage/successpay', { type: 25, order_id: undefined })
})

test('stays on the current page if the user has left the payment page, and asks before a second payment', async () => {
  const send = vi.fn(async () => paid)
  const pay = createPayHandler({ order, send })
  // Opens another page while the request is under way, as if the user had left before the server
  // replied. The payment still counts, but the new page is only refreshed instead of being
  // replaced by the result page.
  send.mockImplementationOnce(async () => {
    openPage('/pages/tabBar/my/my')
    return paid
  })
  expect(await pay(4, { password: '123456' })).toBe(true)
  await vi.runAllTimersAsync()
  expect(replace).not.toHaveBeenCalled()
  expect(refetchTopPage).toHaveBeenCalledOnce()

  // The user returns to the same address. The earlier payment ended without leading away from this
  // page, so the handler asks first. The answer false sends nothing, yet the promise gives true,
  // which closes the payment sheet.
  openPage('/pages/publicPage/pay?merchant_id=11')
  vi.mocked(askYesNo).mockResolvedValue(false)
  expect(await pay(4, { password: '123456' })).toBe(true)
  expect(askYesNo).toHaveBeenCalledWith(expect.objectContaining({ title: expect.stringMatching(/ 已支付成功$/) }))
  expect(send).toHaveBeenCalledOnce()
})

test('asks before the same order is paid again, even if Alipay has reported the first payment', async () => {
  const questionCounts: number[] = []
  for (const isPaid of [undefined, null, true]) {
    vi.mocked(askYesNo).mockClear()
    alipay.mockResolvedValue(isPaid as boolean | undefined)
    const pay = createPayHandler({
      // The id differs in each round ('undefined', 'null', 'true'), so a question can only be
      // about the payment from the same round. The three results cover an unknown outcome as well
      // as a reported success.
      order: () => ({ order_type: 18, ticketing_id: String(isPaid) }),
      send: async () => paid,
    })
    await pay(2)
    await flushPromises()
    await pay(2)
    questionCounts.push(vi.mocked(askYesNo).mock.calls.length)
  }
  expect(questionCounts).toEqual([1, 1, 1])
  // The server may not have registered the payment yet.
  expect(askYesNo).toHaveBeenCalledWith(
    expect.objectContaining({ content: '到账需要一点时间。继续支付将再次扣款。', confirmText: '再次支付' }),
  )
})

test('asks before any other payment after a lost response', async () => {
  const send = vi.fn(async (): Promise<Reply<unknown>> => Promise.reject(new NoResponseError('')))
  const pay = createPayHandler({ order, send })
  vi.mocked(showConfirm).mockResolvedValue(false)
  // The Alipay payment was only being prepared, so no money has moved.
  await expect(pay(2)).rejects.toBeInstanceOf(NoResponseError)
  expect(await pay(4, { password: '123456' })).toBe(true)
  expect(showConfirm).toHaveBeenCalledTimes(1)

  // From here on the server answers again, but the lost response is still on record and also
  // concerns a different order.
  send.mockResolvedValue(paid)
  const payOtherOrder = createPayHandler({ order: () => ({ money: 5 }), send })
  vi.mocked(askYesNo).mockResolvedValue(undefined)
  // The back button only closes the question.
  expect(await payOtherOrder(4, { password: '123456' })).toBe(false)
  vi.mocked(askYesNo).mockResolvedValue(false)
  expect(await payOtherOrder(4, { password: '123456' })).toBe(true)
  await flushPromises()
  expect(send).toHaveBeenCalledTimes(2)
  // This page shows the order that may already be paid, not the one that the user wants to pay now.
  expect(pushUrl).toHaveBeenCalledExactlyOnceWith('/pages/my/check/check')
  // Answering yes pays despite the lost response. That payment succeeds and its next page opens,
  // so the last call pays without another question. The three questions are the closed one, the
  // refusal and this one.
  vi.mocked(askYesNo).mockResolvedValue(true)
  expect(await pay(4, { password: '123456' })).toBe(true)
  await vi.runAllTimersAsync()
  expect(await pay(4, { password: '123456' })).toBe(true)
  expect(askYesNo).toHaveBeenCalledTimes(3)
})

test('asks about a payment without a response once, and again only before the same order is paid', async () => {
  const send = vi.fn(async () => paid).mockRejectedValueOnce(new NoResponseError(''))
  vi.mocked(askYesNo).mockResolvedValue(true)
  // Ticket 1 gets no response, so ticket 2 brings up the question. After that answer ticket 3 is
  // paid without one, but a second payment for ticket 1 asks again: 0, 1, 1, 2.
  const questionCounts: number[] = []
  for (const ticketing_id of [1, 2, 3, 1]) {
    await createPayHandler({ order: () => ({ order_type: 18, ticketing_id }), send })(4, { password: '123456' })
    await vi.runAllTimersAsync()
    questionCounts.push(vi.mocked(askYesNo).mock.calls.length)
  }
  expect(questionCounts).toEqual([0, 1, 1, 2])
})

test('opens the login page before asking if the login has expired, since the balance would be outdated', async () => {
  const send = vi.fn(async (): Promise<Reply<unknown>> => Promise.reject(new NoResponseError('')))
  const pay = createPayHandler({ order, send })
  await pay(4, { password: '123456' })
  await vi.runAllTimersAsync()
  // The first payment has left a record without a response. Before the handler asks about it, it
  // requests the user, and this call ends the login. The login page must come first, and nothing
  // more is sent.
  vi.mocked($getUserInfo).mockImplementationOnce(async () => void (store.login = false))
  void pay(4, { password: '123456' })
  await flushPromises()
  expect(askYesNo).not.toHaveBeenCalled()
  expect(push).toHaveBeenCalledWith('pages/login/login', { url: stack.top?.url })
  expect(send).toHaveBeenCalledOnce()
})

test('asks before an order is sent to the mini program again, even with a different pickup card', async () => {
  vi.mocked(askYesNo).mockResolvedValue(false)
  const couponOrder = { order_type: OrderKind.coupon, shop_id: 11, supplement: '', niu_ka: 0, pay_mode: 'app' }
  let pickupCards = [7]
  const pay = createPayHandler({
    // The handler reads `pickupCards` at each payment, so the same handler later produces an order
    // without the card. That order must still be recognized as the one already sent.
    order: () => ({ ...couponOrder, coupon_id: 4, user_third_coupon_id: pickupCards }),
  })
  await pay(1)
  // The card is used up.
  pickupCards = []
  // Switching from WeChat to the balance doesn't avoid the question, because what is bought stays
  // the same.
  for (const type of [1, 4] as const) {
    await flushPromises()
    // The payment sheet closes, so that the user can see the orders.
    expect(await pay(type)).toBe(true)
  }
  expect(vi.mocked(pushUrl).mock.calls).toEqual([[resultPage], [resultPage]])
  await flushPromises()
  // The app still asks after the user has paid a different order. If the order list is already open, it only reloads.
  openPage(`${resultPage}?status=1`)
  // Another coupon makes another order. It is paid once without a question, then asked about like
  // the first. In the loop the number is the count of reloads so far: the answer false reloads the
  // order list, which is already on top despite its `status` query, so `pushUrl` isn't called
  // again.
  const payOtherOrder = createPayHandler({
    order: () => ({ ...couponOrder, coupon_id: 5, user_third_coupon_id: [] }),
  })
  for (const [payOrder, reloadCount] of [
    [payOtherOrder, 0],
    [payOtherOrder, 1],
    [pay, 2],
  ] as const) {
    expect(await payOrder(1)).toBe(true)
    await flushPromises()
    expect(refetchTopPage).toHaveBeenCalledTimes(reloadCount)
  }
  expect(pushUrl).toHaveBeenCalledTimes(2)
  expect(appletPay).toHaveBeenCalledTimes(2)

  // For some orders, the server can tell whether they are paid.
  openPage('/pages/my/driverorder/orderdetail?id=9')
  // Code 0 means that nothing is due. The handler stops before the mini program opens, and false
  // keeps the payment sheet open.
  const checkUnpaid = vi.fn(async () => ({ ...paid, code: 0, msg: '订单不用付款' }))
  expect(await createPayHandler({ order, checkUnpaid })(1)).toBe(false)
  expect(appletPay).toHaveBeenCalledTimes(2)
})

test('asks before an order is paid again that was created together with its first payment', async () => {
  const products = [{ goods_id: 885001, sku: 3, num: 1 }]
  const send = async () => paid
  vi.mocked(askYesNo).mockResolvedValue(false)
  await createPayHandler({ order: () => ({ order_type: OrderKind.mall, goods: products }), send })(1)
  await flushPromises()
  // The first payment was made before the order had a number, so `out_trade_no` alone can't
  // connect the two. `contents` describes the products instead. The quantity is the text '1' here
  // and the number 1 there, and both must count as equal.
  const payOrder = createPayHandler({
    order: () => ({ out_trade_no: 'QH1', pay_mode: 'app' }),
    send,
    contents: () => ({ goods: products.map((product) => ({ ...product, num: '1' })) }),
  })
  expect(await payOrder(1)).toBe(true)
  await flushPromises()
  expect(appletPay).toHaveBeenCalledOnce()
})

test('doesn’t offer guests the list of their bills, which requires a login', async () => {
  vi.mocked(askYesNo).mockResolvedValue(false)
  store.login = false
  store.userInfo = {}
  const scanOrder = { merchant_id: 11, money: '7', user_coupon_id: '', is_coupon: 0, user_third_coupon_id: '' }
  const payShop = createPayHandler({ order: () => scanOrder, allowGuests: true })
  await payShop(1)
  await flushPromises()
  // Forgets the first payment's calls, so that the checks below concern only the second attempt.
  // Guests get a plain cancel button, no page opens, and the promise gives false.
  vi.clearAllMocks()
  expect(await payShop(1)).toBe(false)
  expect(askYesNo).toHaveBeenCalledWith(expect.objectContaining({ cancelText: '取消' }))
  expect([appletPay.mock.calls, vi.mocked(push).mock.calls, vi.mocked(pushUrl).mock.calls]).toEqual([[], [], []])
})

test('lets users buy the same thing again after ten minutes without a question, even after a restart', async () => {
  const pay = createPayHandler({ order })
  // Minute 11 is more than ten minutes after the first payment, so nothing is asked. Minute 12 is
  // one minute after the second and brings the first question. Minute 23 is free again. At minute
  // 52 the app returns after 29 minutes in the background, which don't count towards the ten, so
  // the payment from minute 23 still raises a question. Minute 63 is free once more.
  const minutes = [0, 11, 12, 23, 52, 63]
  const questionCounts: number[] = []
  for (const [index, minute] of minutes.entries()) {
    // The changing `visit` makes each round a new page. On one and the same page, the handler
    // would keep asking for much longer than ten minutes, as the next test shows.
    openPage(`/pages/publicPage/pay?merchant_id=11&visit=${index}`)
    clock.mockReturnValue(minute * 60_000)
    // The user has spent half an hour in WeChat, so the payment there may be recent.
    if (minute === 52) reopenAppAfter(29)
    await pay(1)
    await flushPromises()
    questionCounts.push(vi.mocked(askYesNo).mock.calls.length)
  }
  expect(questionCounts).toEqual([0, 0, 1, 1, 2, 2])
})

test('asks for 20 hours before a second payment on the same page, even after a restart', async () => {
  const pay = createPayHandler({ order })
  // A fixed time of day makes the title predictable. Three and five hours later it is still the
  // same day, so the question keeps saying 今天 12:19. After 21 hours the payment is older than the
  // limit of 20, and nothing is asked.
  const noon = new Date().setHours(12, 19, 0, 0)
  const questions: unknown[][] = []
  for (const hours of [0, 3, 5, 21]) {
    clock.mockReturnValue(noon + hours * 3_600_000)
    if (hours === 5) reopenAppAfter(20)
    vi.mocked(askYesNo).mockClear()
    await pay(1)
    await flushPromises()
    questions.push(vi.mocked(askYesNo).mock.calls.map(([{ title }]) => title))
  }
  const question = '今天 12:19 的微信支付完成了吗？'
  expect(questions).toEqual([[], [question], [question], []])
})

test('asks before paying again if a restart has restored the page of a paid order', async () => {
  const send = vi.fn(async () => paid)
  const pay = createPayHandler({ order, send })
  const payTicket = createPayHandler({ order: () => ({ order_type: 18, ticketing_id: 1 }), send })
  // Without a restart, the purchase can be repeated once its next page has opened, so the third
  // payment passes without a question. Advancing the timers by a second lets each payment finish
  // before the next begins.
  for (const payOrder of [pay, payTicket, pay]) {
    await payOrder(4, { password: '123456' })
    await vi.advanceTimersByTimeAsync(1000)
  }
  expect(askYesNo).not.toHaveBeenCalled()
  reopenAppAfter(20)
  vi.mocked(askYesNo).mockResolvedValue(false)
  await pay(4, { password: '123456' })
  await payTicket(4, { password: '123456' })
  const alreadyPaid = expect.stringMatching(/ 已支付成功$/)
  expect(vi.mocked(askYesNo).mock.calls.map(([{ title }]) => title)).toEqual([alreadyPaid, alreadyPaid])
  // Ticket 2 was never paid, so no question holds it up. Together with the three payments before
  // the restart, `send` has run four times; the two refused ones added nothing.
  await createPayHandler({ order: () => ({ order_type: 18, ticketing_id: 2 }), send })(4, { password: '123456' })
  expect(send).toHaveBeenCalledTimes(4)
})

test('keeps asking about a lost response until the same order is paid successfully', async () => {
  const send = vi.fn(async () => paid).mockRejectedValueOnce(new NoResponseError(''))
  const pay = createPayHandler({ order, send })
  const payWithWeChat = createPayHandler({ order, send, weChatInApp: true })
  vi.mocked(askYesNo).mockResolvedValue(true)
  await pay(4, { password: '123456' })
  await vi.runAllTimersAsync()
  // A refused request, a cancelled WeChat payment and an unopened mini program say nothing about
  // the first payment, so its question returns each time. The fourth question precedes a payment
  // that succeeds, which settles the matter: the last call asks nothing.
  send.mockResolvedValueOnce({ ...paid, code: 0 })
  await pay(4, { password: '111111' })
  wxpay.mockResolvedValueOnce(false)
  await payWithWeChat(1)
  appletPay.mockResolvedValueOnce(false)
  await pay(1)
  await pay(4, { password: '123456' })
  await vi.runAllTimersAsync()
  const mayBePaid = expect.stringMatching(/^今天 \d+:\d\d 的付款可能已成功$/)
  expect(vi.mocked(askYesNo).mock.calls.map(([{ title }]) => title)).toEqual(Array(4).fill(mayBePaid))
  await pay(4, { password: '123456' })
  expect(askYesNo).toHaveBeenCalledTimes(4)
})

test('asks about a lost response for 20 hours, even if another user has logged in meanwhile', async () => {
  const send = vi.fn(async () => paid).mockRejectedValueOnce(new NoResponseError(''))
  const pay = createPayHandler({ order, send })
  clock.mockReturnValue(0)
  // Starts with an empty list, since the last line of the test compares the whole list.
  storage.remove('unsure')
  storage.switchToUser(user)
  await pay(4, { password: '123456' })
  await vi.runAllTimersAsync()
  // Logging out and in as another user must neither show that user the question nor delete the
  // record. The first user still finds it after returning.
  storage.clearUserData()
  store.userInfo = { id: ++user }
  await pay(4, { password: '123456' })
  await vi.runAllTimersAsync()
  expect(askYesNo).not.toHaveBeenCalled()

  store.userInfo = { id: user - 1 }
  // After 19 hours the question appears, and closing it leaves the record in place. After 21 hours
  // the count stays at 1, because the record has expired. The empty list at the end shows that
  // expired records are also deleted.
  for (const [hours, questionCount] of [
    [19, 1],
    [21, 1],
  ] as const) {
    clock.mockReturnValue(hours * 3_600_000)
    vi.mocked(askYesNo).mockResolvedValue(undefined)
    await pay(4, { password: '123456' })
    await vi.runAllTimersAsync()
    expect(askYesNo).toHaveBeenCalledTimes(questionCount)
  }
  expect(storage.get('unsure')).toEqual([])
})

// An expired login arrives as code 401 or 302, or as code 0 with a message about the token. An
// ordinary refusal such as an insufficient balance must keep the user on the page. The login page
// receives the address of the current page.
test.each([
  [{ code: 401, msg: '' }, true],
  [{ code: 302, msg: '' }, true],
  [{ code: 0, msg: 'token已过期' }, true],
  [{ code: 0, msg: '余额不足' }, false],
])('after the reply %o, opens the login page: %s', async (reply, opensLogin) => {
  await createPayHandler({ order, send: async () => ({ ...reply, data: null }) })(4, { password: '123456' })
  const loginPage = ['pages/login/login', { url: stack.top?.url }]
  expect(vi.mocked(push).mock.calls).toEqual(opensLogin ? [loginPage] : [])
})

test('opens the login page instead of the mini program if the login has expired', async () => {
  // The mini program reports nothing back about the login, so the handler has to find out from the
  // server before it opens the mini program.
  vi.mocked(reloadUser).mockImplementationOnce(async () => void (store.login = false))
  expect(await createPayHandler({ order })(1)).toBe(false)
  expect(appletPay).not.toHaveBeenCalled()
  expect(push).toHaveBeenCalledExactlyOnceWith('pages/login/login', { url: stack.top?.url })
})

test('asks whether to log in or to pay as a guest if the login expires before or during a payment', async () => {
  const scanOrder = { merchant_id: 11, money: '7', is_coupon: 0, user_third_coupon_id: '' }
  const createScanPayment = (merchant_id: number) =>
    createPayHandler({
      // The coupon belongs to the user, so the order changes when the login ends. `getAmount`
      // follows it: 5 with the coupon, 7 without.
      order: () => ({ ...scanOrder, merchant_id, user_coupon_id: store.login ? 4 : '' }),
      allowGuests: true,
    })
  const pay = createScanPayment(11)
  const getAmount = () => (store.login ? 5 : 7)
  // While `store.login` is false, a token that is still stored tells an expired login from a guest
  // who never had one.
  storage.set('token_mobile', 'expired')
  vi.mocked(reloadUser).mockImplementationOnce(async () => void (store.login = false))
  vi.mocked(askYesNo).mockResolvedValueOnce(undefined)
  expect(await pay(1, { getAmount })).toBe(false)
  // Describes what the sheet showed at first: the amount of 5 with the coupon. The guest now pays
  // 7 for a different order, but has just chosen to do so, so no message about a change may stop
  // the payment.
  const firstSnapshot = { ...pay.getPaymentSnapshot(5), orderFingerprint: 'with the coupon' }
  vi.mocked(askYesNo).mockResolvedValueOnce(false)
  expect(await pay(1, { getAmount, firstSnapshot })).toBe(true)
  expect(vi.mocked(askYesNo).mock.calls.map(([{ title }]) => title)).toEqual(['登录已过期', '登录已过期'])
  expect(appletPay).toHaveBeenCalledExactlyOnceWith({ ...scanOrder, user_coupon_id: '', type: 1 })
  expect(toast).not.toHaveBeenCalled()

  // Ask each question only once, even if the app starts the payment again.
  await flushPromises()
  store.login = true
  vi.mocked(reloadUser).mockImplementationOnce(async () => void (store.login = false))
  // The answers are used in order: yes, pay again although the earlier WeChat payment may be
  // complete, then no, don't log in. If the restart as a guest repeated the first question, there
  // would be three titles.
  vi.mocked(askYesNo).mockClear().mockResolvedValueOnce(true).mockResolvedValueOnce(false)
  expect(await pay(1, { getAmount })).toBe(true)
  const titles = vi.mocked(askYesNo).mock.calls.map(([{ title }]) => title)
  expect(titles).toEqual([expect.stringMatching(/微信支付完成了吗？$/), '登录已过期'])

  // The app may also notice the expired login when it asks about an earlier payment that got no response.
  await flushPromises()
  store.login = true
  const loseResponse = async (): Promise<Reply<unknown>> => Promise.reject(new NoResponseError(''))
  await createPayHandler({ order, send: loseResponse })(4, { password: '123456' })
  vi.mocked($getUserInfo).mockImplementationOnce(async () => void (store.login = false))
  vi.mocked(askYesNo).mockClear().mockResolvedValueOnce(true).mockResolvedValueOnce(false)
  // Merchant 12 hasn't been paid yet, so the first question here is about the lost response of the
  // other order. It is the request before that question that ends the login.
  expect(await createScanPayment(12)(1, { getAmount })).toBe(true)
  expect(vi.mocked(askYesNo).mock.lastCall?.[0].title).toBe('登录已过期')
  expect(appletPay).toHaveBeenCalledTimes(3)
  storage.remove('token_mobile')
})

test('repeats the request for the user before a payment if the server was busy', async () => {
  const send = vi.fn(async () => paid)
  // Only the first reply is busy. The repeated request gets the default reply with code 1, so the
  // user doesn't notice anything.
  vi.mocked(reloadUser).mockResolvedValueOnce({ code: 0, msg: '系统繁忙', data: {} })
  expect(await createPayHandler({ order, send })(4)).toBe(true)
  expect(send).toHaveBeenCalledOnce()
})

test('asks before an existing order is paid again on any page, but not before other orders', async () => {
  vi.mocked(askYesNo).mockResolvedValue(false)
  // Each call creates a new handler, so an order can only be recognized by its `orderid`. The page
  // changes as well between the first and the last payment of order 1.
  const pay = (orderid: number) => createPayHandler({ order: () => ({ order_type: 20, orderid, money: 60 }) })(1)
  openPage('/pages/userModule/housekeeping/housekeepingOrder')
  await pay(1)
  await flushPromises()
  await pay(2)
  await flushPromises()
  expect(askYesNo).not.toHaveBeenCalled()
  openPage('/pages/userModule/housekeeping/orderDetail?id=1')
  await pay(1)
  expect(askYesNo).toHaveBeenCalledOnce()
  expect(appletPay).toHaveBeenCalledTimes(2)

  // The order list pays for an order by its number, and the order's page by its id.
  openPage('/pages/my/order/order')
  const send = async () => paid
  await createPayHandler({ order: () => ({ out_trade_no: 'QH1' }), send })(1)
  await flushPromises()
  openPage('/pages/my/order/order_detail?id=5001')
  // `order_id` doesn't occur in the first payment. `orderNumber` supplies the number 'QH1' under
  // which the list has paid the same order.
  await createPayHandler({ order: () => ({ order_id: 5001 }), send, orderNumber: () => 'QH1' })(1)
  expect(askYesNo).toHaveBeenCalledTimes(2)

  // A request for doors and an order can have the same id.
  for (const orderId of [{ order_door_id: 7 }, { order_id: 7 }]) {
    openPage(pageUrl('pages/doorDupplyChain/buyWood/lijipay', orderId))
    await createPayHandler({ order: () => ({ ...orderId, payment_order: 1, pay_mode: 'app' }) })(1)
    await flushPromises()
  }
  expect(askYesNo).toHaveBeenCalledTimes(2)

  // After a payment from the balance, the server may still return the old data of the order.
  const statusPage = 'pages/my/order/niuOrder'
  const questionCounts: number[] = []
  // All four orders have the id 7. The second payment of 'QH2' is a separate one, since
  // `payment_order` is 2, and 'QH3' is another order by its number. Only the last row repeats a
  // payment exactly and is asked about. The 2 subtracted below are the questions from earlier in
  // this test.
  for (const [orderNumber, payment_order] of [
    ['QH2', 1],
    ['QH2', 2],
    ['QH3', 1],
    ['QH2', 1],
  ]) {
    const order = () => ({ order_id: 7, payment_order, pay_mode: 'app' })
    await createPayHandler({ order, send, orderNumber: () => orderNumber, statusPage })(4, { password: '123456' })
    await vi.runAllTimersAsync()
    questionCounts.push(vi.mocked(askYesNo).mock.calls.length - 2)
  }
  expect(questionCounts).toEqual([0, 0, 0, 1])
  // A recorded payment for 'QH2' also leads to a warning before that order is cancelled. 'QH4' has
  // never been paid and gets none.
  const hasCancelWarning = (orderNumber: string) => Boolean(findCancelWarning(statusPage, orderNumber))
  expect(['QH2', 'QH4'].map(hasCancelWarning)).toEqual([true, false])
})

test('pays nothing without an order or a login, unless guests are allowed', async () => {
  const send = vi.fn(async () => paid)
  const types: PayType[] = [1, 4]
  // Without an order the handler stops silently. The two calls of `push` counted below come from
  // the attempts without a login.
  for (const type of types) await createPayHandler({ order: () => undefined, send })(type)
  store.login = false
  for (const type of types) await createPayHandler({ order, send })(type)
  expect(send).not.toHaveBeenCalled()
  expect(appletPay).not.toHaveBeenCalled()
  expect(push).toHaveBeenCalledTimes(2)
  const scanOrder = { merchant_id: 11, money: '7', user_coupon_id: '', is_coupon: 0, user_third_coupon_id: '' }
  await createPayHandler({ order: () => scanOrder, allowGuests: true })(1)
  expect(appletPay).toHaveBeenCalledTimes(1)
  openPage('/pages/index/school/index')
  await createPayHandler({ order, send, allowGuests: true, weChatInApp: true })(1)
  expect(send).toHaveBeenCalledTimes(1)
})

test('adds the fields of the reservation to the order, and pays nothing if the reservation fails', async () => {
  const reserve = vi.fn(async (): Promise<{ recid: number } | undefined> => undefined)
  const send = vi.fn(async () => paid)
  const options = { order, send, reserve }
  // A failed reservation must stop both routes: the mini program, which bypasses `send`, and the
  // payment in the app, which uses it.
  expect(await createPayHandler(options)(1)).toBe(false)
  expect(await createPayHandler({ ...options, weChatInApp: true })(1)).toBe(false)
  expect([...appletPay.mock.calls, ...send.mock.calls]).toEqual([])
  reserve.mockResolvedValue({ recid: 7 })
  await createPayHandler({ ...options, weChatInApp: true })(1)
  await vi.runAllTimersAsync()
  // The same order has just been paid through the app. Answering yes lets it continue to the mini
  // program, where the reserved `recid` must arrive too.
  vi.mocked(askYesNo).mockResolvedValue(true)
  await createPayHandler(options)(1)
  expect(send).toHaveBeenCalledWith({ ...order(), type: 1, recid: 7 })
  expect(appletPay).toHaveBeenCalledWith({ ...order(), type: 1, recid: 7 })
})

test("lets guests pay in WeChat's built-in browser with the `openid` from WeChat", async () => {
  const userAgent = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 MicroMessenger/8.0')
  // Plays the bridge of WeChat's browser and reports that the user has cancelled. The handler is
  // called with type 1 but prepares type 3, the type for this browser, and adds the stored
  // `openid`. The number 5 in `timeStamp` must reach the bridge as text. Once the bridge reports
  // success instead, the same handler opens the next page.
  const invoke = vi.fn((_name, _order, done) => done({ err_msg: 'get_brand_wcpay_request:cancel' }))
  vi.stubGlobal('WeixinJSBridge', { invoke })
  store.login = false
  storage.set('openid', 'payer')
  const prepareForWeChatBrowser = vi.fn(async () => ({
    ...paid,
    data: { pay_info: { appId: 'a', timeStamp: 5, paySign: 's' } },
  }))
  const pay = createPayHandler({ order, allowGuests: true, prepareForWeChatBrowser, next: resultPage })
  expect(await pay(1)).toBe(false)
  expect(prepareForWeChatBrowser).toHaveBeenCalledWith({ ...order(), type: 3, openid: 'payer' })
  expect(invoke.mock.calls[0]?.[1]).toMatchObject({ appId: 'a', timeStamp: '5', paySign: 's' })
  invoke.mockImplementation((_name, _order, done) => done({ err_msg: 'get_brand_wcpay_request:ok' }))
  expect(await pay(1)).toBe(true)
  expect(replaceUrl).toHaveBeenCalledExactlyOnceWith(resultPage)
  expect(appletPay).not.toHaveBeenCalled()
  // The browser name and the bridge are global and would otherwise turn later tests into payments
  // within WeChat.
  userAgent.mockRestore()
  vi.unstubAllGlobals()
})

test('requires a login to the talent portal for payments from the talent wallet', async () => {
  const send = vi.fn(async (): Promise<Reply<unknown>> => ({ code: 401, msg: '', data: null }))
  const pay = createPayHandler({ order, send, payer: createTalentPayer() })
  const loginPage = ['pages/userModule/talent/signIn/signIn', { url: stack.top?.url }]
  // The login to the app itself isn't enough.
  await pay()
  expect([send.mock.calls.length, vi.mocked(push).mock.calls]).toEqual([0, [loginPage]])
  // Now the situation is reversed: logged in to the portal but not to the app. The request is
  // sent, and the 401 in reply leads to the portal's login page, not to the app's. Together with
  // the first attempt, that page has been opened twice.
  store.login = false
  storage.set('talent_token', 'talent')
  await pay()
  expect([send.mock.calls.length, vi.mocked(push).mock.calls]).toEqual([1, [loginPage, loginPage]])
  // Each login creates a new token, so recognize the payer by the account. This also works after a password reset,
  // which doesn't store `talent_user_account`.
  storage.set('lastTalentAccount', 'xiaoman')
  expect(createTalentPayer().id()).toBe('xiaoman')
  storage.remove('talent_token', 'lastTalentAccount')
})
