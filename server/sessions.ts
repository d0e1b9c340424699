import { randomUUID } from 'node:crypto'
import { kept } from './kept.ts'

interface Session {
  personId: number
  until: number
  /** He has signed in to the talent portal. The token names the same person to the whole town. */
  portal: boolean
}

const month = 30 * 24 * 3600 * 1000
const sessions = kept('sessions', () => new Map<string, Session>())

/** A new token for this person. Other phones stay signed in. */
export function openSession(personId: number, lasts = month, portal = false): string {
  const token = randomUUID()
  sessions.set(token, { personId, until: Date.now() + lasts, portal })
  return token
}
export const enterPortal = (personId: number) => openSession(personId, month, true)
export const isInPortal = (token: unknown) => Boolean(sessions.get(String(token))?.portal)

/** Whose token this is, while it is good. */
export function personOf(token: string): number | undefined {
  const session = sessions.get(token)
  if (session && session.until > Date.now()) return session.personId
  sessions.delete(token)
  return undefined
}

/** Signs a person out everywhere. */
export function closeSessions(personId: number) {
  for (const [token, session] of sessions) if (session.personId === personId) sessions.delete(token)
}
