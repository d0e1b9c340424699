/*
 * Runs the countdown twice in one mounted component on fake timers, so the second start has to
 * begin at 60 again.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { useCountdown } from './countdown'

afterEach(() => vi.useRealTimers())

test('counts down from 60 to 0 each time it is started', () => {
  vi.useFakeTimers()
  let countdown!: ReturnType<typeof useCountdown>
  mount({ setup: () => void (countdown = useCountdown()), template: '<i />' })
  const { secondsLeft, start } = countdown
  expect(secondsLeft.value).toBe(undefined)
  for (let run = 0; run < 2; run++) {
    start()
    // The waits add up: the readings come 0, 1, 60 and 61 seconds after the start.
    const values = [0, 1, 59, 1].map((seconds) => {
      vi.advanceTimersByTime(seconds * 1000)
      return secondsLeft.value
    })
    expect(values).toEqual([60, 59, 0, undefined])
  }
})
