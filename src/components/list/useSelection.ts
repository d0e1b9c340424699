import { computed, reactive, shallowRef, watch } from 'vue'
import { getRowId } from './usePagedList'

interface Options<Row> {
  /** Returns a unique key of the row. By default, this is the row's `id`. */
  rowKey?: (row: Row) => unknown
  /** Select all rows at first, as in some shopping carts. */
  selectedByDefault?: boolean
}

/**
 * Stores which rows of a list the user has selected. The selection survives a reload, except for rows that are no
 * longer in the list:
 *
 *     const selection = useSelection(() => list.rows)
 *
 *     <Checkbox :checked="selection.has(row)" :label="row.name" @click="selection.toggle(row)" />
 *     <Checkbox :checked="selection.allSelected" @click="selection.toggleAll">全选</Checkbox>
 *     {{ selection.rows.length }} {{ toYuan(selection.sum((row) => toCents(row.price))) }}
 *
 * `has` and `toggle` also accept several rows, such as all products of a shop: `selection.toggle(...shop.lines)`.
 */
export function useSelection<Row extends object>(getRows: () => readonly Row[], options: Options<Row> = {}) {
  const { rowKey = getRowId, selectedByDefault = false } = options
  /** Keys of the selected rows. With `selectedByDefault`, keys of the deselected rows instead. */
  const toggledKeys = shallowRef(new Set<unknown>())
  const isSelected = (row: Row) => toggledKeys.value.has(rowKey(row)) !== selectedByDefault
  const areSelected = (...rows: Row[]) => rows.length > 0 && rows.every(isSelected)

  function toggle(...rows: Row[]) {
    const shouldSelect = !areSelected(...rows)
    const newKeys = new Set(toggledKeys.value)
    const isDefaultState = shouldSelect === selectedByDefault
    for (const row of rows) {
      if (isDefaultState) newKeys.delete(rowKey(row))
      else newKeys.add(rowKey(row))
    }
    toggledKeys.value = newKeys
  }

  watch(
    () => new Set(getRows().map(rowKey)),
    (existingKeys) => {
      const remainingKeys = [...toggledKeys.value].filter((key) => existingKeys.has(key))
      toggledKeys.value = new Set(remainingKeys)
    },
  )
  const selectedRows = computed(() => getRows().filter(isSelected))

  return reactive({
    /** The selected rows, in the order of the list. */
    rows: selectedRows,
    /** Whether all rows of the list are selected. False if the list is empty. */
    allSelected: computed(() => areSelected(...getRows())),
    /** Returns whether all of the given rows are selected. */
    has: areSelected,
    /** Selects the given rows, or deselects them if all of them are selected already. */
    toggle,
    toggleAll: () => toggle(...getRows()),
    /** Restores the initial selection. */
    reset: () => void (toggledKeys.value = new Set()),
    /** Adds up a value of all selected rows: `selection.sum((row) => toCents(row.price))`. */
    sum: (getValue: (row: Row) => number) => selectedRows.value.reduce((sum, row) => sum + getValue(row), 0),
  })
}
