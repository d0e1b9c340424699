import { randomUUID } from 'node:crypto'
import { people } from './data/people.ts'
import { keepAcrossReloads } from './tables.ts'

interface Session {
  personId: number
  /** Expiry time in milliseconds. */
  expiresAt: number
  /** Whether the session also gives access to the talent portal, which has its own login. */
  isPortalSession: boolean
}

const oneMonth = 30 * 24 * 3600 * 1000
const sessions = keepAcrossReloads('sessions', () => new Map<string, Session>())

/** Logs in a user and returns the login token. The user stays logged in on other devices. */
export function createSession(personId: number, { duration = oneMonth, isPortalSession = false } = {}): string {
  const token = randomUUID()
  sessions.set(token, { personId, expiresAt: Date.now() + duration, isPortalSession })
  return token
}

/**
 * Logs in a user by nickname or phone number and returns the login token, so that tests and scripts can skip the login
 * page. Returns undefined if no name is given, because guests have no token.
 */
export function createTokenForUser(nameOrMobile?: string) {
  if (!nameOrMobile) return undefined
  const person = people.find(({ mobile, record }) => mobile === nameOrMobile || record.user_nickname === nameOrMobile)
  if (!person) throw new Error(`There is no user called ${nameOrMobile}.`)
  return createSession(person.id)
}

export const createTalentPortalSession = (personId: number) => createSession(personId, { isPortalSession: true })
export const isTalentPortalToken = (token: unknown) => Boolean(sessions.get(String(token))?.isPortalSession)

/** Returns the ID of the user who logged in with this token, or undefined if the token is invalid or has expired. */
export function findPersonIdByToken(token: string): number | undefined {
  const session = sessions.get(token)
  if (session && session.expiresAt > Date.now()) return session.personId
  sessions.delete(token)
  return undefined
}

/** Logs a user out on all devices. */
export function endSessions(personId: number) {
  for (const [token, session] of sessions) {
    if (session.personId === personId) sessions.delete(token)
  }
}
