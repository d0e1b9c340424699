import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { $emit, $on, useEvent } from './events'

declare module './events' {
  interface AppEvents {
    chosen: number
  }
}

test('what gets lost after an event is told as after a tap', async () => {
  const errorHandler = vi.fn()
  const listen = () => useEvent('chosen', () => Promise.reject(new Error('lost')))
  mount({ setup: listen, template: '<p />' }, { global: { config: { errorHandler } } })
  $emit('chosen', 1)
  await flushPromises()
  expect(errorHandler.mock.lastCall?.[0]).toMatchObject({ message: 'lost' })
})

test('whoever listens hears an event, pages only as long as they live', () => {
  const heard: string[] = []
  const page = mount({ setup: () => useEvent('chosen', (id) => heard.push(`page ${id}`)), template: '<p />' })
  const stop = $on('chosen', (id) => {
    heard.push(`other ${id}`)
    stop()
  })
  $emit('chosen', 1)
  $emit('chosen', 2)
  page.unmount()
  $emit('chosen', 3)
  expect(heard).toEqual(['page 1', 'other 1', 'page 2'])
})
