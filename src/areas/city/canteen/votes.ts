import { arrayOrEmpty } from '@/common/coerce'
import type { RestaurantCandidate } from './replies'

/** How many votes a user can submit at once, for one or several restaurants. */
export const maxVotesPerBallot = 10

/** Numbers of votes, keyed by restaurant ID. */
export type RestaurantVotes = Record<number, number>

/**
 * Returns the user's votes after giving a restaurant a new number of votes. If all votes together exceed the limit, the
 * restaurant only gets the remaining votes and `isReduced` is true.
 */
export function setRestaurantVotes(votes: RestaurantVotes, restaurantId: number, requestedCount: number) {
  const otherEntries = Object.entries(votes).filter(([id]) => Number(id) !== restaurantId)
  const otherVoteCount = otherEntries.reduce((sum, [, count]) => sum + count, 0)
  const count = Math.min(requestedCount, maxVotesPerBallot - otherVoteCount)
  return { votes: { ...votes, [restaurantId]: count }, isReduced: count < requestedCount }
}

/** Converts the user's votes to request params. Leaves out restaurants without votes. */
export function createBallot(votes: RestaurantVotes, candidates: readonly RestaurantCandidate[] | null | undefined) {
  const chosenCandidates = arrayOrEmpty(candidates).filter(({ id }) => votes[id!])
  return chosenCandidates.map(({ id }) => ({ id, number: votes[id!]! }))
}
