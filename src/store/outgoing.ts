import type { ChatMessageRow } from '@/records/chat'

/**
 * A chat message that the user has sent, but that the chat server hasn't delivered yet. Pages can show it like any
 * other message. Its id is negative, because the server assigns the final id.
 */
export interface OutgoingMessage extends ChatMessageRow {
  id: number
  /** Random id that distinguishes messages with the same text. */
  message_id: string
  to_uid: number
  msg_type: 1 | 2
  content: string
  /** The server hasn't delivered the message in time. The user can send it again. */
  failed: boolean
  /** Number of the connection through which the app has sent the message. */
  connectionNumber: number
  /** Id of the newest message at the time of sending. The delivered message gets a higher id. */
  after: number
}

/**
 * Finds the outgoing messages that the server has delivered. `rows` are messages from the server, which also sends the
 * user's own messages back. This is the only reliable confirmation, since a connection can be dead for a long time
 * before it closes.
 */
export function findDeliveredMessages(outgoing: OutgoingMessage[], rows: ChatMessageRow[]) {
  const undelivered = [...outgoing]
  for (const { id, to_uid, msg_type, content } of rows) {
    const candidates = undelivered.filter(
      (message) =>
        Number(id) > message.after && message.to_uid === Number(to_uid) && message.msg_type === Number(msg_type),
    )
    const messageWithSameText = candidates.find((message) => message.content === content)
    // The server may have changed the text. The row then belongs to the first message that is still waiting.
    const delivered = messageWithSameText ?? candidates.find(({ failed }) => !failed)
    if (delivered) undelivered.splice(undelivered.indexOf(delivered), 1)
  }
  return outgoing.filter((message) => !undelivered.includes(message))
}
