/*
 * Types a text in two steps, presses Enter and clears the field, then compares all emitted
 * searches.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import SearchBox from './SearchBox.vue'

test.each([
  ['with every letter', {}, ['米', '米糕', '']],
  ['once it is confirmed', { button: '搜索' }, ['米糕']],
  ['once it is confirmed, or the field is empty', { button: '搜索', searchWhenCleared: true }, ['米糕', '']],
])('searches %s', async (_, props, searched) => {
  const box = mount(SearchBox, { props })
  const field = box.find('input')
  await field.setValue('米')
  await field.setValue('米糕')
  await field.trigger('keyup', { key: 'Enter' })
  await field.setValue('')
  // `flat` unwraps the argument list of each event, so an extra search fails, too.
  expect(box.emitted('search')?.flat()).toEqual(searched)
})
