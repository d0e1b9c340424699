import { hoursAgo, nowInSeconds, table } from '../tables.ts'
import { notifyUser } from './notices.ts'
import { findPersonById } from './people.ts'

/** A period during which a user is a member or a group leader. */
interface Term {
  user_id: number
  /** Unix time. */
  end_time: number
}

const hoursPerDay = 24

/** Users with a platform membership, who pay less in the mall. One of these sample memberships has expired. */
export const memberships = table('memberships', (): Term[] => [
  { user_id: 101, end_time: hoursAgo(-212 * hoursPerDay) },
  { user_id: 108, end_time: hoursAgo(30 * hoursPerDay) },
])

/** Terms of group leaders (团长), who earn a commission on products that they share. */
export const groupLeaderTerms = table('leaders', (): Term[] => [
  { user_id: 102, end_time: hoursAgo(-20 * hoursPerDay) },
])

/** Finds a user's current term. Returns undefined if it has ended. */
export const findActiveTerm = (terms: Term[], userId: unknown) =>
  terms.find((term) => term.user_id === userId && term.end_time > nowInSeconds())

/** Extends a user's current term, or starts a new one. */
export function extendTerm(terms: Term[], user_id: number, durationInSeconds: number) {
  const currentTerm = findActiveTerm(terms, user_id)
  if (currentTerm) currentTerm.end_time += durationInSeconds
  else terms.push({ user_id, end_time: nowInSeconds() + durationInSeconds })

  // Shops use this field to recognize members.
  if (terms === memberships) findPersonById(user_id)!.record.vip = 1
  else if (!currentTerm) notifyUser(user_id, '你是团长了，码和券都在这里', '/pages/my/servercode/tzactionsheet')
}
