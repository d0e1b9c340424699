import { computed, reactive, shallowRef, watch } from 'vue'
import { getRowId } from './usePagedList'

interface Options<Row> {
  /** What tells a row from the others, where that isn't its `id`. */
  rowKey?: (row: Row) => unknown
  /** Rows are ticked when they come, as in some carts. */
  selectedByDefault?: boolean
}

/**
 * Which rows of a list are ticked, for deeds on several. Ticks stay with their rows when the list is loaded anew, and go
 * with them:
 *
 *     const ticks = useSelection(() => list.rows)
 *
 *     <Checkbox :checked="ticks.has(row)" :label="row.name" @click="ticks.turn(row)" />
 *     <Checkbox :checked="ticks.all" @click="ticks.toggleAll">全选</Checkbox>
 *     {{ ticks.rows.length }} {{ toYuan(ticks.sum((row) => toCents(row.price))) }}
 *
 * `has` and `turn` also take the rows of a group at once: `ticks.turn(...shop.lines)`.
 */
export function useSelection<Row extends object>(
  rows: () => readonly Row[],
  { rowKey = getRowId, selectedByDefault = false }: Options<Row> = {},
) {
  /** Those that are not as they came. */
  const turned = shallowRef(new Set<unknown>())
  const ticked = (row: Row) => turned.value.has(rowKey(row)) !== selectedByDefault
  const has = (...some: Row[]) => some.length > 0 && some.every(ticked)

  function toggle(...some: Row[]) {
    const all = has(...some)
    const next = new Set(turned.value)
    for (const row of some) {
      if (all === selectedByDefault) next.add(rowKey(row))
      else next.delete(rowKey(row))
    }
    turned.value = next
  }
  watch(
    () => new Set(rows().map(rowKey)),
    (there) => (turned.value = new Set([...turned.value].filter((id) => there.has(id)))),
  )
  const chosen = computed(() => rows().filter(ticked))

  return reactive({
    /** The ticked ones, in the order of the list. */
    rows: chosen,
    all: computed(() => has(...rows())),
    has,
    /** Ticks these rows, or none of them if all were. */
    toggle: toggle,
    toggleAll: () => toggle(...rows()),
    /** As the rows came. */
    reset: () => void (turned.value = new Set()),
    sum: (of: (row: Row) => number) => chosen.value.reduce((sum, row) => sum + of(row), 0),
  })
}
