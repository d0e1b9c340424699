import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import SpecSheet from './SpecSheet.vue'

test('the least of a variant that was only looked at is forgotten, what was typed is not', async () => {
  const choices = [
    { name: '一袋', cents: 4500 },
    { name: '喜宴装', cents: 2400, least: 10 },
  ]
  const page = mount(SpecSheet, {
    props: { modelValue: true, goods: { cents: 4500 }, choices },
    global: { stubs: { Sheet: { template: '<div><slot /></div>' } } },
  })
  const count = () => page.emitted('update:count')?.at(-1)?.[0] ?? 1
  const choose = async (name: string) => {
    await page
      .findAll('button')
      .find((button) => button.text() === name)!
      .trigger('click')
    return count()
  }
  expect([await choose('喜宴装'), await choose('一袋')]).toEqual([10, 1])
  await page.get('[aria-label=增加]').trigger('click')
  await flushPromises()
  expect([count(), await choose('喜宴装'), await choose('一袋')]).toEqual([2, 10, 2])
})
