import type { ChatMessageRow } from '@/records/chat'

/**
 * A chat message from the user that the chat server hasn't delivered yet. Pages can show it like any other message. Its
 * id is negative until the server assigns the final id.
 */
export interface OutgoingMessage extends ChatMessageRow {
  id: number
  /** Random id that distinguishes messages with the same text. */
  message_id: string
  to_uid: number
  msg_type: 1 | 2
  content: string
  /** Whether the server has taken too long to deliver the message. The user can then send the message again. */
  failed: boolean
  /** Number of the connection through which the app has sent the message. */
  connectionNumber: number
  /** Id of the newest chat message at the time of sending. The server assigns a higher id to the sent message. */
  after: number
}

/**
 * Returns whether `row` may be the server's copy of an outgoing message. Ignores the text, which the server can change.
 */
function canConfirmDelivery(row: ChatMessageRow, message: OutgoingMessage) {
  const isNewer = Number(row.id) > message.after
  const hasSameRecipient = Number(row.to_uid) === message.to_uid
  const hasSameType = Number(row.msg_type) === message.msg_type
  return isNewer && hasSameRecipient && hasSameType
}

/**
 * Returns the outgoing messages that the server has delivered. The server confirms a delivery by sending the message
 * back to its sender. `rows` contains these copies, and each of them confirms one outgoing message. Without a copy, the
 * app can't know whether a message has arrived, because a dead connection can stay open for a long time.
 */
export function findDeliveredMessages(outgoing: OutgoingMessage[], rows: ChatMessageRow[]) {
  const undelivered = [...outgoing]
  for (const row of rows) {
    const candidates = undelivered.filter((message) => canConfirmDelivery(row, message))
    const messageWithSameText = candidates.find((message) => message.content === row.content)
    // If no text matches, the server has changed it. Choose the first message that is still waiting.
    const delivered = messageWithSameText ?? candidates.find((message) => !message.failed)
    if (delivered) undelivered.splice(undelivered.indexOf(delivered), 1)
  }
  return outgoing.filter((message) => !undelivered.includes(message))
}
