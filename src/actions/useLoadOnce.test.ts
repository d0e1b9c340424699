import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { AbortedError } from '@/api/request'
import { retryFailedRequests } from '@/common/failedRequests'
import { useLoadOnce } from './useLoadOnce'

vi.mock('@/runtime', () => ({ onShow: () => {} }))

test('what got no answer is asked for again, all of it together; what was answered is not', async () => {
  let online = false
  const ask = vi.fn(async () => {
    if (!online) throw new AbortedError()
    return { code: 1 }
  })
  const answered = vi.fn(async () => ({ code: 1 }))
  const states = [ask, ask, answered].map(useLoadOnce)
  await flushPromises()
  expect(states.map(({ value }) => value)).toEqual(['failed', 'failed', 'answered'])
  online = true
  retryFailedRequests()
  await flushPromises()
  expect(states.map(({ value }) => value)).toEqual(['answered', 'answered', 'answered'])
  expect(answered).toHaveBeenCalledOnce()
})
