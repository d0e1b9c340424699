import { arrayOrEmpty } from '@/common/coerce'
import type { Candidate } from './replies'

/** What one can give at a time, to one restaurant or to several. */
export const votesEach = 10

/** Votes by the restaurants' ids. */
export type Votes = Record<number, number>

/** Gives a restaurant so many votes, or as many as the others leave. Tells whether that was less than wanted. */
export function give(votes: Votes, id: number, wanted: number) {
  const others = Object.entries(votes).reduce((sum, [key, count]) => (Number(key) === id ? sum : sum + count), 0)
  const count = Math.min(wanted, votesEach - others)
  return { votes: { ...votes, [id]: count }, short: count < wanted }
}

/** As they are sent, in the order of the list. */
export const ballotOf = (votes: Votes, candidates: readonly Candidate[] | null | undefined) =>
  arrayOrEmpty(candidates).flatMap(({ id }) => (votes[id!] ? { id, number: votes[id!]! } : []))
