import type { ChatMessageRow } from '@/records/chat'

/** The part of a chat's history that the phone has loaded. */
export interface ChatHistory {
  /** Messages, oldest first. */
  chatRecord: ChatMessageRow[]
  /** Number of pages loaded. */
  page: number
  /** Whether all older messages are loaded, back to the first one. */
  isComplete: boolean
}

export const createChatHistory = (): ChatHistory => ({ chatRecord: [], page: 0, isComplete: false })

/** Adds messages before or after the loaded messages. Skips messages that are already loaded. */
export function addMessagesToHistory(
  history: ChatHistory,
  rows: ChatMessageRow[],
  position: 'before' | 'after' = 'after',
) {
  const loadedIds = new Set(history.chatRecord.map(({ id }) => id))
  const newRows = rows.filter(({ id }) => !loadedIds.has(id))
  if (position === 'before') history.chatRecord = [...newRows, ...history.chatRecord]
  else history.chatRecord = [...history.chatRecord, ...newRows]
}

/** Adds the next older page of messages. */
export function addOlderMessages(history: ChatHistory, rows: ChatMessageRow[], isLastPage: boolean) {
  addMessagesToHistory(history, rows, 'before')
  history.page++
  history.isComplete = isLastPage
}

/**
 * Adds the newest page of messages. If it doesn't overlap with the loaded messages, there may be a gap in between. In
 * that case, the new page replaces all loaded messages.
 */
export function addNewestMessages(history: ChatHistory, rows: ChatMessageRow[], isLastPage: boolean) {
  const loadedIds = new Set(history.chatRecord.map(({ id }) => id))
  const overlaps = rows.some(({ id }) => loadedIds.has(id))
  if (!overlaps) {
    history.chatRecord = []
    history.page = 1
    history.isComplete = false
  }
  addMessagesToHistory(history, rows)
  if (isLastPage) history.isComplete = true
}
