import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { pageKey } from '@/runtime/page'
import VariantPicker from './VariantPicker.vue'

const global = {
  stubs: { BottomSheet: { template: '<div><slot /></div>' } },
  provide: { [pageKey as symbol]: { hooks: new Map() } },
}

test('keeps the entered quantity when the user looks at a variant with a higher minimum', async () => {
  const variants = [
    { name: '一袋', cents: 4500 },
    { name: '喜宴装', cents: 2400, minCount: 10 },
  ]
  const picker = mount(VariantPicker, {
    props: { modelValue: true, product: { cents: 4500 }, variants },
    global,
  })
  const getQuantity = () => picker.emitted('update:count')?.at(-1)?.[0] ?? 1
  const chooseVariant = async (name: string) => {
    await picker
      .findAll('button')
      .find((button) => button.text() === name)!
      .trigger('click')
    return getQuantity()
  }
  const getPrice = () => picker.get('[role=status]').text()
  expect([await chooseVariant('喜宴装'), getPrice(), await chooseVariant('一袋')]).toEqual([10, '¥24.00', 1])
  await picker.get('[aria-label=增加]').trigger('click')
  await flushPromises()
  expect([getQuantity(), await chooseVariant('喜宴装'), await chooseVariant('一袋')]).toEqual([2, 10, 2])
})

test('sets the quantity to 0 for a sold-out variant, and back to 1 when a second tap removes the choice', async () => {
  const picker = mount(VariantPicker, {
    props: {
      modelValue: true,
      chosen: -1,
      clearable: true,
      product: { cents: 4500 },
      'onUpdate:chosen': (chosen: number) => picker.setProps({ chosen }),
      variants: [{ name: '左开', cents: 4500, stock: 0, prices: [['订金', 12] as const] }],
    },
    global,
  })
  const variantButton = picker.findAll('button').find((button) => button.text().includes('左开'))!
  expect(variantButton.text()).toContain('订金:¥12.00')
  await variantButton.trigger('click')
  expect([picker.props('chosen'), picker.emitted('update:count')?.at(-1)]).toEqual([0, [0]])
  await variantButton.trigger('click')
  expect([picker.props('chosen'), picker.emitted('update:count')?.at(-1)]).toEqual([-1, [1]])
})
