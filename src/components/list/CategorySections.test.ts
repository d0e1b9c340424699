/*
 * Checks what `CategorySections` does when rendering a category takes time. Each test controls the
 * promise that `renderCategory` returns, and then taps in an order where an outdated result could
 * still show a spinner or move the focus.
 */
import { flushPromises, mount } from '@vue/test-utils'
import Vant from 'vant'
import { expect, test, vi } from 'vitest'
import CategorySections from './CategorySections.vue'

vi.mock('@/runtime', () => ({ onPageScroll: () => {} }))

test('shows no spinner if the user leaves a slow category for one that is already rendered', async () => {
  vi.useFakeTimers()
  // Index 0 resolves at once, while index 1 stays pending for the whole test.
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
  // No time passes between these two taps, so the spinner of the slow category is still due when
  // the user leaves. It must not appear 300 ms later.
  await slowCategory!.trigger('click')
  await firstCategory!.trigger('click')
  await vi.advanceTimersByTimeAsync(300)
  expect(hasSpinner()).toBe(false)
  vi.useRealTimers()
})

test('focuses the heading of a tapped category, unless the user has tapped something else in the meantime', async () => {
  let finishRendering = () => {}
  const sections = mount(CategorySections, {
    props: {
      categories: [
        { id: 1, name: '米' },
        { id: 2, name: '面粉' },
      ],
      // Each call overwrites `finishRendering`, so it completes the latest rendering only. To
      // finish an earlier one, the test has to save its function first.
      renderCategory: () => new Promise<void>((resolve) => (finishRendering = resolve)),
    },
    slots: { default: '<input />' },
    global: { plugins: [Vant] },
    attachTo: document.body,
  })
  const [rice, flour] = sections.findAll('a')
  const textField = sections.get('input').element
  const tapCategory = (category = rice!) => {
    // A triggered click doesn't move the focus as a real tap does, so the link is focused by hand.
    // This also needs the component to be attached to the document.
    category.element.focus()
    return category.trigger('click')
  }

  await tapCategory()
  const finishRenderingRice = finishRendering
  await tapCategory(flour)
  // Rice finishes after flour was tapped, so the focus has to stay on the flour link.
  finishRenderingRice()
  await flushPromises()
  expect(document.activeElement).toBe(flour!.element)
  finishRendering()
  await flushPromises()
  expect(document.activeElement!.outerHTML).toContain('<h2')
  expect(document.activeElement!.textContent).toBe('面粉')

  await tapCategory()
  textField.focus()
  finishRendering()
  await flushPromises()
  expect(document.activeElement).toBe(textField)
  sections.unmount()
})
