import { randomUUID } from 'node:crypto'
import { keepAcrossReloads } from './tables.ts'
import { people } from './data/people.ts'

interface Session {
  personId: number
  until: number
  /** He has signed in to the talent portal. The token names the same person to the whole town. */
  portal: boolean
}

const month = 30 * 24 * 3600 * 1000
const sessions = keepAcrossReloads('sessions', () => new Map<string, Session>())

/** A new token for this person. Other phones stay signed in. */
export function createSession(personId: number, lasts = month, portal = false): string {
  const token = randomUUID()
  sessions.set(token, { personId, until: Date.now() + lasts, portal })
  return token
}
/** For tests and tools: the token of somebody by his nickname or phone number; a guest has neither. */
export function findTokenOf(name?: string) {
  const person = people.find(({ mobile, record }) => name && [mobile, record.user_nickname].includes(name))
  if (name && !person) throw new Error(`Nobody is called ${name}.`)
  return person && createSession(person.id)
}

export const createPortalSession = (personId: number) => createSession(personId, month, true)
export const isPortalToken = (token: unknown) => Boolean(sessions.get(String(token))?.portal)

/** Whose token this is, while it is good. */
export function findPersonIdByToken(token: string): number | undefined {
  const session = sessions.get(token)
  if (session && session.until > Date.now()) return session.personId
  sessions.delete(token)
  return undefined
}

/** Signs a person out everywhere. */
export function endSessions(personId: number) {
  for (const [token, session] of sessions) if (session.personId === personId) sessions.delete(token)
}
