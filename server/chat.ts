import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type WebSocket } from 'ws'
import { MessageType } from '../src/areas/general/chat/messageType.ts'
import { formatTime } from '../src/common/time.ts'
import {
  blockUser,
  blocks,
  deletedChats,
  hasBlockedUser,
  messages,
  unblockUser,
  type StoredMessage,
} from './data/chats.ts'
import { findDatingMember } from './data/datingMembers.ts'
import { findPersonById, toPublicUserRecord } from './data/people.ts'
import { findPersonIdByToken } from './sessions.ts'
import { nextId, nowInSeconds } from './tables.ts'

const pageSize = 20

/** Open chat connections, keyed by user id. */
const connections = new Map<number, Set<{ socket: WebSocket; token: string }>>()

/** Sends data to one phone or browser tab. `cmd` names the kind of data, such as "chatList". */
function sendToSocket(socket: WebSocket, cmd: string, data: unknown, msg = '', code = 200) {
  socket.send(JSON.stringify({ code, msg, cmd, data }))
}

/** Sends data to all browser tabs and phones on which the user is connected to the chat. */
function sendToUser(userId: number, cmd: string, data: unknown) {
  const userConnections = connections.get(userId) ?? []
  for (const { socket } of userConnections) sendToSocket(socket, cmd, data)
}

function findApprovedDatingMember(userId: number) {
  const member = findDatingMember({ id: userId })
  const isApproved = member?.status === 1
  return isApproved ? member : undefined
}

/**
 * Returns the record of a user that another user, the viewer, may see. Dating members see each other's dating names and
 * photos. Returns undefined if the user doesn't exist.
 */
function findUserRecordForViewer({ userId, viewerId }: { userId: number; viewerId: number }) {
  const person = findPersonById(userId)
  if (!person) return undefined
  const datingMember = findApprovedDatingMember(userId)
  if (!datingMember || !findApprovedDatingMember(viewerId)) return toPublicUserRecord(person)
  return { ...toPublicUserRecord(person), user_nickname: datingMember.love_name, image: datingMember.love_topimg }
}

const toChatMessageRow = (message: StoredMessage) => ({
  ...message,
  create_time: formatTime(message.create_time, 'MM-DD hh:mm'),
  from_user: findUserRecordForViewer({ userId: message.from_uid, viewerId: message.to_uid }),
  to_user: findUserRecordForViewer({ userId: message.to_uid, viewerId: message.from_uid }),
})

/** Returns a user's messages with another user, oldest first. Leaves out those that the user has deleted. */
function getVisibleMessages(userId: number, peerId: number) {
  const deletedChat = deletedChats.findLast(({ uid, to_uid }) => uid === userId && to_uid === peerId)
  const lastDeletedId = deletedChat?.until ?? 0
  return messages.filter(({ id, from_uid, to_uid }) => {
    const isSent = from_uid === userId && to_uid === peerId
    const isReceived = from_uid === peerId && to_uid === userId
    return id > lastDeletedId && (isSent || isReceived)
  })
}

/** Summarizes a chat for the chat list. The first message identifies the chat and its two users. */
function toChatListRow(chatMessages: StoredMessage[]) {
  const firstMessage = chatMessages[0]!
  const lastMessage = chatMessages.at(-1)!
  const { id, from_uid, to_uid } = firstMessage
  return {
    id,
    to_uid,
    user: findUserRecordForViewer({ userId: from_uid, viewerId: to_uid }),
    to_user: findUserRecordForViewer({ userId: to_uid, viewerId: from_uid }),
    messageLast: toChatMessageRow(lastMessage),
  }
}

/** Returns the user's chats, starting with the chat that has the latest message. */
function getChatList(userId: number) {
  const peerIds = new Set<number>()
  for (const { from_uid, to_uid } of messages) {
    if (from_uid === userId) peerIds.add(to_uid)
    else if (to_uid === userId) peerIds.add(from_uid)
  }
  const chats = [...peerIds].map((peerId) => getVisibleMessages(userId, peerId)).filter((chat) => chat.length > 0)
  const getLastMessageId = (chat: StoredMessage[]) => chat.at(-1)!.id
  return chats.sort((a, b) => getLastMessageId(b) - getLastMessageId(a)).map(toChatListRow)
}

function getBlocksWithUsers(userId: number) {
  const userBlocks = blocks.filter(({ uid }) => uid === userId)
  return userBlocks.map((block) => ({
    ...block,
    to_user: findUserRecordForViewer({ userId: block.to_uid, viewerId: userId }),
  }))
}

const messageTypes: number[] = Object.values(MessageType)

/** Saves a chat message and sends it to both users. Does nothing if the recipient has blocked the sender. */
export function sendChatMessage(
  from_uid: number,
  to_uid: number,
  content: string,
  msg_type: number = MessageType.text,
) {
  if (hasBlockedUser({ userId: to_uid, blockedUserId: from_uid })) return
  const message = { id: nextId(), from_uid, to_uid, msg_type, content, create_time: nowInSeconds() }
  messages.push(message)
  const row = toChatMessageRow(message)
  // Users who write to themselves get the message only once.
  const recipientIds = new Set([from_uid, to_uid])
  for (const userId of recipientIds) sendToUser(userId, 'private', row)
}

/** Handles a command that the app has sent over the user's chat connection. */
function handleCommand(userId: number, socket: WebSocket, cmd: unknown, data: Record<string, unknown> = {}) {
  const peerId = Number(data.to_uid)
  switch (cmd) {
    case 'chatList':
      return sendToSocket(socket, 'chatList', getChatList(userId))
    case 'BlackList':
      return sendToSocket(socket, 'blackList', getBlocksWithUsers(userId))
    case 'chatRecord': {
      const newestFirst = getVisibleMessages(userId, peerId).reverse()
      const start = (Math.max(1, Number(data.page) || 1) - 1) * pageSize
      return sendToSocket(socket, 'chatRecord', newestFirst.slice(start, start + pageSize).map(toChatMessageRow))
    }
    case 'sendPrivate': {
      const content = String(data.message ?? '')
      const msg_type = Number(data.msg_type)
      if (!findPersonById(peerId) || !content.trim() || !messageTypes.includes(msg_type)) return undefined
      const isBlockedByPeer = hasBlockedUser({ userId: peerId, blockedUserId: userId })
      if (isBlockedByPeer) return sendToSocket(socket, 'sendPrivate', null, '对方已拉黑', 202)
      return sendChatMessage(userId, peerId, content, msg_type)
    }
    case 'DelChat':
      deletedChats.push({ uid: userId, to_uid: peerId, until: messages.at(-1)?.id ?? 0 })
      return undefined
    case 'AddBlack':
      if (findPersonById(peerId)) blockUser(userId, peerId)
      return sendToSocket(socket, 'blackList', getBlocksWithUsers(userId))
    case 'DelBlack':
      unblockUser(userId, peerId)
      return sendToSocket(socket, 'blackList', getBlocksWithUsers(userId))
  }
  return undefined
}

function handleConnection(socket: WebSocket, token: string) {
  const userId = findPersonIdByToken(token)
  if (!userId) {
    sendToSocket(socket, 'sysMes', null, '请先登录', 401)
    return socket.close()
  }
  const userConnections = connections.get(userId) ?? new Set()
  connections.set(userId, userConnections)
  // An account can only chat on one phone at a time. Tabs of one browser share a token and count as one phone.
  for (const oldConnection of userConnections) {
    if (oldConnection.token === token) continue
    userConnections.delete(oldConnection)
    sendToSocket(oldConnection.socket, 'sysMes', null, '异地登录')
    oldConnection.socket.close()
  }
  const connection = { socket, token }
  userConnections.add(connection)
  socket.on('close', () => userConnections.delete(connection))
  socket.on('error', (error) => console.warn('Chat connection failed:', error.message))
  socket.on('message', (text) => {
    if (!findPersonIdByToken(token)) return socket.close()
    try {
      const { cmd, data } = JSON.parse(String(text)) as { cmd?: unknown; data?: Record<string, unknown> }
      handleCommand(userId, socket, cmd, data)
    } catch (error) {
      console.warn('Invalid chat command:', error)
    }
  })
  return sendToSocket(socket, 'loginSuccess', { uid: userId }, '登录成功')
}

/** The only method of the HTTP server that the chat needs. */
export interface UpgradeEmitter {
  on(event: 'upgrade', listener: (request: IncomingMessage, stream: Duplex, head: Buffer) => void): unknown
}

/** Accepts chat connections at `/chat`. Ignores all other WebSocket connections, such as Vite's. */
export function acceptChatConnections(server: UpgradeEmitter) {
  const maxMessageBytes = 64 * 1024
  const webSocketServer = new WebSocketServer({ noServer: true, maxPayload: maxMessageBytes })
  server.on('upgrade', (request, stream, head) => {
    const { pathname, searchParams } = new URL(`http://localhost${request.url}`)
    if (pathname !== '/chat') return
    const token = searchParams.get('token') ?? ''
    webSocketServer.handleUpgrade(request, stream, head, (socket) => handleConnection(socket, token))
  })
}
