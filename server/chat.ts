import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type WebSocket } from 'ws'
import { formatTime } from '../src/common/time.ts'
import { nextId, nowInSeconds } from './tables.ts'
import { findPersonIdByToken } from './sessions.ts'
import { blockUser, blocks, deletedChats, isBlocked, messages, unblockUser, type StoredMessage } from './data/chats.ts'
import { findDatingMember } from './data/datingMembers.ts'
import { findPersonById, toPublicRecord } from './data/people.ts'

const pageSize = 20

/** Open chat connections, keyed by user id. */
const connections = new Map<number, Set<{ socket: WebSocket; token: string }>>()

const sendToSocket = (socket: WebSocket, cmd: string, data: unknown, msg = '', code = 200) =>
  socket.send(JSON.stringify({ code, msg, cmd, data }))

function sendToUser(userId: number, cmd: string, data: unknown) {
  for (const { socket } of connections.get(userId) ?? []) sendToSocket(socket, cmd, data)
}

/** Returns a user's public record. Two dating members see each other's dating names and pictures instead. */
function toChatUser(userId: number, peerId: number) {
  const person = findPersonById(userId)
  if (!person) return undefined
  const profile = findDatingMember({ id: userId })
  const peerProfile = findDatingMember({ id: peerId })
  if (profile?.status !== 1 || peerProfile?.status !== 1) return toPublicRecord(person)
  return { ...toPublicRecord(person), user_nickname: profile.love_name, image: profile.love_topimg }
}

const toMessageRow = (message: StoredMessage) => ({
  ...message,
  create_time: formatTime(message.create_time, 'MM-DD hh:mm'),
  from_user: toChatUser(message.from_uid, message.to_uid),
  to_user: toChatUser(message.to_uid, message.from_uid),
})

/** Returns the messages between two users, oldest first. Leaves out the messages that the first user has deleted. */
function getMessagesBetween(userId: number, peerId: number) {
  const deletedChat = deletedChats.findLast(({ uid, to_uid }) => uid === userId && to_uid === peerId)
  const lastDeletedId = deletedChat?.until ?? 0
  return messages.filter(({ id, from_uid, to_uid }) => {
    const isSent = from_uid === userId && to_uid === peerId
    const isReceived = from_uid === peerId && to_uid === userId
    return id > lastDeletedId && (isSent || isReceived)
  })
}

function toChatListRow(chatMessages: StoredMessage[]) {
  const { id, from_uid, to_uid } = chatMessages[0]!
  return {
    id,
    to_uid,
    user: toChatUser(from_uid, to_uid),
    to_user: toChatUser(to_uid, from_uid),
    messageLast: toMessageRow(chatMessages.at(-1)!),
  }
}

/** Returns the user's chats. The chat with the latest message comes first. */
function getChatList(userId: number) {
  const userMessages = messages.filter(({ from_uid, to_uid }) => from_uid === userId || to_uid === userId)
  const peerIds = new Set(userMessages.map(({ from_uid, to_uid }) => (from_uid === userId ? to_uid : from_uid)))
  return [...peerIds]
    .map((peerId) => getMessagesBetween(userId, peerId))
    .filter((chatMessages) => chatMessages.length)
    .sort((a, b) => b.at(-1)!.id - a.at(-1)!.id)
    .map(toChatListRow)
}

const getBlockedUsers = (userId: number) =>
  blocks.filter(({ uid }) => uid === userId).map((row) => ({ ...row, to_user: toChatUser(row.to_uid, userId) }))

/** Saves a chat message and sends it to both users. Does nothing if the recipient has blocked the sender. */
export function sendChatMessage(from_uid: number, to_uid: number, content: string, msg_type = 1) {
  if (isBlocked(to_uid, from_uid)) return
  const message = { id: nextId(messages), from_uid, to_uid, msg_type, content, create_time: nowInSeconds() }
  messages.push(message)
  const row = toMessageRow(message)
  for (const userId of new Set([from_uid, to_uid])) sendToUser(userId, 'private', row)
}

/** Handles a command that the app has sent over its chat connection. */
function handleCommand(userId: number, socket: WebSocket, cmd: unknown, data: Record<string, unknown> = {}) {
  const peerId = Number(data.to_uid)
  switch (cmd) {
    case 'chatList':
      return sendToSocket(socket, 'chatList', getChatList(userId))
    case 'BlackList':
      return sendToSocket(socket, 'blackList', getBlockedUsers(userId))
    case 'chatRecord': {
      const newestFirst = getMessagesBetween(userId, peerId).reverse()
      const start = (Math.max(1, Number(data.page) || 1) - 1) * pageSize
      return sendToSocket(socket, 'chatRecord', newestFirst.slice(start, start + pageSize).map(toMessageRow))
    }
    case 'sendPrivate': {
      const content = String(data.message ?? '')
      const msg_type = Number(data.msg_type)
      if (!findPersonById(peerId) || !content.trim() || ![1, 2, 3].includes(msg_type)) return undefined
      if (isBlocked(peerId, userId)) return sendToSocket(socket, 'sendPrivate', null, '对方已拉黑', 202)
      return sendChatMessage(userId, peerId, content, msg_type)
    }
    case 'DelChat':
      deletedChats.push({ uid: userId, to_uid: peerId, until: messages.at(-1)?.id ?? 0 })
      return undefined
    case 'AddBlack':
      if (findPersonById(peerId)) blockUser(userId, peerId)
      return sendToSocket(socket, 'blackList', getBlockedUsers(userId))
    case 'DelBlack':
      unblockUser(userId, peerId)
      return sendToSocket(socket, 'blackList', getBlockedUsers(userId))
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
  // An account can only chat on one phone at a time. The tabs of a browser share a token, so they count as one phone.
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

/** The part of an HTTP server that the chat needs. */
export interface UpgradeEmitter {
  on(event: 'upgrade', listener: (request: IncomingMessage, stream: Duplex, head: Buffer) => void): unknown
}

/** Accepts chat connections at `/chat`. Ignores all other WebSocket connections, such as those from Vite. */
export function attachChat(server: UpgradeEmitter) {
  const webSocketServer = new WebSocketServer({ noServer: true, maxPayload: 64 * 1024 })
  server.on('upgrade', (request, stream, head) => {
    const { pathname, searchParams } = new URL(`http://localhost${request.url}`)
    if (pathname !== '/chat') return
    const token = searchParams.get('token') ?? ''
    webSocketServer.handleUpgrade(request, stream, head, (socket) => handleConnection(socket, token))
  })
}
