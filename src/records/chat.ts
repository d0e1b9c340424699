import type { UserRecord } from './user'

/** One chat message. */
export interface ChatMessageRow {
  id?: number
  from_uid?: number
  to_uid?: number
  from_user?: UserRecord
  to_user?: UserRecord
  /** 1 text, 2 picture, 3 voice. */
  msg_type?: number
  content?: string
  create_time?: number
  /** Length of a voice message in seconds, when it is known. */
  duration?: number
}

/** One conversation of the chat list. */
export interface ChatListRow {
  id?: number
  to_uid?: number
  user?: UserRecord
  to_user?: UserRecord
  messageLast?: ChatMessageRow
  /** Its swipe actions are open. */
  show?: boolean
  /** Unread messages. */
  badge?: number
}

/** A user whom the signed-in user has blocked. */
export interface BlockedRow {
  id?: number
  to_uid?: number
  to_user?: UserRecord
  show?: boolean
}

/** What the app sends to the chat server. */
export type ChatCommand =
  | { cmd: 'chatList' | 'BlackList' }
  | { cmd: 'chatRecord'; data: { to_uid: number; page: number } }
  | { cmd: 'DelChat' | 'AddBlack' | 'DelBlack'; data: { to_uid: number } }
  | {
      cmd: 'sendPrivate'
      data: { from_uid: number; to_uid: number; msg_type: 1 | 2 | 3; message_id: string; message: string }
    }

/** What the chat server sends: 200 an answer or a push, 202 the other party has blocked the sender. */
export interface ChatSocketMessage {
  code: number
  msg?: string
  cmd?: string
  data?: unknown
}
