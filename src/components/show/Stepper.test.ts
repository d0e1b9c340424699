import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import Stepper from './Stepper.vue'

const toast = vi.hoisted(() => vi.fn())
vi.mock('@/common/feedback', () => ({ toast }))

/** A stepper whose owner takes each number that it is told, unless he refuses. */
function draw(more: object, refuses = false) {
  const take = (modelValue: number): unknown => refuses || page.setProps({ modelValue })
  const page = mount(Stepper, { props: { modelValue: 3, 'onUpdate:modelValue': take, ...more } })
  return page
}

test.each([
  ['7', {}, 7],
  ['007', {}, 7],
  ['1.5', {}, 3, '请输入整数'],
  ['-2', {}, 3, '请输入整数'],
  ['', { min: 0 }, 0],
  ['', {}, 1, '数量至少为1'],
  ['1', { min: 5, modelValue: 5 }, 5, '数量至少为5'],
  ['80', { max: 60 }, 60],
])('typing "%s" with %o makes %i', async (text, props, num, said?: string) => {
  toast.mockReset()
  const page = draw(props)
  await page.get('input').setValue(text)
  await page.get('input').trigger('change')
  await flushPromises()
  expect([page.props('modelValue'), page.get('input').element.value]).toEqual([num, String(num)])
  expect(toast.mock.calls).toEqual(said ? [[said]] : [])
})

test('it shows what there is when its owner refuses', async () => {
  const page = draw({}, true)
  await page.get('input').setValue('9')
  await page.get('input').trigger('change')
  await page.get('[aria-label=增加]').trigger('click')
  expect(page.get('input').element.value).toBe('3')
})
