import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type WebSocket } from 'ws'
import { formatTime } from '../src/common/time.ts'
import { nextId, nowInSeconds } from './tables.ts'
import { findPersonIdByToken } from './sessions.ts'
import { block, blocks, deletedChats, isBlocked, messages, unblock, type Message } from './data/chats.ts'
import { findDatingMember } from './data/loveMembers.ts'
import { findPersonById, toPublicRecord } from './data/people.ts'

const pageSize = 20

/** Open connections, by person. */
const phones = new Map<number, Set<{ socket: WebSocket; token: string }>>()

const send = (socket: WebSocket, cmd: string, data: unknown, msg = '', code = 200) =>
  socket.send(JSON.stringify({ code, msg, cmd, data }))

const sendTo = (personId: number, cmd: string, data: unknown) => {
  for (const { socket } of phones.get(personId) ?? []) send(socket, cmd, data)
}

/** One of two who talk. People who look for a partner know each other by their profiles. */
function user(id: number, other: number) {
  const person = findPersonById(id)
  if (!person) return undefined
  const [own, his] = [findDatingMember({ id }), findDatingMember({ id: other })]
  if (own?.status !== 1 || his?.status !== 1) return toPublicRecord(person)
  return { ...toPublicRecord(person), user_nickname: own.love_name, image: own.love_topimg }
}

const messageRow = (message: Message) => ({
  ...message,
  create_time: formatTime(message.create_time, 'MM-DD hh:mm'),
  from_user: user(message.from_uid, message.to_uid),
  to_user: user(message.to_uid, message.from_uid),
})

/** What a person still has of his talk with another, oldest first. */
function talkOf(me: number, other: number) {
  const until = deletedChats.findLast(({ uid, to_uid }) => uid === me && to_uid === other)?.until ?? 0
  return messages.filter(
    ({ id, from_uid, to_uid }) =>
      id > until && ((from_uid === me && to_uid === other) || (from_uid === other && to_uid === me)),
  )
}

function chatList(me: number) {
  const others = new Set(
    messages
      .filter(({ from_uid, to_uid }) => from_uid === me || to_uid === me)
      .map(({ from_uid, to_uid }) => (from_uid === me ? to_uid : from_uid)),
  )
  return [...others]
    .map((other) => talkOf(me, other))
    .filter((talk) => talk.length)
    .sort((a, b) => b.at(-1)!.id - a.at(-1)!.id)
    .map((talk) => {
      const { id, from_uid, to_uid } = talk[0]!
      const parties = { user: user(from_uid, to_uid), to_user: user(to_uid, from_uid) }
      return { id, to_uid, ...parties, messageLast: messageRow(talk.at(-1)!) }
    })
}

const blackList = (me: number) =>
  blocks.filter(({ uid }) => uid === me).map((block) => ({ ...block, to_user: user(block.to_uid, me) }))

/** Puts a message into the talk of two people, and on their screens. */
export function sendChatMessage(from_uid: number, to_uid: number, content: string, msg_type = 1) {
  // Who doesn't want to hear from somebody doesn't.
  if (isBlocked(to_uid, from_uid)) return
  const message = { id: nextId(messages), from_uid, to_uid, msg_type, content, create_time: nowInSeconds() }
  messages.push(message)
  const row = messageRow(message)
  for (const party of new Set([from_uid, to_uid])) sendTo(party, 'private', row)
}

/** Carries out one command of the app. */
function obey(me: number, socket: WebSocket, cmd: unknown, data: Record<string, unknown> = {}) {
  const other = Number(data.to_uid)
  switch (cmd) {
    case 'chatList':
      return send(socket, 'chatList', chatList(me))
    case 'BlackList':
      return send(socket, 'blackList', blackList(me))
    case 'chatRecord': {
      const newestFirst = talkOf(me, other).reverse()
      const from = (Math.max(1, Number(data.page) || 1) - 1) * pageSize
      return send(socket, 'chatRecord', newestFirst.slice(from, from + pageSize).map(messageRow))
    }
    case 'sendPrivate': {
      const content = String(data.message ?? '')
      const msg_type = Number(data.msg_type)
      if (!findPersonById(other) || !content.trim() || ![1, 2, 3].includes(msg_type)) return undefined
      if (isBlocked(other, me)) return send(socket, 'sendPrivate', null, '对方已拉黑', 202)
      return sendChatMessage(me, other, content, msg_type)
    }
    case 'DelChat':
      deletedChats.push({ uid: me, to_uid: other, until: messages.at(-1)?.id ?? 0 })
      return undefined
    case 'AddBlack':
      if (findPersonById(other)) block(me, other)
      return send(socket, 'blackList', blackList(me))
    case 'DelBlack':
      unblock(me, other)
      return send(socket, 'blackList', blackList(me))
  }
  return undefined
}

function connect(socket: WebSocket, token: string) {
  const me = findPersonIdByToken(token)
  if (!me) {
    send(socket, 'sysMes', null, '请先登录', 401)
    return socket.close()
  }
  const own = phones.get(me) ?? new Set()
  phones.set(me, own)
  // One account chats on one phone. Tabs of one browser share a token and count as one phone.
  for (const phone of own) {
    if (phone.token === token) continue
    own.delete(phone)
    send(phone.socket, 'sysMes', null, '异地登录')
    phone.socket.close()
  }
  const phone = { socket, token }
  own.add(phone)
  socket.on('close', () => own.delete(phone))
  socket.on('error', (error) => console.warn('chat connection broke', error.message))
  socket.on('message', (text) => {
    if (!findPersonIdByToken(token)) return socket.close()
    try {
      const { cmd, data } = JSON.parse(String(text)) as { cmd?: unknown; data?: Record<string, unknown> }
      obey(me, socket, cmd, data)
    } catch (error) {
      console.warn('chat command not understood', error)
    }
  })
  return send(socket, 'loginSuccess', { uid: me }, '登录成功')
}

export interface Upgrades {
  on(event: 'upgrade', listener: (request: IncomingMessage, stream: Duplex, head: Buffer) => void): unknown
}

/** Answers at `/chat`; other sockets at the same port, such as Vite's own, are left alone. */
export function attachChat(server: Upgrades) {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 64 * 1024 })
  server.on('upgrade', (request, stream, head) => {
    const { pathname, searchParams } = new URL(`http://localhost${request.url}`)
    if (pathname !== '/chat') return
    sockets.handleUpgrade(request, stream, head, (socket) => connect(socket, searchParams.get('token') ?? ''))
  })
}
