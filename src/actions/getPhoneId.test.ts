/*
 * Checks how a phone gets its id for voucher draws and how ids are matched against it. Each test
 * starts with empty storage and no push id, then moves a fake clock past or short of the 15-second
 * wait.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/common/storage'
import { store } from '@/store'
import { getPhoneId, isIdOfThisPhone } from './getPhoneId'

// The app has just started, and the phone has no push id yet.
beforeEach(() => {
  vi.useFakeTimers({ now: 0 })
  localStorage.clear()
  store.cid = ''
  // Vitest runs the returned function after each test, so real timers and the empty push id are
  // restored.
  return () => {
    vi.useRealTimers()
    store.cid = ''
  }
})

test('creates a permanent id for a phone without a push service', async () => {
  const draws = Promise.all([getPhoneId(), getPhoneId()])
  // At 14 seconds both calls are still polling, so nothing may be saved yet. Two more seconds pass
  // the 15,000 ms limit.
  await vi.advanceTimersByTimeAsync(14_000)
  expect(storage.get('phoneId')).toBeUndefined()
  await vi.advanceTimersByTimeAsync(2000)
  const [id, secondId] = await draws
  expect(id).toMatch(/^\w{32}$/)
  expect(secondId).toBe(id)
  // The created id must not become the push id, because no push service knows it.
  expect(store.cid).toBe('')

  storage.clearUserData()
  store.cid = 'late push id'
  expect(await getPhoneId()).toBe(id)
  expect(await isIdOfThisPhone(id)).toBe(true)
})

test('keeps the first push id after the push service has changed it', async () => {
  const draw = getPhoneId()
  store.cid = 'push id'
  await vi.advanceTimersByTimeAsync(1000)
  expect(await draw).toBe('push id')
  store.cid = 'new push id'
  expect(await getPhoneId()).toBe('push id')
  // Unknown ids don't wait here, because a push id is already set.
  expect(await Promise.all(['push id', 'new push id', 'other', '', undefined].map(isIdOfThisPhone))).toEqual([
    true,
    true,
    false,
    false,
    false,
  ])
})

test('waits for the push id before checking an id, but creates none', async () => {
  const isWinner = isIdOfThisPhone('push id')
  await vi.advanceTimersByTimeAsync(1000)
  store.cid = 'push id'
  await vi.advanceTimersByTimeAsync(1000)
  expect(await isWinner).toBe(true)
  expect(storage.get('phoneId')).toBeUndefined()
})
