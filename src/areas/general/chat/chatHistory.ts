import type { ChatMessageRow } from '@/records/chat'

/** The part of a chat's history that the phone has loaded. */
export interface ChatHistory {
  /** Messages, oldest first. */
  chatRecord: ChatMessageRow[]
  /** Number of pages loaded. */
  page: number
  /** Whether the oldest message is loaded. */
  isComplete: boolean
}

export const createChatHistory = (): ChatHistory => ({ chatRecord: [], page: 0, isComplete: false })

/** Adds messages before or after the loaded ones. Skips those that are already loaded. */
export function addMessages(history: ChatHistory, rows: ChatMessageRow[], position: 'before' | 'after' = 'after') {
  const loadedIds = new Set(history.chatRecord.map(({ id }) => id))
  const newRows = rows.filter(({ id }) => !loadedIds.has(id))
  history.chatRecord = position === 'before' ? [...newRows, ...history.chatRecord] : [...history.chatRecord, ...newRows]
}

export function addOlderMessages(history: ChatHistory, rows: ChatMessageRow[], isLastPage: boolean) {
  addMessages(history, rows, 'before')
  history.page++
  history.isComplete = isLastPage
}

/**
 * Adds the newest page of messages, which loads whenever the user opens the chat room. If the page doesn't overlap with
 * the loaded messages, there may be a gap between them. The history then starts again with the new page.
 */
export function addNewestMessages(history: ChatHistory, rows: ChatMessageRow[], isLastPage: boolean) {
  const loadedIds = new Set(history.chatRecord.map(({ id }) => id))
  const overlaps = rows.some(({ id }) => loadedIds.has(id))
  if (!overlaps) Object.assign(history, createChatHistory(), { page: 1 })
  addMessages(history, rows)
  if (isLastPage) history.isComplete = true
}
