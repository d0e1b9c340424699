import { flushPromises, mount } from '@vue/test-utils'
import Vant from 'vant'
import { expect, test, vi } from 'vitest'
import CategorySections from './CategorySections.vue'

vi.mock('@/runtime', () => ({ onPageScroll: () => {} }))

test('shows no spinner if the user leaves a slow category for one that is already rendered', async () => {
  vi.useFakeTimers()
  const renderCategory = (index: number) => (index ? new Promise<void>(() => {}) : Promise.resolve())
  const sections = mount(CategorySections, {
    props: {
      categories: [
        { id: 1, name: '米' },
        { id: 2, name: '面粉' },
      ],
      renderCategory,
    },
    global: { plugins: [Vant] },
  })
  const [firstCategory, slowCategory] = sections.findAll('a')
  const hasSpinner = () => sections.find('.van-loading').exists()

  await slowCategory!.trigger('click')
  await vi.advanceTimersByTimeAsync(300)
  expect(hasSpinner()).toBe(true)

  await firstCategory!.trigger('click')
  await flushPromises()
  await slowCategory!.trigger('click')
  await firstCategory!.trigger('click')
  await vi.advanceTimersByTimeAsync(300)
  expect(hasSpinner()).toBe(false)
  vi.useRealTimers()
})
