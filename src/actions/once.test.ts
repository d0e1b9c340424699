/*
 * Checks that requests without a response run again together on one call, while an answered
 * request isn't repeated.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { NoAnswer } from '@/api/request'
import { askAgain } from '@/common/unanswered'
import { useOnce } from './once'

// With `onShow` stubbed, only `askAgain` can trigger the second attempt.
vi.mock('@/runtime', () => ({ onShow: () => {} }))

test('what got no answer is asked for again, all of it together; what was answered is not', async () => {
  let online = false
  const ask = vi.fn(async () => {
    if (!online) throw new NoAnswer()
    return { code: 1 }
  })
  const answered = vi.fn(async () => ({ code: 1 }))
  // Each `useOnce` call keeps its own state, so `ask` counts as two requests.
  const states = [ask, ask, answered].map(useOnce)
  await flushPromises()
  expect(states.map(({ value }) => value)).toEqual(['failed', 'failed', 'answered'])
  online = true
  askAgain()
  await flushPromises()
  expect(states.map(({ value }) => value)).toEqual(['answered', 'answered', 'answered'])
  expect(answered).toHaveBeenCalledOnce()
})
