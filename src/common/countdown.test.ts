import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { useCountdown } from './countdown'

afterEach(() => vi.useRealTimers())

test('a new code can be sent after a minute, and again a minute later', () => {
  vi.useFakeTimers()
  let countdown!: ReturnType<typeof useCountdown>
  mount({ setup: () => void (countdown = useCountdown()), template: '<i />' })
  const { secondsLeft, start } = countdown
  expect(secondsLeft.value).toBe(undefined)
  for (let times = 0; times < 2; times++) {
    start()
    const seen = [0, 1, 59, 1].map((seconds) => {
      vi.advanceTimersByTime(seconds * 1000)
      return secondsLeft.value
    })
    expect(seen).toEqual([60, 59, 0, undefined])
  }
})
