import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { $emit, $on, useEvent } from './events'

declare module './events' {
  interface AppEvents {
    chosen: number
  }
}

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
