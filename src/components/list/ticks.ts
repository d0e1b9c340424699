import { computed, reactive, shallowRef, watch } from 'vue'
import { idOf } from './pagedList'

interface Options<Row> {
  /** What tells a row from the others, where that isn't its `id`. */
  by?: (row: Row) => unknown
  /** Rows are ticked when they come, as in some carts. */
  first?: boolean
}

/**
 * Which rows of a list are ticked, for deeds on several. Ticks stay with their rows when the list is loaded anew, and go
 * with them:
 *
 *     const ticks = useTicks(() => list.rows)
 *
 *     <TickBox :on="ticks.has(row)" :label="row.name" @click="ticks.turn(row)" />
 *     <TickBox :on="ticks.all" @click="ticks.turnAll">全选</TickBox>
 *     {{ ticks.rows.length }} {{ toYuan(ticks.sum((row) => toCents(row.price))) }}
 *
 * `has` and `turn` also take the rows of a group at once: `ticks.turn(...shop.lines)`.
 */
export function useTicks<Row extends object>(
  rows: () => readonly Row[],
  { by = idOf, first = false }: Options<Row> = {},
) {
  /** Those that are not as they came. */
  const turned = shallowRef(new Set<unknown>())
  const ticked = (row: Row) => turned.value.has(by(row)) !== first
  const has = (...some: Row[]) => some.length > 0 && some.every(ticked)

  function turn(...some: Row[]) {
    const all = has(...some)
    const next = new Set(turned.value)
    for (const row of some) {
      if (all === first) next.add(by(row))
      else next.delete(by(row))
    }
    turned.value = next
  }
  watch(
    () => new Set(rows().map(by)),
    (there) => (turned.value = new Set([...turned.value].filter((id) => there.has(id)))),
  )
  const chosen = computed(() => rows().filter(ticked))

  return reactive({
    /** The ticked ones, in the order of the list. */
    rows: chosen,
    all: computed(() => has(...rows())),
    has,
    /** Ticks these rows, or none of them if all were. */
    turn,
    turnAll: () => turn(...rows()),
    /** As the rows came. */
    clear: () => void (turned.value = new Set()),
    sum: (of: (row: Row) => number) => chosen.value.reduce((sum, row) => sum + of(row), 0),
  })
}
