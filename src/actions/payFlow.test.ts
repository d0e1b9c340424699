/*
 * Follows an order through `payFlow` to the call that ends the payment. The `$pay` methods and the
 * navigation functions are mocks, so a test sees which of them ran last and with what, while
 * `send` plays the server. The table covers each way to pay, and the other tests cover refusals,
 * double taps and missing preconditions.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Reply } from '@/api'
import { $pay } from './pay'
import { storage } from '@/common/storage'
import { push, replace, replaceUrl } from '@/runtime'
import { payFlow, type PayType } from './payFlow'

vi.mock('./pay', () => ({ $pay: { wxpay: vi.fn(), alipay: vi.fn(), appletPay: vi.fn() } }))
vi.mock('./user', () => ({ $getUserInfo: vi.fn() }))
vi.mock('@/runtime', async (original) => ({
  ...(await original<object>()),
  push: vi.fn(),
  replace: vi.fn(),
  replaceUrl: vi.fn(),
}))

const paid: Reply<any> = { code: 1, msg: '', data: { prepayid: 'p1' } }
const order = () => ({ order_type: 25, money: 88 })
const result = '/pages/my/order/order'

beforeEach(() => {
  vi.clearAllMocks()
  storage.set('token_mobile', 'token')
})

// The columns are the type, extra options, the fields that `send` adds to the order, the call that
// ends the payment, and its arguments. `undefined` in the fourth column means that the server
// isn't asked: the mini program gets the order directly.
test.each([
  ['WeChat', 1, {}, undefined, $pay.appletPay, [{ ...order(), type: 1 }]],
  ['WeChat in the app', 1, { weChatInApp: true }, { type: 1 }, $pay.wxpay, [paid.data, 25, result]],
  ['Alipay', 2, {}, { type: 2 }, $pay.alipay, [paid, 25, result]],
  ['balance', 4, {}, { type: 4, password: '123456' }, replaceUrl, [result]],
  ['talent wallet', 5, {}, { type: 5 }, replaceUrl, [result]],
] as const)('%s', async (_, type, plan, sent, end, given) => {
  const send = vi.fn(async () => paid)
  await payFlow({ order, result, send, ...plan })(type, type === 4 ? '123456' : undefined)
  expect(send.mock.calls).toEqual(sent ? [[{ ...order(), ...sent }]] : [])
  expect(vi.mocked(end).mock.calls).toEqual([given])
  // Also makes sure that none of the other three ways ran.
  const ends = [$pay.appletPay, $pay.wxpay, $pay.alipay, replaceUrl]
  expect(ends.filter((one) => vi.mocked(one).mock.calls.length > 0)).toEqual([end])
})

test('a refused payment stays on the page and can be tried again; two at once are one', async () => {
  // Holds the `resolve` of the latest request, so the test decides when the server answers. The
  // second `pay` runs while `underWay` is still true and returns without a request.
  let answer: (reply: Reply<any>) => void = () => {}
  const send = vi.fn(() => new Promise<Reply<any>>((resolve) => (answer = resolve)))
  const pay = payFlow({ order, send })
  const first = pay(4, '111111')
  await pay(4, '222222')
  expect(send).toHaveBeenCalledTimes(1)
  answer({ code: 0, msg: '支付密码不对', data: null })
  await first
  expect(replace).not.toHaveBeenCalled()

  // `pay` reaches `send` before its first `await`, so `answer` already belongs to this second
  // request on the next line.
  const second = pay(4, '123456')
  answer(paid)
  await second
  expect(replace).toHaveBeenCalledWith('pages/publicPage/successpay', { type: 25 })
})

test('nothing is paid without an order or a signed-in user', async () => {
  const send = vi.fn(async () => paid)
  // Type 1 leaves for the mini program before `send`, and type 4 goes through it, so both paths
  // need the check.
  const ways: PayType[] = [1, 4]
  for (const way of ways) await payFlow({ order: () => undefined, send })(way)
  storage.remove('token_mobile')
  for (const way of ways) await payFlow({ order, send })(way)
  expect(send).not.toHaveBeenCalled()
  expect($pay.appletPay).not.toHaveBeenCalled()
  expect(push).toHaveBeenCalledWith('pages/login/login')
})
