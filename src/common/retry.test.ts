/*
 * Checks the retry delays with a fixed random number, then mounts pages on a fake clock to see
 * when a failing component loads again.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { getRetryDelay, useAsyncComponent } from './retry'

afterEach(() => void vi.useRealTimers())

test('waits longer after each failure, up to two minutes, with a random variation', () => {
  const random = vi.spyOn(Math, 'random').mockReturnValue(0.5)
  // A random value of 0.5 gives the factor 1. For 2000 failures the power overflows to `Infinity`,
  // which the limit still cuts to 120,000.
  expect([1, 2, 3, 6, 7, 2000].map(getRetryDelay)).toEqual([3000, 6000, 12_000, 96_000, 120_000, 120_000])
  random.mockReturnValue(0)
  expect(getRetryDelay(1)).toBe(1500)
  random.mockRestore()
})

test('repeats the loading of a component until the page closes, and starts again on the next page', async () => {
  vi.useFakeTimers()
  const chart = defineComponent(() => () => 'chart')
  const load = vi.fn<() => Promise<typeof chart>>().mockRejectedValue(new Error('offline'))
  const page = defineComponent(() => {
    const Chart = useAsyncComponent(load)
    return () => h(Chart)
  })
  const firstPage = mount(page)
  await vi.advanceTimersByTimeAsync(600_000)
  const attempts = load.mock.calls.length
  // Random factors from 0.5 to 1.5 allow between 8 and 15 attempts in ten minutes.
  expect(attempts).toBeGreaterThan(6)
  expect(attempts).toBeLessThan(16)
  firstPage.unmount()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(load).toHaveBeenCalledTimes(attempts)

  load.mockRejectedValueOnce(new Error('offline')).mockResolvedValue(chart)
  const secondPage = mount(page)
  // The longest possible first delay is 3000 × 1.5 = 4500 ms.
  await vi.advanceTimersByTimeAsync(4500)
  await flushPromises()
  expect(secondPage.text()).toBe('chart')
})
