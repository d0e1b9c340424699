import { mount } from '@vue/test-utils'
import { afterEach, expect, test } from 'vitest'
import { nextTick, reactive, ref, shallowRef, watch } from 'vue'
import { persistSelection, persistSheetForm, restorePersistedState, persistCopy, getPersistedState } from './persist'
import { pageKey } from './page'

/** The same page each time. */
function open<Parts>(setup: () => Parts) {
  let parts: Parts
  const component = {
    setup() {
      parts = setup()
      return () => null
    },
  }
  const page = mount(component, { global: { provide: { [pageKey as symbol]: { id: 'page' } } } })
  return { ...parts!, page }
}
type Opened = ReturnType<typeof open>

/** The phone closes the app, and it starts anew. */
function restart({ page }: Opened) {
  const left = JSON.parse(JSON.stringify(getPersistedState()))
  page.unmount()
  restorePersistedState(left)
}
afterEach(() => restorePersistedState({}))

interface Coupon {
  id: number
}

/** A page where one of these can be applied. */
function coupons() {
  const [chosen, rows] = [shallowRef<Coupon>(), shallowRef<Coupon[]>([])]
  persistSelection(
    chosen,
    () => rows.value,
    ({ id }) => id,
  )
  return { chosen, rows }
}

test('a coupon is found again after a restart, and stays away once its user has taken it off', () => {
  const before = open(coupons)
  before.chosen.value = { id: 7 }
  restart(before)

  const { chosen, rows, page } = open(coupons)
  rows.value = [{ id: 6 }, { id: 7 }]
  expect(chosen.value).toEqual({ id: 7 })
  chosen.value = undefined
  rows.value = [{ id: 6 }, { id: 7 }]
  expect(chosen.value).toBeUndefined()
  page.unmount()
})

test('what the page before has left is still there after a restart, whatever lies in its place by then', () => {
  let cart = [{ id: 1, count: 1 }]
  const order = () => ({ lines: persistCopy(() => [...cart]) })
  const before = open(order)
  before.lines[0]!.count = 3
  restart(before)

  cart = []
  // It may be closed again before anything is done there.
  restart(open(order))
  const { lines, page } = open(order)
  expect(lines).toEqual([{ id: 1, count: 3 }])
  page.unmount()
})

/** A sheet about one of several loads, which empties itself when it opens. */
function sheet() {
  const [shown, load, form] = [ref(false), ref(0), reactive({ photos: [] as string[] })]
  watch(shown, (opens) => opens && (form.photos = []))
  persistSheetForm(shown, () => load.value, form)
  async function show(id: number) {
    load.value = id
    shown.value = true
    await nextTick()
    return form.photos
  }
  async function close() {
    shown.value = false
    await nextTick()
  }
  return { form, show, close }
}

test('what stood in an open sheet comes back for its own row alone, and only once', async () => {
  const before = open(sheet)
  await before.show(7)
  before.form.photos = ['sacks']
  restart(before)

  const other = open(sheet)
  expect(await other.show(8)).toEqual([])
  other.form.photos = ['doors']
  restart(other)

  const { show, close, page } = open(sheet)
  expect(await show(7)).toEqual(['sacks'])
  await close()
  expect(await show(8)).toEqual(['doors'])
  await close()
  expect(await show(7)).toEqual([])
  await close()
  restart({ page })
  const after = open(sheet)
  expect(await after.show(8)).toEqual([])
  after.page.unmount()
})
