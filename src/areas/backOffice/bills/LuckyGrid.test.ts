/*
 * Plays the prize grid with fake timers: one click starts the light, a second one 3 seconds later
 * lets it run out, and `finish` must follow at an exact millisecond. The lit cell then shows which
 * prize was drawn.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import LuckyGrid from './LuckyGrid.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const createPrize = (sort: number, ratio: number) => ({ sort, ratio, img: '', name: `奖品${sort}` })
/**
 * Even numbers get a ratio of 25 and odd ones 0, so four prizes share the full 100.
 */
const prizesInHalfOfTheCells = [1, 6, 3, 2, 5, 4, 7, 8].map((sort) => createPrize(sort, sort % 2 ? 0 : 25))

test.each([
  ['the last of several equally likely prizes', prizesInHalfOfTheCells, 6880, 3, '奖品8'],
  ['a prize in the first cell', [createPrize(1, 10), createPrize(4, 0)], 6530, 0, '奖品1'],
  ['the eighth cell if there are no prizes', [], 6480, 3, ''],
])('stops the light at %s', async (_case, prizeList, duration, cellIndex, name) => {
  const grid = mount(LuckyGrid, { props: { prizeList }, global: { mocks: { $showImg: String } } })
  const button = grid.get('button')
  // The second run shows that the grid can be played again and takes just as long.
  for (const run of [1, 2]) {
    await button.trigger('click')
    await vi.advanceTimersByTimeAsync(3000)
    await button.trigger('click')
    // For a duration of 6880, this stops at 3000 + 3879 = 6879 ms, when `finish` must not have
    // been emitted yet.
    await vi.advanceTimersByTimeAsync(duration - 3001)
    expect(grid.emitted('finish') ?? []).toHaveLength(run - 1)
    await vi.advanceTimersByTimeAsync(1)
    expect(grid.emitted('finish')).toHaveLength(run)
    // The index is the position in the markup, where the eighth prize comes fourth.
    expect(grid.findAll('.grid > *').findIndex((cell) => cell.classes('lit'))).toBe(cellIndex)
    expect(grid.get('.lit').text()).toBe(name)
  }
})
