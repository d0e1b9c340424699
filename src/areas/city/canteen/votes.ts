import { arrayOrEmpty } from '@/common/coerce'
import type { RestaurantCandidate } from './replies'

/** Number of votes that a user can submit at once, for one restaurant or for several. */
export const maxVotesPerBallot = 10

/** The number of votes for each restaurant, keyed by restaurant ID. */
export type RestaurantVotes = Record<number, number>

/**
 * Gives a restaurant the requested number of votes, or as many as the user has left. Returns the new votes of all
 * restaurants. `isReduced` is true if the user had too few votes left.
 */
export function assignRestaurantVotes(votes: RestaurantVotes, restaurantId: number, requestedCount: number) {
  const otherRestaurants = Object.entries(votes).filter(([id]) => Number(id) !== restaurantId)
  const votesForOthers = otherRestaurants.reduce((sum, [, voteCount]) => sum + voteCount, 0)
  const availableVotes = maxVotesPerBallot - votesForOthers
  const assignedCount = Math.min(requestedCount, availableVotes)
  return { votes: { ...votes, [restaurantId]: assignedCount }, isReduced: assignedCount < requestedCount }
}

/** Returns the votes as request params, in the order of the candidates. Leaves out candidates without votes. */
export function toRestaurantVoteParams(
  votes: RestaurantVotes,
  candidates: readonly RestaurantCandidate[] | null | undefined,
) {
  const chosenCandidates = arrayOrEmpty(candidates).filter(({ id }) => votes[id!])
  return chosenCandidates.map(({ id }) => ({ id, number: votes[id!]! }))
}
