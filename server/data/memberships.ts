import { hoursAgo, nowInSeconds, table } from '../tables.ts'
import { notify } from './notices.ts'
import { findPersonById } from './people.ts'

interface Term {
  user_id: number
  /** Unix seconds. */
  end_time: number
}

const days = 24

/** Members of the platform, who pay less in its mall. */
export const memberships = table('memberships', (): Term[] => [
  { user_id: 101, end_time: hoursAgo(-212 * days) },
  { user_id: 108, end_time: hoursAgo(30 * days) },
])

/** Leaders of buying groups. */
export const leaders = table('leaders', (): Term[] => [{ user_id: 102, end_time: hoursAgo(-20 * days) }])

/** Somebody's term, as long as it runs. */
export const findMembershipTerm = (terms: Term[], user_id: unknown) =>
  terms.find((one) => one.user_id === user_id && one.end_time > nowInSeconds())

/** Starts a term, or makes the one that runs longer. */
export function extendMembership(terms: Term[], user_id: number, seconds: number) {
  const running = findMembershipTerm(terms, user_id)
  if (running) running.end_time += seconds
  else terms.push({ user_id, end_time: nowInSeconds() + seconds })
  // Shops see a member by his record.
  if (terms === memberships) findPersonById(user_id)!.record.vip = 1
  else if (!running) notify(user_id, '你是团长了，码和券都在这里', '/pages/my/servercode/tzactionsheet')
}
