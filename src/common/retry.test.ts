import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { getRetryDelay, useAsyncComponent } from './retry'

afterEach(() => void vi.useRealTimers())

test('pauses grow up to two minutes, and differ from phone to phone', () => {
  const chance = vi.spyOn(Math, 'random').mockReturnValue(0.5)
  expect([1, 2, 3, 6, 7, 2000].map(getRetryDelay)).toEqual([3000, 6000, 12_000, 96_000, 120_000, 120_000])
  chance.mockReturnValue(0)
  expect(getRetryDelay(1)).toBe(1500)
  chance.mockRestore()
})

test('a file that doesn’t come is asked for less and less, not without its page, and anew with the next', async () => {
  vi.useFakeTimers()
  const part = defineComponent(() => () => 'chart')
  const fetch = vi.fn<() => Promise<typeof part>>().mockRejectedValue(new Error('gone'))
  const page = defineComponent(() => {
    const Part = useAsyncComponent(fetch)
    return () => h(Part)
  })
  const first = mount(page)
  await vi.advanceTimersByTimeAsync(600_000)
  const asked = fetch.mock.calls.length
  expect(asked).toBeGreaterThan(6)
  expect(asked).toBeLessThan(16)
  first.unmount()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(fetch).toHaveBeenCalledTimes(asked)

  fetch.mockRejectedValueOnce(new Error('gone')).mockResolvedValue(part)
  const second = mount(page)
  await vi.advanceTimersByTimeAsync(4500)
  await flushPromises()
  expect(second.text()).toBe('chart')
})
