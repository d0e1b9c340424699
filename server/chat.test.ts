/*
 * Tests the chat over real WebSocket connections to a local HTTP server. Each test logs in through
 * the API, connects phones with the tokens it gets, sends commands and waits for the replies. The
 * tests share one server and its stored data, so messages and blocks from one test are still there
 * in the next.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import type { Fields } from './area.ts'
import { acceptChatConnections } from './chat.ts'
import { callApi, logIn } from './testing.ts'

const server = createServer()
beforeAll(async () => {
  await callApi('/standin/reset')
  acceptChatConnections(server)
  // Port 0 lets the system pick a free port, which connectPhone reads back from the server.
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
})
afterAll(() => void server.close())

/** Connects a phone to the chat. `received` contains the messages since the phone's last command. */
async function connectPhone(token: string) {
  const { port } = server.address() as AddressInfo
  const socket = new WebSocket(`ws://127.0.0.1:${port}/chat?token=${token}`)
  const received: { code: number; msg: string; cmd: string; data: Fields }[] = []
  socket.on('message', (text) => received.push(JSON.parse(String(text))))
  const waitForMessage = (cmd: string) => vi.waitUntil(() => received.findLast((message) => message.cmd === cmd))
  const send = (cmd: string, data?: object) => {
    // Cleared before sending, so that waitForMessage can't find a reply to an earlier command.
    received.length = 0
    socket.send(JSON.stringify({ cmd, data }))
  }
  // The server greets each connection with either a login confirmation or an error, so the first
  // message shows that it has handled the login.
  await vi.waitUntil(() => received.length)
  return { socket, received, waitForMessage, send }
}
const createTextMessage = (to_uid: number, message: string) => ({ to_uid, msg_type: 1, message_id: 'x', message })

test('delivers messages to both users until one of them blocks the other', async () => {
  const xiaoman = await connectPhone(await logIn('13800000001'))
  const chunsheng = await connectPhone(await logIn('13800000003'))
  // The false `from_uid` must be ignored: the server uses the id from the login, so the message
  // below comes from 101.
  xiaoman.send('sendPrivate', { ...createTextMessage(103, '牛肉还有吗？'), from_uid: 999 })
  const message = { from_uid: 101, to_uid: 103, content: '牛肉还有吗？', from_user: { user_nickname: '林小满' } }
  expect((await chunsheng.waitForMessage('private')).data).toMatchObject(message)
  expect((await xiaoman.waitForMessage('private')).data).toMatchObject(message)

  chunsheng.send('chatList')
  expect((await chunsheng.waitForMessage('chatList')).data[0]).toMatchObject({
    to_uid: 103,
    user: { id: 101 },
    messageLast: message,
  })
  // Deleting a chat hides it only for the user who deletes it. The other user's history still has
  // the message, as the chatRecord check shows.
  chunsheng.send('DelChat', { to_uid: 101 })
  chunsheng.send('chatList')
  expect((await chunsheng.waitForMessage('chatList')).data).toEqual([])
  xiaoman.send('chatRecord', { to_uid: 103, page: 1 })
  expect((await xiaoman.waitForMessage('chatRecord')).data).toHaveLength(1)

  chunsheng.send('AddBlack', { to_uid: 101 })
  expect((await chunsheng.waitForMessage('blackList')).data[0].to_user.user_nickname).toBe('林小满')
  xiaoman.send('sendPrivate', createTextMessage(103, '喂？'))
  // The refusal goes to the sender's own connection, and the message isn't stored.
  expect(await xiaoman.waitForMessage('sendPrivate')).toMatchObject({ code: 202 })
  chunsheng.send('DelBlack', { to_uid: 101 })
  // Commands on two sockets have no fixed order. Without this wait, the next message could arrive
  // while the block still stands.
  await chunsheng.waitForMessage('blackList')
  xiaoman.send('sendPrivate', createTextMessage(103, '喂？'))
  expect((await chunsheng.waitForMessage('private')).data.content).toBe('喂？')
})

test('returns the history in pages, newest message first', async () => {
  const phone = await connectPhone(await logIn('13800000001'))
  phone.send('chatRecord', { to_uid: 102, page: 1 })
  const firstPage = (await phone.waitForMessage('chatRecord')).data
  phone.send('chatRecord', { to_uid: 102, page: 2 })
  const secondPage = (await phone.waitForMessage('chatRecord')).data
  // The chat has 24 messages and a page holds 20, so page 2 starts at index 20 and has the
  // remaining 4.
  expect([firstPage.length, secondPage.length]).toEqual([20, 4])
  expect(firstPage[0].id).toBeGreaterThan(firstPage[19].id)
  expect(firstPage[19].id).toBeGreaterThan(secondPage[0].id)
})

test('disconnects the other phone of an account, and phones without a valid login', async () => {
  const token = await logIn('13800000008')
  const firstTab = await connectPhone(token)
  const secondTab = await connectPhone(token)
  // Both tabs use the same token and count as one phone, so the second doesn't close the first.
  expect(firstTab.socket.readyState).toBe(WebSocket.OPEN)
  // The new login brings a different token, which pushes out both tabs.
  await connectPhone(await logIn('13800000008'))
  for (const { received, socket } of [firstTab, secondTab]) {
    await vi.waitUntil(() => received.at(-1)?.msg === '异地登录')
    await vi.waitUntil(() => socket.readyState === WebSocket.CLOSED)
  }
  const guest = await connectPhone('made-up')
  // The error is sent before the server closes the socket, so the guest can still read it.
  expect(guest.received[0]!.code).toBe(401)
  await vi.waitUntil(() => guest.socket.readyState === WebSocket.CLOSED)
})

test('survives a connection with an invalid URL, which any website can open', async () => {
  const { port } = server.address() as AddressInfo
  // The chat ignores this path, so the connection never opens. Terminating it then raises an error
  // event, which would throw without a listener.
  const socket = new WebSocket(`ws://127.0.0.1:${port}//`).on('error', () => {})
  // Listeners run in order, so this one only runs if the chat's own listener hasn't thrown an error.
  await once(server, 'upgrade')
  socket.terminate()
})
