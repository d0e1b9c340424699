import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import VariantPicker from './VariantPicker.vue'

test('the least of a variant that was only looked at is forgotten, what was typed is not', async () => {
  const choices = [
    { name: '一袋', cents: 4500 },
    { name: '喜宴装', cents: 2400, minCount: 10 },
  ]
  const page = mount(VariantPicker, {
    props: { modelValue: true, product: { cents: 4500 }, variants: choices },
    global: { stubs: { BottomSheet: { template: '<div><slot /></div>' } } },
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

test('where nothing need be chosen, a second tap takes the choice back, and of what has run out there is none', async () => {
  const page = mount(VariantPicker, {
    props: {
      modelValue: true,
      chosen: -1,
      clearable: true,
      product: { cents: 4500 },
      'onUpdate:chosen': (chosen: number) => page.setProps({ chosen }),
      variants: [{ name: '左开', cents: 4500, stock: 0, prices: [['订金', 12] as const] }],
    },
    global: { stubs: { BottomSheet: { template: '<div><slot /></div>' } } },
  })
  const chip = page.findAll('button').find((button) => button.text().includes('左开'))!
  expect(chip.text()).toContain('订金:¥12.00')
  await chip.trigger('click')
  expect([page.props('chosen'), page.emitted('update:count')?.at(-1)]).toEqual([0, [0]])
  await chip.trigger('click')
  expect([page.props('chosen'), page.emitted('update:count')?.at(-1)]).toEqual([-1, [1]])
})
