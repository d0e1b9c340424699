import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'
import { useSelection } from './useSelection'

const lines = (...ids: number[]) => ids.map((id) => ({ id }))

test.each([false, true])(
  'ticks stay with their rows over a reload, and go with them; ticked at first: %s',
  async (first) => {
    const rows = ref(lines(1, 2, 3))
    const ticks = useSelection(() => rows.value, { selectedByDefault: first })
    const ids = () => ticks.rows.map(({ id }) => id)
    expect(ids()).toEqual(first ? [1, 2, 3] : [])
    ticks.toggle(rows.value[1]!)
    expect(ids()).toEqual(first ? [1, 3] : [2])

    rows.value = lines(4, 3, 2)
    await nextTick()
    expect(ids()).toEqual(first ? [4, 3] : [2])
    rows.value = lines(3)
    await nextTick()
    rows.value = lines(2, 3)
    await nextTick()
    expect(ids()).toEqual(first ? [2, 3] : [])
  },
)

test('all are ticked once each is, and a group is ticked or not as a whole', () => {
  const rows = lines(1, 2, 3)
  const ticks = useSelection(() => rows)
  const shop = rows.slice(0, 2)
  ticks.toggle(rows[0]!)
  ticks.toggle(...shop)
  expect([ticks.has(...shop), ticks.all, ticks.sum(({ id }) => id)]).toEqual([true, false, 3])
  ticks.toggle(rows[2]!)
  expect(ticks.all).toBe(true)
  ticks.toggleAll()
  expect(ticks.rows).toEqual([])
  expect(useSelection(() => []).all).toBe(false)
})
