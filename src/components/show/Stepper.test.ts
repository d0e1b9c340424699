import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import Stepper from './Stepper.vue'

const toast = vi.hoisted(() => vi.fn())
vi.mock('@/common/feedback', () => ({ toast }))

/** Mounts a stepper with the quantity 3. Its parent accepts all changes, unless `rejectsChanges` is set. */
function mountStepper(props: object, rejectsChanges = false) {
  const handleUpdate = (modelValue: number): unknown => rejectsChanges || stepper.setProps({ modelValue })
  const stepper = mount(Stepper, { props: { modelValue: 3, 'onUpdate:modelValue': handleUpdate, ...props } })
  return stepper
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
])('changes the quantity after typing "%s" with %o to %i', async (text, props, quantity, message?: string) => {
  toast.mockReset()
  const stepper = mountStepper(props)
  await stepper.get('input').setValue(text)
  await stepper.get('input').trigger('change')
  await flushPromises()
  expect([stepper.props('modelValue'), stepper.get('input').element.value]).toEqual([quantity, String(quantity)])
  expect(toast.mock.calls).toEqual(message ? [[message]] : [])
})

test('shows the old quantity again if the parent rejects a change', async () => {
  const stepper = mountStepper({}, true)
  await stepper.get('input').setValue('9')
  await stepper.get('input').trigger('change')
  await stepper.get('[aria-label=增加]').trigger('click')
  expect(stepper.get('input').element.value).toBe('3')
})
