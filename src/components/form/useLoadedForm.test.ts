import { mount } from '@vue/test-utils'
import { afterEach, expect, test } from 'vitest'
import { nextTick, reactive, shallowRef } from 'vue'
import { pageKey } from '@/runtime/page'
import { restorePersistedState, getPersistedState } from '@/runtime/persist'
import { useFormFields } from './useFormFields'
import { prefillForm } from './useLoadedForm'

const kept = { name: '林小满', phone: 13800000001, province: '重庆市', city: '青禾县', photos: ['a'], state: 3 }
const start = { name: '', phone: '', province: '', city: '', count: '1', photos: [] as string[], code: '' }
const filled = { ...start, name: '林小满', phone: '13800000001', province: '重庆市', city: '青禾县', photos: ['a'] }

const record = shallowRef<object | null>()
const come = (next: object | null) => {
  record.value = structuredClone(next)
  return nextTick()
}

/** A page with the form; what it holds is written down like that of any other. */
function open() {
  const form = reactive(structuredClone(start))
  let sent = () => {}
  const page = mount(
    {
      setup() {
        const locked = () => Boolean(record.value && 'state' in record.value && record.value.state === 1)
        const fields = useFormFields(
          form,
          [
            { name: 'name', label: '姓名' },
            { name: ['province', 'city'], kind: 'region' },
            { name: 'code', label: '验证码' },
          ],
          { locked },
        )
        sent = prefillForm(fields, () => record.value)
        return () => null
      },
    },
    { global: { provide: { [pageKey as symbol]: { id: 'page' } } } },
  )
  return { form, sent: () => sent(), close: () => page.unmount() }
}
afterEach(() => {
  record.value = undefined
  restorePersistedState({})
})

test('what was typed stays however often the record comes, until it has been sent', async () => {
  const { form, sent, close } = open()
  form.name = '林大满'
  await come(kept)
  expect(form).toEqual({ ...filled, name: '林大满' })

  // Another town, and no phone number.
  Object.assign(form, { city: '白石县', phone: '', code: '1234' })
  form.photos.push('b')
  const moved = { ...kept, province: '四川省', city: '江口县', photos: ['c'], count: 2 }
  await come(moved)
  const typed = { name: '林大满', phone: '', province: '重庆市', city: '白石县', photos: ['a', 'b'], code: '1234' }
  expect(form).toEqual({ ...typed, count: '2' })

  sent()
  await come({ ...moved, name: '林大满 ' })
  expect(form).toEqual({ ...filled, ...moved, name: '林大满 ', phone: '13800000001', count: '2', state: undefined })

  // Nobody can type into what is under review: it has come from another phone.
  form.name = '林'
  await come({ ...kept, state: 1 })
  expect(form).toEqual(filled)
  await come(null)
  expect(form).toEqual(start)
  close()
})

test('what was typed before the phone closed the app lies over what the server says now', async () => {
  const before = open()
  await come(kept)
  Object.assign(before.form, { name: '林大满', phone: '', city: '白石县' })
  const left = JSON.parse(JSON.stringify(getPersistedState()))
  before.close()
  record.value = undefined

  restorePersistedState(left)
  const { form, close } = open()
  // Another phone has changed the rest meanwhile.
  await come({ ...kept, province: '四川省', photos: ['b'], count: 5 })
  const typed = { name: '林大满', phone: '', province: '重庆市', city: '白石县' }
  expect(form).toEqual({ ...start, ...typed, photos: ['b'], count: '5' })
  close()
})
