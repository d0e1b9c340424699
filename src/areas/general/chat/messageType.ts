/** Values of `msg_type`, the type of a chat message. */
export const MessageType = { text: 1, picture: 2, voice: 3 } as const
