/*
 * Runs a mounted countdown to its end on a fake clock, then restarts it by hand and expects the
 * same again.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { useCountdown } from './countdown'

afterEach(() => vi.useRealTimers())

test('a new code can be asked for after a minute, and again a minute later', () => {
  vi.useFakeTimers()
  let countdown!: ReturnType<typeof useCountdown>
  // Mounting starts the first countdown, because `useCountdown` calls `start` in `onMounted`.
  mount({ setup: () => void (countdown = useCountdown()), template: '<i />' })
  const { num, start } = countdown
  // The steps add up, so these readings fall at 0, 1, 60 and 61 seconds.
  const labels = [0, 1, 59, 1].map((seconds) => {
    vi.advanceTimersByTime(seconds * 1000)
    return num.value
  })
  expect(labels).toEqual([60, 59, 0, '获取'])
  start()
  expect(num.value).toBe(60)
  vi.advanceTimersByTime(61_000)
  expect(num.value).toBe('获取')
})
