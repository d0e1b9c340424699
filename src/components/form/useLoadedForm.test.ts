/*
 * Checks how `prefillForm` merges server records with what a user has typed into a mounted form.
 * `openForm` mounts the form against the module-level `record`, and `receiveRecord` swaps that ref
 * and waits a tick, so the watcher has run before the test compares values. The same page id on
 * each mount lets a second form pick up input persisted by the first. The hook after each test
 * clears both stores, so neither the record nor the input leaks onward.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, test } from 'vitest'
import { nextTick, reactive, shallowRef } from 'vue'
import { pageKey } from '@/runtime/page'
import { restorePersistedState, getPersistedState } from '@/runtime/persist'
import { useFormFields } from './useFormFields'
import { prefillForm } from './useLoadedForm'

const savedRecord = { name: '林小满', phone: 13800000001, province: '重庆市', city: '青禾县', photos: ['a'], state: 3 }
const initialForm = { name: '', phone: '', province: '', city: '', count: '1', photos: [] as string[], code: '' }
const prefilledForm = {
  ...initialForm,
  name: '林小满',
  phone: '13800000001',
  province: '重庆市',
  city: '青禾县',
  photos: ['a'],
}

const record = shallowRef<object | null>()
const receiveRecord = (newRecord: object | null) => {
  // The clone keeps the shared constants intact: the first test pushes into `form.photos`, which
  // must not reach the array in `savedRecord`.
  record.value = structuredClone(newRecord)
  return nextTick()
}

/** Mounts the form on a page, so that its unsaved input is persisted. */
function openForm() {
  const form = reactive(structuredClone(initialForm))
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
        prefillForm(fields, () => record.value)
        return () => null
      },
    },
    { global: { provide: { [pageKey as symbol]: { id: 'page' } } } },
  )
  return { form, close: () => page.unmount() }
}
afterEach(() => {
  record.value = undefined
  restorePersistedState({})
})

test('keeps unsaved input each time the record loads, until the record contains the input', async () => {
  const { form, close } = openForm()
  form.name = '林大满'
  await receiveRecord(savedRecord)
  expect(form).toEqual({ ...prefilledForm, name: '林大满' })

  // The user chooses another city and clears the phone number.
  Object.assign(form, { city: '白石县', phone: '', code: '1234' })
  form.photos.push('b')
  const movedRecord = { ...savedRecord, province: '四川省', city: '江口县', photos: ['c'], count: 2 }
  await receiveRecord(movedRecord)
  // Only the city was edited, yet the province stays 重庆市 instead of 四川省, because both names belong
  // to one field and are kept as a pair. `count` was not touched, so it follows the record and
  // turns from 2 into '2', as its initial value is a string.
  const input = { name: '林大满', phone: '', province: '重庆市', city: '白石县', photos: ['a', 'b'], code: '1234' }
  expect(form).toEqual({ ...input, count: '2' })

  // This record equals the input, so the edits stop counting. The next record can then replace the
  // name, even though it differs only by a trailing space.
  await receiveRecord({ ...movedRecord, ...input })
  await receiveRecord({ ...movedRecord, name: '林大满 ' })
  expect(form).toEqual({
    ...prefilledForm,
    ...movedRecord,
    name: '林大满 ',
    phone: '13800000001',
    count: '2',
    state: undefined,
  })

  // The form was submitted on another phone. During the review, it is locked and shows the server's values.
  form.name = '林'
  // State 1 locks the form, so the unsaved '林' gives way to the saved name. `count` is missing
  // from this record and falls back to its initial '1'.
  await receiveRecord({ ...savedRecord, state: 1 })
  expect(form).toEqual(prefilledForm)
  await receiveRecord(null)
  expect(form).toEqual(initialForm)
  close()
})

test('restores unsaved input over the latest record after the phone has closed the app', async () => {
  const formBefore = openForm()
  await receiveRecord(savedRecord)
  Object.assign(formBefore.form, { name: '林大满', phone: '', city: '白石县' })
  // The round trip through JSON detaches the snapshot from the live form and leaves only what
  // survives as text.
  const persistedState = JSON.parse(JSON.stringify(getPersistedState()))
  formBefore.close()
  record.value = undefined

  restorePersistedState(persistedState)
  const { form, close } = openForm()
  // In the meantime, the other fields have changed on the server.
  await receiveRecord({ ...savedRecord, province: '四川省', photos: ['b'], count: 5 })
  const input = { name: '林大满', phone: '', province: '重庆市', city: '白石县' }
  expect(form).toEqual({ ...initialForm, ...input, photos: ['b'], count: '5' })
  close()
})
