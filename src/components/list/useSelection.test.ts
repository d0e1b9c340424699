/*
 * Checks that `useSelection` keeps its toggled keys in step with a list whose rows are replaced,
 * and that a group of rows toggles as a unit.
 */
import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'
import { useSelection } from './useSelection'

const createRows = (...ids: number[]) => ids.map((id) => ({ id }))

test.each([false, true])(
  'keeps the selection during a reload, and forgets removed rows; selected by default: %s',
  async (selectedByDefault) => {
    const rows = ref(createRows(1, 2, 3))
    const selection = useSelection(() => rows.value, { selectedByDefault })
    const getSelectedIds = () => selection.rows.map(({ id }) => id)
    expect(getSelectedIds()).toEqual(selectedByDefault ? [1, 2, 3] : [])
    selection.toggle(rows.value[1]!)
    expect(getSelectedIds()).toEqual(selectedByDefault ? [1, 3] : [2])

    rows.value = createRows(4, 3, 2)
    await nextTick()
    expect(getSelectedIds()).toEqual(selectedByDefault ? [4, 3] : [2])
    rows.value = createRows(3)
    // Wait here, because the watcher runs only once per tick. Otherwise, it would see just the
    // final list, and the key of row 2 would survive the row's absence.
    await nextTick()
    rows.value = createRows(2, 3)
    await nextTick()
    expect(getSelectedIds()).toEqual(selectedByDefault ? [2, 3] : [])
  },
)

test('toggles a group of rows together, and tells when all rows are selected', () => {
  const rows = createRows(1, 2, 3)
  const selection = useSelection(() => rows)
  const rowsOfShop = rows.slice(0, 2)
  selection.toggle(rows[0]!)
  // Row 1 is selected already but row 2 isn't, so this selects both instead of deselecting row 1.
  // The ids then add up to 1 + 2 = 3.
  selection.toggle(...rowsOfShop)
  expect([selection.has(...rowsOfShop), selection.allSelected, selection.sum(({ id }) => id)]).toEqual([true, false, 3])
  selection.toggle(rows[2]!)
  expect(selection.allSelected).toBe(true)
  selection.toggleAll()
  expect(selection.rows).toEqual([])
  expect(useSelection(() => []).allSelected).toBe(false)
})
