/*
 * Checks, with throwaway components, that a listener's rejected promise reaches Vue's
 * `errorHandler` and that removed listeners get no later events.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { $emit, $on, useEvent } from './events'

declare module './events' {
  interface AppEvents {
    chosen: number
  }
}

test('passes errors of a listener to the app’s error handler', async () => {
  const errorHandler = vi.fn()
  const setup = () => useEvent('chosen', () => Promise.reject(new Error('no response')))
  mount({ setup, template: '<p />' }, { global: { config: { errorHandler } } })
  $emit('chosen', 1)
  // `$emit` doesn't wait for listeners, and Vue catches the rejection in a later microtask, so the
  // handler hasn't been called before this.
  await flushPromises()
  expect(errorHandler.mock.lastCall?.[0]).toMatchObject({ message: 'no response' })
})

test('stops calling listeners that were removed or whose component is unmounted', () => {
  const calls: string[] = []
  const component = mount({ setup: () => useEvent('chosen', (id) => calls.push(`component ${id}`)), template: '<p />' })
  const stopListening = $on('chosen', (id) => {
    calls.push(`other ${id}`)
    // Removes itself while `$emit` is still looping, so it gets 1 but not 2.
    stopListening()
  })
  $emit('chosen', 1)
  $emit('chosen', 2)
  component.unmount()
  $emit('chosen', 3)
  expect(calls).toEqual(['component 1', 'other 1', 'component 2'])
})
