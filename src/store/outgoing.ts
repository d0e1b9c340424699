import type { ChatMessageRow } from '@/records/chat'

/** Something the user said, until the chat server has passed it on. It looks like any message; its id is below zero. */
export interface OutgoingMessage extends ChatMessageRow {
  id: number
  /** Tells two equal messages apart. */
  message_id: string
  to_uid: number
  msg_type: 1 | 2
  content: string
  /** It got no answer in time, and may be said again. */
  failed: boolean
  /** The number of the line on which it was said, which may have been dead. */
  connectionNumber: number
  /** The newest message there was; its echo is newer. */
  after: number
}

/**
 * Which of them have come back among these messages. A line can be dead for long before it closes, so nothing but
 * the echo tells that a message got through.
 */
export function findDelivered(outgoing: OutgoingMessage[], rows: ChatMessageRow[]) {
  const waiting = [...outgoing]
  for (const { id, to_uid, msg_type, content } of rows) {
    const echo = waiting.filter(
      (one) => Number(id) > one.after && one.to_uid === Number(to_uid) && one.msg_type === Number(msg_type),
    )
    // The server may have changed the words; then it is the one that waits for an answer.
    const found = echo.find((one) => one.content === content) ?? echo.find(({ failed }) => !failed)
    if (found) waiting.splice(waiting.indexOf(found), 1)
  }
  return outgoing.filter((one) => !waiting.includes(one))
}
