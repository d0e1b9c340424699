import { hoursAgo, nowInSeconds, table } from '../tables.ts'
import { notifyUser } from './notices.ts'
import { findPersonById } from './people.ts'

/** The period for which a user has paid to be a platform member or a group leader. */
interface Term {
  user_id: number
  /** Unix time in seconds. */
  end_time: number
}

const hoursPerDay = 24

/** Terms of platform members, who pay less in the mall. One of these sample memberships has expired. */
export const memberships = table('memberships', (): Term[] => [
  { user_id: 101, end_time: hoursAgo(-212 * hoursPerDay) },
  { user_id: 108, end_time: hoursAgo(30 * hoursPerDay) },
])

/** Terms of group leaders (团长), who earn a commission on products that they share. */
export const groupLeaderTerms = table('leaders', (): Term[] => [
  { user_id: 102, end_time: hoursAgo(-20 * hoursPerDay) },
])

/** Finds a user's current term as a platform member or group leader. Returns undefined if the user has none. */
export const findActiveTerm = (terms: Term[], userId: unknown) =>
  terms.find((term) => term.user_id === userId && term.end_time > nowInSeconds())

/**
 * Gives a user more time as a platform member or group leader. Extends the user's current term, or starts a new one if
 * there is none. New group leaders get a notification.
 */
export function grantMembershipOrLeaderTerm(terms: Term[], userId: number, durationInSeconds: number) {
  const currentTerm = findActiveTerm(terms, userId)
  if (currentTerm) currentTerm.end_time += durationInSeconds
  else terms.push({ user_id: userId, end_time: nowInSeconds() + durationInSeconds })

  const isMembership = terms === memberships
  const isNewGroupLeader = !isMembership && !currentTerm
  // Merchants' shops give the member discount to users with `vip: 1`.
  if (isMembership) findPersonById(userId)!.record.vip = 1
  if (isNewGroupLeader) notifyUser(userId, '你是团长了，码和券都在这里', '/pages/my/servercode/tzactionsheet')
}
