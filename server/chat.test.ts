import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import type { Fields } from './area.ts'
import { attachChat } from './chat.ts'
import { callApi, logIn } from './testing.ts'

const server = createServer()
beforeAll(async () => {
  await callApi('/standin/reset')
  attachChat(server)
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
})
afterAll(() => void server.close())

/** A phone with its chat open, and all that it has received. */
async function phone(token: string) {
  const { port } = server.address() as AddressInfo
  const socket = new WebSocket(`ws://127.0.0.1:${port}/chat?token=${token}`)
  const got: { code: number; msg: string; cmd: string; data: Fields }[] = []
  socket.on('message', (text) => got.push(JSON.parse(String(text))))
  const last = (cmd: string) => vi.waitUntil(() => got.findLast((frame) => frame.cmd === cmd))
  const send = (cmd: string, data?: object) => {
    got.length = 0
    socket.send(JSON.stringify({ cmd, data }))
  }
  await vi.waitUntil(() => got.length)
  return { socket, got, last, send }
}
const say = (to_uid: number, message: string) => ({ to_uid, msg_type: 1, message_id: 'x', message })

test('two people talk, until one has enough', async () => {
  const a = await phone(await logIn('13800000001'))
  const b = await phone(await logIn('13800000003'))
  a.send('sendPrivate', { ...say(103, '牛肉还有吗？'), from_uid: 999 })
  const message = { from_uid: 101, to_uid: 103, content: '牛肉还有吗？', from_user: { user_nickname: '林小满' } }
  expect((await b.last('private')).data).toMatchObject(message)
  expect((await a.last('private')).data).toMatchObject(message)

  b.send('chatList')
  expect((await b.last('chatList')).data[0]).toMatchObject({ to_uid: 103, user: { id: 101 }, messageLast: message })
  b.send('DelChat', { to_uid: 101 })
  b.send('chatList')
  expect((await b.last('chatList')).data).toEqual([])
  a.send('chatRecord', { to_uid: 103, page: 1 })
  expect((await a.last('chatRecord')).data).toHaveLength(1)

  b.send('AddBlack', { to_uid: 101 })
  expect((await b.last('blackList')).data[0].to_user.user_nickname).toBe('林小满')
  a.send('sendPrivate', say(103, '喂？'))
  expect(await a.last('sendPrivate')).toMatchObject({ code: 202 })
  b.send('DelBlack', { to_uid: 101 })
  await b.last('blackList')
  a.send('sendPrivate', say(103, '喂？'))
  expect((await b.last('private')).data.content).toBe('喂？')
})

test('history comes page by page, newest first', async () => {
  const a = await phone(await logIn('13800000001'))
  a.send('chatRecord', { to_uid: 102, page: 1 })
  const first = (await a.last('chatRecord')).data
  a.send('chatRecord', { to_uid: 102, page: 2 })
  const second = (await a.last('chatRecord')).data
  expect([first.length, second.length]).toEqual([20, 4])
  expect(first[0].id).toBeGreaterThan(first[19].id)
  expect(first[19].id).toBeGreaterThan(second[0].id)
})

test('one account chats on one phone, and nobody without signing in', async () => {
  const token = await logIn('13800000008')
  const old = await phone(token)
  const tab = await phone(token)
  expect(old.socket.readyState).toBe(WebSocket.OPEN)
  await phone(await logIn('13800000008'))
  for (const { got, socket } of [old, tab]) {
    await vi.waitUntil(() => got.at(-1)?.msg === '异地登录')
    await vi.waitUntil(() => socket.readyState === WebSocket.CLOSED)
  }
  const stranger = await phone('made-up')
  expect(stranger.got[0]!.code).toBe(401)
  await vi.waitUntil(() => stranger.socket.readyState === WebSocket.CLOSED)
})

test('a socket with an odd address, which any web page can open, does the server no harm', async () => {
  const { port } = server.address() as AddressInfo
  const socket = new WebSocket(`ws://127.0.0.1:${port}//`).on('error', () => {})
  // Whoever listens after the chat hears of it only if that has borne it.
  await once(server, 'upgrade')
  socket.terminate()
})
