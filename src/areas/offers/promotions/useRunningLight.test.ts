/*
 * Plays the light animation twice on fake timers, to check when each promise resolves and that the
 * slow pace carries over.
 */
import { expect, test, vi } from 'vitest'
import { effectScope, watch } from 'vue'
import { useRunningLight } from './useRunningLight'

test('runs six laps that become slower, and only one slow lap if the user tries again', async () => {
  vi.useFakeTimers()
  const { litCell, playLightAnimation } = effectScope().run(() => useRunningLight(12))!
  const litCells: number[] = []
  // A sync watcher records every step; by default, Vue would merge changes made in the same tick.
  watch(litCell, (cell) => litCells.push(cell), { flush: 'sync' })

  const onEnd = vi.fn()
  void playLightAnimation().then(onEnd)
  await vi.advanceTimersByTimeAsync(9729)
  expect(onEnd).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(onEnd).toHaveBeenCalledOnce()
  expect(litCells.filter((cell) => cell === 12)).toHaveLength(6)
  expect(litCell.value).toBe(0)

  void playLightAnimation().then(onEnd)
  // The time per cell is now 310 ms, and starting from 0 the lap needs 13 ticks.
  await vi.advanceTimersByTimeAsync(13 * 310 - 1)
  expect(onEnd).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(1)
  expect(onEnd).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})
