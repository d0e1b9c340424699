/*
 * Checks who may stay on pages that need a login or an approved merchant. The runtime is mocked,
 * so each test registers a page, sets the login state and server reply, and then calls the
 * captured listeners by hand to play the page being shown or the login ending. Calls to `push`,
 * `back` and `toast` reveal whether the user was sent to the login, turned away or told why.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { api, AbortedError } from '@/api'
import { toast } from '@/common/feedback'
import { $emit, back, push } from '@/runtime'
import { confirmLeave } from '@/runtime/confirmLeave'
import { stack } from '@/runtime/stack'
import { store } from '@/store'
import { requireMerchant, requireLoginOnShow } from './pageAccess'

let show: () => unknown
let expireLogin: () => void
vi.mock('@/common/feedback', async (real) => ({ ...(await real<object>()), toast: vi.fn(), $Loading: vi.fn() }))
vi.mock('@/runtime', async (real) => ({
  ...(await real<object>()),
  back: vi.fn(),
  push: vi.fn(),
  // Each registration replaces the last one, so `show()` plays only the page registered most
  // recently.
  onShow: (listener: () => unknown) => (show = listener),
  createPageCheck: () => () => true,
  useEvent: (_: string, listener: () => void) => (expireLogin = listener),
}))
vi.mock('@/runtime/confirmLeave', () => ({ confirmLeave: vi.fn(async () => true) }))
// Clears the recorded calls but keeps the implementations, so `confirmLeave` still agrees by
// default.
beforeEach(() => void vi.clearAllMocks())

test('closes the page if the user leaves the login page without logging in, but asks once if a form is unsent', async () => {
  const load = vi.fn()
  store.login = false
  requireLoginOnShow(load)
  void show()
  expect(push).toHaveBeenCalledWith('pages/login/login', { url: stack.top?.url })
  // The user declines to leave once. The second show below must not ask again, which is why one
  // call is expected after two shows.
  vi.mocked(confirmLeave).mockResolvedValueOnce(false)
  await show()
  await show()
  expect(confirmLeave).toHaveBeenCalledOnce()
  expect(back).not.toHaveBeenCalled()
  expect(push).toHaveBeenCalledOnce()
  expect(load).not.toHaveBeenCalled()
  store.login = true
  void show()
  expect(load).toHaveBeenCalledOnce()

  // A login in between starts a new round: the first show opens the login page again, and the
  // second closes the page.
  store.login = false
  void show()
  await show()
  expect(back).toHaveBeenCalledOnce()
  store.login = true
  void show()

  // The login expires while the page is open, and several requests report it.
  store.login = false
  expireLogin()
  expireLogin()
  // Two pushes came from shows and one from the expired login, although it was reported twice.
  expect(push).toHaveBeenCalledTimes(3)
})

// Status 2 is accepted as text too, but not when the reply's code is 0.
test.each([
  [{ code: 1, data: { status: '2' } }, true, undefined],
  [{ code: 1, data: { status: 1 } }, false, '您还不是商户'],
  [{ code: 1, data: null }, false, '您还不是商户'],
  [{ code: 0, msg: '系统繁忙', data: { status: 2 } }, false, '系统繁忙'],
  [undefined, false, '网络不太好，请稍后再试'],
])('opens merchant pages only for approved merchants: %o', async (reply, isAllowed, message) => {
  vi.spyOn(api.merchant, 'Merchant_status').mockImplementation((async () => {
    if (!reply) throw new AbortedError('gone')
    return reply
  }) as never)
  // Forgets the role kept from the previous row, so that each row is decided by its own reply.
  $emit('userChanged', undefined)
  store.login = true
  const onAllowed = vi.fn()
  void requireMerchant().then(onAllowed)
  await show()
  expect(onAllowed).toHaveBeenCalledTimes(isAllowed ? 1 : 0)
  expect(back).toHaveBeenCalledTimes(isAllowed ? 0 : 1)
  expect(vi.mocked(toast).mock.lastCall?.[0]).toBe(message)
})

test('still lets merchants in if there is no response, but not the next user', async () => {
  const status = vi.spyOn(api.merchant, 'Merchant_status').mockResolvedValue({ code: 1, data: { status: 2 } } as never)
  store.login = true
  void requireMerchant()
  await show()
  // The first visit has stored status 2, which must admit the user while requests fail. After
  // `userChanged` the same failure closes the page.
  status.mockRejectedValue(new AbortedError('gone'))
  const onAllowed = vi.fn()
  void requireMerchant().then(onAllowed)
  await show()
  expect(onAllowed).toHaveBeenCalled()
  $emit('userChanged', undefined)
  void requireMerchant()
  await show()
  expect(back).toHaveBeenCalledOnce()
})

test.each([
  [{ code: 0, msg: '您的店铺已关闭' }, '您的店铺已关闭'],
  [{ code: 1, data: { status: 3 } }, '您还不是商户'],
])('closes merchant pages for a former merchant, as soon as the server replies with %o', async (reply, message) => {
  const status = vi.spyOn(api.merchant, 'Merchant_status').mockResolvedValue({ code: 1, data: { status: 2 } } as never)
  store.login = true
  void requireMerchant()
  await show()
  expect(back).not.toHaveBeenCalled()
  // A reply that did arrive outweighs the approval stored by the first visit.
  status.mockResolvedValue(reply as never)
  const onAllowed = vi.fn()
  void requireMerchant().then(onAllowed)
  await show()
  expect(onAllowed).not.toHaveBeenCalled()
  expect(back).toHaveBeenCalledOnce()
  expect(vi.mocked(toast).mock.lastCall?.[0]).toBe(message)
})
