/*
 * Mounts the search box and checks which searches it emits, what stays in its field and when it
 * gives up the focus. The same typing runs with different props, because a button changes when a
 * search starts. The focus test uses the real document, the others a detached component.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import SearchBox from './SearchBox.vue'

test.each([
  ['whenever the text changes', {}, ['米', '米糕', '']],
  ['only after a tap on the search key if there is a button', { button: '搜索' }, ['米糕']],
  ['also when the field is cleared, if this is wanted', { button: '搜索', searchWhenCleared: true }, ['米糕', '']],
])('searches %s', async (_, props, expectedSearches) => {
  const searchBox = mount(SearchBox, { props })
  const input = searchBox.find('input')
  await input.setValue('米')
  // Many keyboards add a full stop to dictated text, and a space after a suggested word.
  await input.setValue('米糕。 ')
  // Without a button, 米糕 has already been searched for, so this key must not emit it again.
  await input.trigger('keydown', { key: 'Enter' })
  await input.setValue('')
  // `emitted` returns one array of arguments per event, and `flat` turns them into a plain list of
  // texts.
  expect(searchBox.emitted('search')?.flat()).toEqual(expectedSearches)
})

test('keeps the full stop in the field, because the cursor would jump while the user corrects the text', async () => {
  const setPageText = (modelValue: string) => searchBox.setProps({ modelValue })
  // Writes each update back into the prop, as `v-model` does on a page.
  const searchBox = mount(SearchBox, { props: { modelValue: '', 'onUpdate:modelValue': setPageText } })
  const input = searchBox.find('input')
  for (const text of ['吐鸡蛋', '吐鸡蛋。', '鸡蛋。']) {
    await input.setValue(text)
    expect(input.element.value).toBe(text)
  }
  // The page can still change the text.
  await setPageText('')
  expect(input.element.value).toBe('')
})

test.each([{ button: '搜索' }, {}])(
  'closes the keyboard after a tap on the search key, but not while the user confirms a word: %o',
  async (props) => {
    // An element can only receive the focus while it is in the document.
    const searchBox = mount(SearchBox, { props, attachTo: document.body })
    const input = searchBox.find('input')
    input.element.focus()
    // Key code 229 means that the input method is handling the key. `isComposing` is true in both
    // events, so only the key code tells them apart.
    await input.trigger('keydown', { key: 'Enter', isComposing: true, keyCode: 229 })
    expect(document.activeElement).toBe(input.element)
    // Android keyboards are still composing the last word when the user taps their search key.
    await input.trigger('keydown', { key: 'Enter', isComposing: true, keyCode: 13 })
    expect(document.activeElement).not.toBe(input.element)
    searchBox.unmount()
  },
)
