/*
 * Simulates a restart by passing the output of `tellAll` to `takeAll` between two mounts that
 * share one page id.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, test } from 'vitest'
import { shallowRef } from 'vue'
import { lastingChoice, takeAll, tellAll } from './lasting'
import { pageKey } from './page'

interface Coupon {
  id: number
}

/** A page where one of these can be applied. */
function open() {
  const [chosen, rows] = [shallowRef<Coupon>(), shallowRef<Coupon[]>([])]
  const setup = () => {
    lastingChoice(
      chosen,
      () => rows.value,
      ({ id }) => id,
    )
    return () => null
  }
  const page = mount({ setup }, { global: { provide: { [pageKey as symbol]: { id: 'page' } } } })
  return { chosen, rows, page }
}
// What waits to be restored is module state, so it would otherwise leak into the next test.
afterEach(() => takeAll({}))

test('a coupon is found again after a restart, and stays away once its user has taken it off', async () => {
  const before = open()
  before.chosen.value = { id: 7 }
  // Must come before unmounting, which drops the choice from what `tellAll` returns.
  const left = JSON.parse(JSON.stringify(tellAll()))
  before.page.unmount()

  takeAll(left)
  const { chosen, rows, page } = open()
  rows.value = [{ id: 6 }, { id: 7 }]
  expect(chosen.value).toEqual({ id: 7 })
  chosen.value = undefined
  // A new array triggers the watcher again, but the remembered key 7 was cleared when its row was
  // found.
  rows.value = [{ id: 6 }, { id: 7 }]
  expect(chosen.value).toBeUndefined()
  page.unmount()
})
