/*
 * Plays through the phone closing the app in the middle of some input, and checks what comes back.
 * The tests mount a component with `openPage`, change its state and hand it to `restartApp`, which
 * carries the saved changes over to the next mount. These changes and the registered forms are
 * shared by the whole module, so pages must be unmounted and leftovers cleared between tests.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, test } from 'vitest'
import { nextTick, reactive, ref, shallowRef, watch } from 'vue'
import { pageKey } from './page'
import { persistSelection, persistSheetForm, restorePersistedState, persistCopy, getPersistedState } from './persist'

/** Mounts a component on a page. The page has the same id each time, as if it were restored after a restart. */
function openPage<State>(setup: () => State) {
  let state: State
  const component = {
    setup() {
      state = setup()
      return () => null
    },
  }
  const page = mount(component, { global: { provide: { [pageKey as symbol]: { id: 'page' } } } })
  return { ...state!, page }
}
type OpenPage = ReturnType<typeof openPage>

/** Closes the app as a phone does, and starts it again with the saved state. */
function restartApp({ page }: OpenPage) {
  const savedState = JSON.parse(JSON.stringify(getPersistedState()))
  // Unmount before restoring. Otherwise the old form would take the changes back, and its key
  // would still be in use when the next page registers.
  page.unmount()
  restorePersistedState(savedState)
}
afterEach(() => restorePersistedState({}))

interface Coupon {
  id: number
}

function useCouponSelection() {
  const selectedCoupon = shallowRef<Coupon>()
  const coupons = shallowRef<Coupon[]>([])
  persistSelection(
    selectedCoupon,
    () => coupons.value,
    ({ id }) => id,
  )
  return { selectedCoupon, coupons }
}

test('selects the same coupon after a restart, but not again once the user has removed it', () => {
  const before = openPage(useCouponSelection)
  before.selectedCoupon.value = { id: 7 }
  restartApp(before)

  const { selectedCoupon, coupons, page } = openPage(useCouponSelection)
  coupons.value = [{ id: 6 }, { id: 7 }]
  expect(selectedCoupon.value).toEqual({ id: 7 })
  selectedCoupon.value = undefined
  // The first list has used up the restored key, so loading the same rows again selects nothing.
  coupons.value = [{ id: 6 }, { id: 7 }]
  expect(selectedCoupon.value).toBeUndefined()
  page.unmount()
})

test('keeps the order lines from the previous page after two restarts, even if the cart is empty by then', () => {
  let cart = [{ id: 1, count: 1 }]
  const useOrder = () => ({ lines: persistCopy(() => [...cart]) })
  const before = openPage(useOrder)
  before.lines[0]!.count = 3
  restartApp(before)

  cart = []
  // The phone may close the app again before the user changes anything.
  restartApp(openPage(useOrder))
  // Restored lines keep counting as changed, so the second restart saved them too, and the empty
  // cart isn't read.
  const { lines, page } = openPage(useOrder)
  expect(lines).toEqual([{ id: 1, count: 3 }])
  page.unmount()
})

/** A sheet for photos of one of several loads. It clears its form when it opens. */
function usePhotoSheet() {
  const isShown = ref(false)
  const loadId = ref(0)
  const form = reactive({ photos: [] as string[] })
  // This runs before the 'post' watcher in `persistSheetForm`, so the restored photos replace the
  // cleared ones.
  watch(isShown, (isOpening) => isOpening && (form.photos = []))
  persistSheetForm(isShown, () => loadId.value, form)
  async function openSheet(id: number) {
    loadId.value = id
    isShown.value = true
    await nextTick()
    return form.photos
  }
  async function closeSheet() {
    isShown.value = false
    await nextTick()
  }
  return { form, openSheet, closeSheet }
}

test('restores the input of an open sheet only once, and only for the same row', async () => {
  const first = openPage(usePhotoSheet)
  await first.openSheet(7)
  first.form.photos = ['sacks']
  restartApp(first)

  const second = openPage(usePhotoSheet)
  expect(await second.openSheet(8)).toEqual([])
  second.form.photos = ['doors']
  // Saves both rows: 'sacks' still waiting for row 7, and 'doors' from the open sheet of row 8.
  restartApp(second)

  const { openSheet, closeSheet, page } = openPage(usePhotoSheet)
  expect(await openSheet(7)).toEqual(['sacks'])
  await closeSheet()
  expect(await openSheet(8)).toEqual(['doors'])
  await closeSheet()
  expect(await openSheet(7)).toEqual([])
  await closeSheet()
  // The sheet is closed and both entries are used up, so no input is left to save.
  restartApp({ page })
  const last = openPage(usePhotoSheet)
  expect(await last.openSheet(8)).toEqual([])
  last.page.unmount()
})
