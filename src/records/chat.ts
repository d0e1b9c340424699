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
  /** As the server writes it. */
  create_time?: string | number
}

/** One conversation of the chat list. */
export interface ChatListRow {
  id?: number
  to_uid?: number
  user?: UserRecord
  to_user?: UserRecord
  messageLast?: ChatMessageRow
  /** The one of the two whom the signed-in user talks with; the chat module finds out. */
  peer?: UserRecord
  /** Unread messages. */
  badge?: number
}

/** A user whom the signed-in user has blocked. */
export interface BlockedUser {
  id?: number
  to_uid?: number
  to_user?: UserRecord
  /** Unix seconds. */
  createtime?: number
}

/** One page of the talk with somebody, the newest is 1. */
export interface ChatHistoryPage {
  to_uid: number
  page: number
}

/** What the app sends to the chat server. */
export type ChatCommand =
  | { cmd: 'chatList' | 'BlackList' }
  | { cmd: 'chatRecord'; data: ChatHistoryPage }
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
