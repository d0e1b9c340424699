/*
 * Checks that `retryFailedRequests` reruns every failed loader of `useLoadOnce` and leaves a
 * loader alone once it got code 1.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { AbortedError } from '@/api/request'
import { retryFailedRequests } from '@/common/failedRequests'
import { useLoadOnce } from './useLoadOnce'

// With `onShow` doing nothing, only `retryFailedRequests` can trigger a second attempt.
vi.mock('@/runtime', () => ({ onShow: () => {} }))

test('retries all failed requests together, but no successful ones', async () => {
  let isOnline = false
  const loadIfOnline = vi.fn(async () => {
    if (!isOnline) throw new AbortedError()
    return { code: 1 }
  })
  const loadSuccessfully = vi.fn(async () => ({ code: 1 }))
  // Two loaders share one mock, so both have to recover through the same retry.
  const states = [loadIfOnline, loadIfOnline, loadSuccessfully].map(useLoadOnce)
  await flushPromises()
  expect(states.map(({ value }) => value)).toEqual(['failed', 'failed', 'answered'])
  isOnline = true
  retryFailedRequests()
  await flushPromises()
  expect(states.map(({ value }) => value)).toEqual(['answered', 'answered', 'answered'])
  expect(loadSuccessfully).toHaveBeenCalledOnce()
})
