import type { ChatMessageRow } from '@/records/chat'

/** What a chat room shows of a talk. */
export interface Talk {
  /** Oldest first. */
  chatRecord: ChatMessageRow[]
  /** Pages of history that are there. */
  page: number
  /** There is nothing older. */
  complete: boolean
}

export const newTalk = (): Talk => ({ chatRecord: [], page: 0, complete: false })

/** A message comes once, however often the server tells it. */
export function addMessages(talk: Talk, rows: ChatMessageRow[], where: 'before' | 'after' = 'after') {
  const known = new Set(talk.chatRecord.map(({ id }) => id))
  const fresh = rows.filter(({ id }) => !known.has(id))
  talk.chatRecord = where === 'before' ? [...fresh, ...talk.chatRecord] : [...talk.chatRecord, ...fresh]
}

/** Puts the next older page above what is shown; `last` when nothing is older. */
export function addOlder(talk: Talk, rows: ChatMessageRow[], last: boolean) {
  addMessages(talk, rows, 'before')
  talk.page++
  talk.complete = last
}

/**
 * Takes in the newest page, which is asked for at each show: messages that came meanwhile join those
 * shown. After so many that the page doesn't reach back to them, the talk starts anew from it.
 */
export function addNewest(talk: Talk, rows: ChatMessageRow[], last: boolean) {
  const known = new Set(talk.chatRecord.map(({ id }) => id))
  if (!rows.some(({ id }) => known.has(id))) Object.assign(talk, newTalk(), { page: 1 })
  addMessages(talk, rows)
  if (last) talk.complete = true
}
