/*
 * Checks that a ballot never exceeds ten votes and that its request params follow the candidate
 * list.
 */
import { expect, test } from 'vitest'
import { toRestaurantVoteParams, assignRestaurantVotes } from './votes'

// A restaurant's own earlier votes don't reduce what it can get: with 8 votes on restaurant 1,
// restaurant 2 gets 10 − 8 = 2 of the 5 requested.
test.each([
  ['allows the last vote', { 1: 4, 2: 5 }, 1, 5, 5, false],
  ['refuses one vote too many', { 1: 5, 2: 5 }, 1, 6, 5, true],
  ['reduces an entered number to the remaining votes', { 1: 8 }, 2, 5, 2, true],
  ['lets the user take all votes back', { 1: 8 }, 1, 0, 0, false],
])('%s', (_, votes, id, requestedCount, count, isReduced) => {
  expect(assignRestaurantVotes(votes, id, requestedCount)).toEqual({ votes: { ...votes, [id]: count }, isReduced })
})

test('sends only restaurants with votes, in the order of the list', () => {
  expect(toRestaurantVoteParams({ 3: 2, 1: 1, 2: 0 }, [{ id: 1 }, { id: 2 }, { id: 3 }])).toEqual([
    { id: 1, number: 1 },
    { id: 3, number: 2 },
  ])
})
