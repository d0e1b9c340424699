import { expect, test } from 'vitest'
import { ballotOf, give } from './votes'

test.each([
  ['the last vote', { 1: 4, 2: 5 }, 1, 5, 5, false],
  ['one too many', { 1: 5, 2: 5 }, 1, 6, 5, true],
  ['typed beyond what the others leave', { 1: 8 }, 2, 5, 2, true],
  ['taken back', { 1: 8 }, 1, 0, 0, false],
])('%s', (_, votes, id, wanted, count, short) => {
  expect(give(votes, id, wanted)).toEqual({ votes: { ...votes, [id]: count }, short })
})

test('only restaurants with votes are sent, in their order', () => {
  expect(ballotOf({ 3: 2, 1: 1, 2: 0 }, [{ id: 1 }, { id: 2 }, { id: 3 }])).toEqual([
    { id: 1, number: 1 },
    { id: 3, number: 2 },
  ])
})
