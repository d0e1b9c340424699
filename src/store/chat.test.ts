/*
 * Drives the real chat and app stores through a fake WebSocket and checks what they send, keep and
 * emit. A test usually opens a connection with `connect`, pushes server replies through `receive`
 * or `deliver`, then reads the store, `storage` or the socket's `sent` list. The module variables
 * of the chat store, such as the confirmed message ids and the connection number, aren't reset
 * between tests, so tests that confirm messages use echo ids of their own: 20 to 22 in one, 31 and
 * 32 in another.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/common/storage'
import type { ChatMessageRow } from '@/records/chat'
import { $on } from '@/runtime/events'
import { getPersistedState } from '@/runtime/persist'
import { chat, store } from '.'

/**
 * Vitest moves `vi.mock` above the imports, so the mock function has to be hoisted too, or the
 * factory would read it before it exists.
 */
const toast = vi.hoisted(() => vi.fn())
vi.mock('@/common/feedback', () => ({ toast }))
vi.mock('@/runtime', () => ({ push: vi.fn() }))

/** Replaces the browser's WebSocket. The test plays the chat server. */
class MockSocket {
  /**
   * `sendMsg` compares `readyState` with this value to decide between sending a command and
   * queueing it.
   */
  static OPEN = 1
  static all: MockSocket[] = []
  readyState = 0
  sent: string[] = []
  onopen?: () => void
  onclose?: () => void
  onmessage?: (event: { data: string }) => void
  constructor(readonly url: string) {
    MockSocket.all.push(this)
  }
  send(text: string) {
    this.sent.push(text)
  }
  /**
   * Doesn't call `onclose`, so a test has to call it to simulate the moment when the browser
   * reports the closure.
   */
  close() {
    this.readyState = 2
  }
  accept() {
    this.readyState = 1
    this.onopen!()
  }
  /**
   * Strings are passed on unchanged, so that a test can also send text that isn't valid JSON.
   */
  receive(message: unknown) {
    this.onmessage!({ data: typeof message === 'string' ? message : JSON.stringify(message) })
  }
}
vi.stubGlobal('WebSocket', MockSocket)

const me = { id: 1 }
const friend = { id: 2, user_nickname: '周德海' }
const other = { id: 3, user_nickname: '何老师' }

/**
 * The `loginSuccess` reply makes the store request both lists, so `sent` contains `chatList` and
 * `BlackList` after any queued commands. The parameter is for a second store instance created by
 * reloading the modules.
 */
function connect(chatStore = chat) {
  chatStore.openConnect()
  const socket = MockSocket.all.at(-1)!
  socket.accept()
  socket.receive({ code: 200, msg: '登录成功', cmd: 'loginSuccess' })
  return socket
}
const createMessage = (from_uid: number, to_uid: number): ChatMessageRow => ({ id: 9, from_uid, to_uid, content: 'x' })
/** One of the user's own messages, as sent back by the server. */
const createEcho = (id: number, content: string) => ({ id, from_uid: 1, to_uid: 2, msg_type: 1, content })
/**
 * `private` has no case of its own in `changeMsg`, so it takes the default branch to
 * `receiveMessage`.
 */
const deliver = (socket: MockSocket, data: ChatMessageRow) => socket.receive({ code: 200, cmd: 'private', data })

// `clearChats` keeps undelivered messages, so `outgoing` is emptied separately. The login comes
// last, because `$reset` would undo it.
beforeEach(() => {
  localStorage.clear()
  MockSocket.all = []
  toast.mockClear()
  chat.clearChats()
  chat.outgoing = []
  store.$reset()
  store.loginIn({ token: 'a b', user_info: me })
})

test('connects only if there is a login token', () => {
  storage.remove('token_mobile')
  chat.openConnect()
  expect([MockSocket.all.length, chat.isOpen]).toEqual([0, false])
})

test('sends commands as soon as the connection is open, and duplicates only once', () => {
  chat.sendMsg({ cmd: 'chatList' })
  chat.sendMsg({ cmd: 'chatList' })
  chat.openConnect()
  const socket = MockSocket.all[0]!
  chat.sendMsg({ cmd: 'DelChat', data: { to_uid: 2 } })
  expect(socket.url).toMatch(/\?token=a%20b$/)
  expect(socket.sent).toEqual([])
  socket.accept()
  // The second `chatList` has the same JSON text as the first and replaces it in the queue. No
  // `loginSuccess` arrives here, so the store adds no list requests.
  expect(socket.sent.map((text) => JSON.parse(text).cmd)).toEqual(['chatList', 'DelChat'])
})

test('ignores events from a socket that has been replaced', () => {
  const old = connect()
  const socket = connect()
  old.onclose!()
  deliver(old, createMessage(2, 1))
  expect([chat.isOpen, store.socketOpen, chat.unread.length]).toEqual([true, true, 0])
  socket.onclose!()
  expect([chat.isOpen, store.socketOpen]).toEqual([false, false])
})

test('disconnects when the user opens the chat on another phone, until the user reconnects', () => {
  connect().receive({ code: 202, msg: '异地登录' })
  // The store shows this text for each reply with code 202, whatever its `msg` says. The text
  // `异地登录` is what triggers the disconnection.
  expect(toast).toHaveBeenCalledWith('对方已拉黑，无法发送消息')
  expect(store).toMatchObject({ YDlogin: true, socketOpen: false })
  connect()
  expect(store).toMatchObject({ YDlogin: false, socketOpen: true })
})

test('counts unread messages, except for those in the open chat', () => {
  const socket = connect()
  deliver(socket, createMessage(2, 1))
  deliver(socket, createMessage(2, 1))
  deliver(socket, createMessage(1, 2))
  chat.openPeerId = 3
  deliver(socket, createMessage(3, 1))
  // Of the four messages, only the two from user 2 count: one is the user's own, and the one from
  // user 3 arrives while that chat is open.
  expect(storage.get('unread')).toEqual([{ from_uid: 2 }, { from_uid: 2 }])

  // The peer is `to_user` in the first row and `user` in the second, where the signed-in user is
  // the recipient. The last two items are dropped, because one lacks a participant and the other
  // isn't an object.
  const data = [
    { id: 1, to_uid: 2, user: me, to_user: friend },
    { id: 2, to_uid: 1, user: other, to_user: me },
    { id: 3, to_uid: 1, user: null, to_user: me },
    null,
  ]
  socket.receive({ code: 200, cmd: 'chatList', data })
  const getRows = () => chat.chatList.map(({ peer, badge }) => [peer?.user_nickname, badge])
  expect(getRows()).toEqual([
    ['周德海', 2],
    ['何老师', 0],
  ])
  chat.openPeerId = 0
  deliver(socket, createMessage(3, 1))
  chat.markRead(2)
  expect(getRows()).toEqual([
    ['周德海', 0],
    ['何老师', 1],
  ])
})

test('keeps a message as outgoing until the server has delivered it, and sends lost messages again', () => {
  vi.useFakeTimers()
  const socket = connect()
  const getOutgoing = () => chat.outgoing.map(({ content, failed }) => `${content}${failed ? '!' : ''}`)
  // This echo arrives before anything is outgoing, so it confirms nothing, but its id is
  // remembered. When the history repeats id 20 later, it can't confirm a newer message with the
  // same text.
  deliver(socket, createEcho(20, '好'))
  for (const text of ['好', '明天来', '好']) chat.sendPrivateMessage(2, 1, text)
  deliver(socket, createEcho(21, '好'))
  expect(getOutgoing()).toEqual(['明天来', '好'])

  // The connection was dead. Messages that are missing in the chat history are sent again, but only once.
  vi.advanceTimersByTime(10_000)
  expect([getOutgoing(), chat.isOpen]).toEqual([['明天来!', '好!'], false])
  const next = connect()
  const loadHistory = () => {
    chat.sendMsg({ cmd: 'chatRecord', data: { to_uid: 2, page: 1 } })
    next.receive({
      code: 200,
      cmd: 'chatRecord',
      data: [createEcho(22, '明天来'), createEcho(21, '好'), createEcho(20, '好')],
    })
  }
  const getSentTexts = () => next.sent.map((text) => JSON.parse(text).data?.message).filter(Boolean)
  loadHistory()
  loadHistory()
  // Id 22 is new and confirms `明天来`. Ids 21 and 20 were already used, so the remaining `好` is
  // resent. The second load doesn't resend it, because its connection number is now `Infinity`,
  // which is never below the current one.
  expect([getOutgoing(), getSentTexts()]).toEqual([['好'], ['好']])
  // The reply doesn't identify the rejected message, so the store marks the first outgoing message
  // that hasn't failed yet.
  next.receive({ code: 202, msg: '对方已拉黑' })
  expect(getOutgoing()).toEqual(['好!'])
  chat.sendOutgoing(chat.outgoing[0]!.id)
  expect([getOutgoing(), getSentTexts()]).toEqual([['好'], ['好', '好']])

  // The same user finds the messages after signing in again, but no other user does.
  store.forgetUser()
  // `forgetUser` leaves the last user's id in place, so `loginIn` recognizes the same user and
  // doesn't call `forgetTyped`.
  store.loginIn({ token: 'new', user_info: me })
  expect(getOutgoing()).toEqual(['好'])
  store.loginIn({ token: 'other', user_info: friend })
  expect(getOutgoing()).toEqual([])
  vi.useRealTimers()
})

test('sends no messages or commands of a user who has signed out after another user has signed in', async () => {
  const oldSocket = connect()
  chat.sendPrivateMessage(2, 1, '明天来')
  oldSocket.onclose!()
  chat.deleteChat(2)
  // Signing out also clears the last user's id, so the next `loginIn` can't detect a change of
  // user. `login_out` itself therefore has to discard the outgoing messages.
  await store.login_out()
  store.loginIn({ token: 'other', user_info: other })
  const socket = connect()
  chat.sendMsg({ cmd: 'chatRecord', data: { to_uid: 2, page: 1 } })
  socket.receive({ code: 200, cmd: 'chatRecord', data: [] })
  // A leftover `DelChat` would appear first, sent when the socket opens, and a leftover message
  // would follow `chatRecord`, because loading page 1 triggers resending.
  expect(socket.sent.map((text) => JSON.parse(text).cmd)).toEqual(['chatList', 'BlackList', 'chatRecord'])
})

test('after a restart, shows undelivered messages as failed instead of sending them again', async () => {
  const before = connect()
  for (const text of ['好', '好', '明天来', '几点']) chat.sendPrivateMessage(2, 1, text)
  deliver(before, createEcho(31, '好'))
  // The JSON round trip detaches the copy from the live store, as saving and reloading would.
  const left = JSON.parse(JSON.stringify(getPersistedState()))

  // Importing again after the reset creates new stores with fresh counters and no confirmed ids,
  // while `localStorage` still holds the login token that `loginIn` reads below.
  vi.resetModules()
  const { chat: restartedChat, store: restartedStore } = await import('.')
  const { restorePersistedState } = await import('@/runtime/persist')
  restorePersistedState(left)
  restartedStore.loginIn({ user_info: me })
  const socket = connect(restartedChat)
  restartedChat.sendMsg({ cmd: 'chatRecord', data: { to_uid: 2, page: 1 } })
  socket.receive({ code: 200, cmd: 'chatRecord', data: [createEcho(32, '明天来'), createEcho(31, '好')] })
  const getSentTexts = () => socket.sent.map((text) => JSON.parse(text).data?.message).filter(Boolean)
  const getOutgoing = () => restartedChat.outgoing.map(({ content, failed }) => `${content}${failed ? '!' : ''}`)
  // Id 32 confirms `明天来`. Id 31 is among the restored echoes, so it doesn't confirm the second
  // `好`, which was never delivered.
  expect([getOutgoing(), getSentTexts()]).toEqual([['好!', '几点!'], []])

  restartedChat.sendPrivateMessage(2, 1, '喂')
  // Index 1 is `几点`. Resending keeps its place in `outgoing`, although it is sent after `喂`.
  restartedChat.sendOutgoing(restartedChat.outgoing[1]!.id)
  expect([getOutgoing(), getSentTexts()]).toEqual([
    ['好!', '几点', '喂'],
    ['喂', '几点'],
  ])
})

test('emits an event for each type of server message and ignores invalid ones', () => {
  const events: unknown[] = []
  const stops = (['chatList', 'blackList', 'chatRecord', 'receiveMessage'] as const).map((event) =>
    $on(event, (payload) => events.push([event, payload])),
  )
  const socket = connect()
  // Replies to `chatRecord` don't name the chat, so the store matches them by order: the first
  // belongs to user 2 and the second to user 3.
  for (const to_uid of [2, 3]) chat.sendMsg({ cmd: 'chatRecord', data: { to_uid, page: 1 } })
  socket.receive({ code: 200, cmd: 'blackList', data: [{ id: 1 }] })
  socket.receive({ code: 200, cmd: 'chatRecord', data: [{ id: 2 }, { id: 1 }] })
  socket.receive({ code: 200, cmd: 'chatRecord', data: [] })
  socket.receive({ code: 200, cmd: 'chatList', data: null })
  socket.receive({ code: 200, cmd: 'whatever', data: { id: 5 } })
  for (const invalidMessage of [
    '"code',
    'null',
    { code: 200, cmd: 'sysMes', data: {} },
    { code: 500, cmd: 'chatList' },
  ]) {
    socket.receive(invalidMessage)
  }
  // Unsubscribes, so that the listeners don't outlive this test.
  stops.forEach((stop) => stop())
  expect(events).toEqual([
    ['blackList', [{ id: 1 }]],
    ['chatRecord', { to_uid: 2, page: 1, rows: [{ id: 1 }, { id: 2 }] }],
    ['chatRecord', { to_uid: 3, page: 1, rows: [] }],
    ['chatList', []],
    ['receiveMessage', { id: 5 }],
  ])
})
