/*
 * Sends mocked server replies through `enter` and both gates, then checks which words are shown
 * and which page opens. Toast and navigation are mocks, so their last calls are the result. Fake
 * timers step through the second that lies between the words and the page.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { api, type Reply } from '@/api'
import { toast } from '@/common/feedback'
import { $navTo } from '@/actions/navigate'
import { stack } from '@/runtime/stack'
import { store } from '@/store'
import { enter, type Gate } from './enter'
import { gates } from './gates'

vi.mock('@/common/feedback', () => ({ toast: vi.fn(), $Loading: vi.fn() }))
vi.mock('@/actions/navigate', () => ({ $navTo: vi.fn() }))

/**
 * Both API methods share this mock, so a test sets one reply whichever gate it enters.
 */
const answer = vi.fn<() => Promise<Reply>>()
vi.spyOn(api.merchant, 'Merchant_status').mockImplementation(answer as never)
vi.spyOn(api.auto_setOrder, 'loginStaff').mockImplementation(answer as never)

beforeEach(() => {
  vi.useFakeTimers()
  // Forgets the recorded calls, which `said` and `opened` read, but keeps the implementations set
  // above.
  vi.clearAllMocks()
})

const said = () => vi.mocked(toast).mock.lastCall?.[0]
const opened = () => vi.mocked($navTo).mock.lastCall?.[0]

const form = '/pages/my/merchans_apply/merchans_apply'
const office = '/pages/appmerchant/index/index'

test.each([
  ['merchant', 1, { status: 2 }, undefined, office],
  ['merchant', 1, { status: '2' }, undefined, office],
  ['merchant', 1, { status: 1 }, '您还不是商户', form],
  ['merchant', 1, '', '您还不是商户', form],
  ['merchant', 0, null, '您还不是商户', undefined],
  ['staff', 1, { merchant_message_id: 11, staff_auth: '1,2' }, undefined, '/pages/staff/index/index'],
  ['staff', 1, { merchant_message_id: '' }, '您还不是店员', form],
  ['staff', 0, null, '您还不是店员', form],
] as const)('%s with code %s and %o', async (gate, code, data, words, page) => {
  answer.mockResolvedValue({ code, msg: '', data })
  const done = enter<unknown>(gates[gate] as Gate)
  await vi.advanceTimersByTimeAsync(900)
  expect(said()).toBe(words)
  // At 900 ms the words are there but the page must still wait. Without words there is no wait, so
  // the page may already be open.
  if (words) expect(opened()).toBeUndefined()
  await vi.advanceTimersByTimeAsync(100)
  await done
  expect(opened()).toBe(page)
})

test('staff bring along what they may do', async () => {
  answer.mockResolvedValue({ code: 1, msg: '', data: { merchant_message_id: 11, staff_auth: '1,2' } })
  // The timers aren't advanced here, so this would hang if `enter` waited although there are no
  // words to read.
  await enter(gates.staff)
  expect(store.userInfo.staff_auth).toBe('1,2')
})

test('whoever has left the page is not sent to the form', async () => {
  answer.mockResolvedValue({ code: 1, msg: '', data: '' })
  const done = enter(gates.merchant)
  await vi.advanceTimersByTimeAsync(500)
  // Halfway through the wait another page comes to the top, as if the user had moved on.
  stack.top = { id: 'another' } as never
  await vi.advanceTimersByTimeAsync(500)
  await done
  expect(opened()).toBeUndefined()
})
