import type { UserRecord } from './user'

/** One chat message. */
export interface ChatMessageRow {
  id?: number
  from_uid?: number
  to_uid?: number
  from_user?: UserRecord
  to_user?: UserRecord
  /** Type of the message. 1: text, 2: picture, 3: voice message. */
  msg_type?: number
  /** Message text, or the stored path of the picture or recording. */
  content?: string
  /** Time at which the message was sent, formatted by the server. */
  create_time?: string | number
}

/** A chat in the user's list of chats. */
export interface ChatListRow {
  id?: number
  /** User id of `to_user`. */
  to_uid?: number
  /** One of the two participants. Either of them can be the signed-in user. */
  user?: UserRecord
  /** The other participant. */
  to_user?: UserRecord
  messageLast?: ChatMessageRow
  /** The participant who isn't the signed-in user. Set by the app, not by the server. */
  peer?: UserRecord
  /** Number of unread messages. Set by the app, not by the server. */
  badge?: number
}

/** A user whom the signed-in user has blocked. */
export interface BlockedUser {
  id?: number
  to_uid?: number
  to_user?: UserRecord
  /** Time at which the user was blocked, in Unix seconds. */
  createtime?: number
}

/** Identifies one page of the user's chat history with another user. */
export interface ChatHistoryPage {
  /** User id of the other participant. */
  to_uid: number
  /** Page number. Page 1 contains the newest messages. */
  page: number
}

/** A command that the app sends to the chat server. */
export type ChatCommand =
  | { cmd: 'chatList' | 'BlackList' }
  | { cmd: 'chatRecord'; data: ChatHistoryPage }
  | { cmd: 'DelChat' | 'AddBlack' | 'DelBlack'; data: { to_uid: number } }
  | {
      cmd: 'sendPrivate'
      data: { from_uid: number; to_uid: number; msg_type: 1 | 2 | 3; message_id: string; message: string }
    }

/** Anything that the chat server sends: a reply to a command, or an event such as a new chat message. */
export interface ChatSocketMessage {
  /** Result code. 200: success, 202: the recipient has blocked the sender. */
  code: number
  msg?: string
  cmd?: string
  data?: unknown
}
