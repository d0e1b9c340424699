/*
 * Runs the ring's light on fake timers and checks its total time, its laps and the shorter second
 * run.
 */
import { effectScope, watch } from 'vue'
import { expect, test, vi } from 'vitest'
import { useRing } from './ring'

test('the light takes six laps, each slower, and one slow lap when tried again', async () => {
  vi.useFakeTimers()
  const { lit, run } = effectScope().run(() => useRing(12))!
  const steps: number[] = []
  watch(lit, (cell) => steps.push(cell), { flush: 'sync' })

  const done = vi.fn()
  void run().then(done)
  // The first lap takes 13 ticks from 0, later ones 12 from 1: 130 + 720 + 1320 + 1920 + 2520 +
  // 3120 = 9730 ms.
  await vi.advanceTimersByTimeAsync(9729)
  expect(done).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(done).toHaveBeenCalledOnce()
  expect(steps.filter((cell) => cell === 12)).toHaveLength(6)
  expect(lit.value).toBe(0)

  void run().then(done)
  await vi.advanceTimersByTimeAsync(13 * 310 - 1)
  expect(done).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(1)
  expect(done).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})
