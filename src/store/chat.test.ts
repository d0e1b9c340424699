import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/common/storage'
import type { ChatMessageRow } from '@/records/chat'
import { $on } from '@/runtime/events'
import { getPersistedState } from '@/runtime/persist'
import { chat, store } from '.'

const toast = vi.hoisted(() => vi.fn())
vi.mock('@/common/feedback', () => ({ toast }))
vi.mock('@/runtime', () => ({ push: vi.fn() }))

/** The chat server's end of the line. */
class Line {
  static OPEN = 1
  static all: Line[] = []
  readyState = 0
  sent: string[] = []
  onopen?: () => void
  onclose?: () => void
  onmessage?: (event: { data: string }) => void
  constructor(readonly url: string) {
    Line.all.push(this)
  }
  send(text: string) {
    this.sent.push(text)
  }
  close() {
    this.readyState = 2
  }
  accept() {
    this.readyState = 1
    this.onopen!()
  }
  says(frame: unknown) {
    this.onmessage!({ data: typeof frame === 'string' ? frame : JSON.stringify(frame) })
  }
}
vi.stubGlobal('WebSocket', Line)

const me = { id: 1 }
const friend = { id: 2, user_nickname: '周德海' }
const other = { id: 3, user_nickname: '何老师' }

function connect(on = chat) {
  on.openConnect()
  const line = Line.all.at(-1)!
  line.accept()
  line.says({ code: 200, msg: '登录成功', cmd: 'loginSuccess' })
  return line
}
const message = (from_uid: number, to_uid: number): ChatMessageRow => ({ id: 9, from_uid, to_uid, content: 'x' })
const echo = (id: number, content: string) => ({ id, from_uid: 1, to_uid: 2, msg_type: 1, content })
const arrives = (line: Line, data: ChatMessageRow) => line.says({ code: 200, cmd: 'private', data })

beforeEach(() => {
  localStorage.clear()
  Line.all = []
  toast.mockClear()
  chat.clearChats()
  chat.outgoing = []
  store.$reset()
  store.loginIn({ token: 'a b', user_info: me })
})

test('nobody connects without a token', () => {
  storage.remove('token_mobile')
  chat.openConnect()
  expect([Line.all.length, chat.isOpen]).toEqual([0, false])
})

test('what was asked while the line was closed goes out once it opens, each thing once', () => {
  chat.sendMsg({ cmd: 'chatList' })
  chat.sendMsg({ cmd: 'chatList' })
  chat.openConnect()
  const line = Line.all[0]!
  chat.sendMsg({ cmd: 'DelChat', data: { to_uid: 2 } })
  expect(line.url).toMatch(/\?token=a%20b$/)
  expect(line.sent).toEqual([])
  line.accept()
  expect(line.sent.map((text) => JSON.parse(text).cmd)).toEqual(['chatList', 'DelChat'])
})

test('a line that was replaced may end late and changes nothing', () => {
  const old = connect()
  const line = connect()
  old.onclose!()
  arrives(old, message(2, 1))
  expect([chat.isOpen, store.socketOpen, chat.unread.length]).toEqual([true, true, 0])
  line.onclose!()
  expect([chat.isOpen, store.socketOpen]).toEqual([false, false])
})

test('another phone takes the chat over, until one takes it back', () => {
  connect().says({ code: 202, msg: '异地登录' })
  expect(toast).toHaveBeenCalledWith('对方已拉黑，无法发送消息')
  expect(store).toMatchObject({ YDlogin: true, socketOpen: false })
  connect()
  expect(store).toMatchObject({ YDlogin: false, socketOpen: true })
})

test('messages count as unread but for those of the open room', () => {
  const line = connect()
  arrives(line, message(2, 1))
  arrives(line, message(2, 1))
  arrives(line, message(1, 2))
  chat.openPeerId = 3
  arrives(line, message(3, 1))
  expect(storage.get('unread')).toEqual([{ from_uid: 2 }, { from_uid: 2 }])

  const data = [
    { id: 1, to_uid: 2, user: me, to_user: friend },
    { id: 2, to_uid: 1, user: other, to_user: me },
    { id: 3, to_uid: 1, user: null, to_user: me },
    null,
  ]
  line.says({ code: 200, cmd: 'chatList', data })
  const rows = () => chat.chatList.map(({ peer, badge }) => [peer?.user_nickname, badge])
  expect(rows()).toEqual([
    ['周德海', 2],
    ['何老师', 0],
  ])
  chat.markRead(2)
  expect(rows()[0]).toEqual(['周德海', 0])
})

test('what one says stands there until the server has passed it on, and can be said again', () => {
  vi.useFakeTimers()
  const line = connect()
  const waiting = () => chat.outgoing.map(({ content, failed }) => `${content}${failed ? '!' : ''}`)
  arrives(line, echo(20, '好'))
  for (const text of ['好', '明天来', '好']) chat.sendPrivateMessage(2, 1, text)
  arrives(line, echo(21, '好'))
  expect(waiting()).toEqual(['明天来', '好'])

  // The line was dead. What isn't there when the talk is read on the next one goes out again, once.
  vi.advanceTimersByTime(10_000)
  expect([waiting(), chat.isOpen]).toEqual([['明天来!', '好!'], false])
  const next = connect()
  const readTalk = () => {
    chat.sendMsg({ cmd: 'chatRecord', data: { to_uid: 2, page: 1 } })
    next.says({ code: 200, cmd: 'chatRecord', data: [echo(22, '明天来'), echo(21, '好'), echo(20, '好')] })
  }
  const sent = () => next.sent.map((text) => JSON.parse(text).data?.message).filter(Boolean)
  readTalk()
  readTalk()
  expect([waiting(), sent()]).toEqual([['好'], ['好']])
  next.says({ code: 202, msg: '对方已拉黑' })
  expect(waiting()).toEqual(['好!'])
  chat.sendOutgoing(chat.outgoing[0]!.id)
  expect([waiting(), sent()]).toEqual([['好'], ['好', '好']])

  // Who has to sign in again finds it; nobody else does.
  store.forgetUser()
  store.loginIn({ token: 'new', user_info: me })
  expect(waiting()).toEqual(['好'])
  store.loginIn({ token: 'other', user_info: friend })
  expect(waiting()).toEqual([])
  vi.useRealTimers()
})

test('what had no answer when the phone closed the app stands there as not sent, unless it has arrived', async () => {
  const before = connect()
  for (const text of ['好', '好', '明天来', '几点']) chat.sendPrivateMessage(2, 1, text)
  arrives(before, echo(31, '好'))
  const left = JSON.parse(JSON.stringify(getPersistedState()))

  vi.resetModules()
  const { chat: anew, store: storeAnew } = await import('.')
  const { restorePersistedState } = await import('@/runtime/persist')
  restorePersistedState(left)
  storeAnew.loginIn({ user_info: me })
  const line = connect(anew)
  anew.sendMsg({ cmd: 'chatRecord', data: { to_uid: 2, page: 1 } })
  line.says({ code: 200, cmd: 'chatRecord', data: [echo(32, '明天来'), echo(31, '好')] })
  const sent = () => line.sent.map((text) => JSON.parse(text).data?.message).filter(Boolean)
  const waiting = () => anew.outgoing.map(({ content, failed }) => `${content}${failed ? '!' : ''}`)
  expect([waiting(), sent()]).toEqual([['好!', '几点!'], []])

  anew.sendPrivateMessage(2, 1, '喂')
  anew.sendOutgoing(anew.outgoing[1]!.id)
  expect([waiting(), sent()]).toEqual([
    ['好!', '几点', '喂'],
    ['喂', '几点'],
  ])
})

test('each kind of news has its event, and noise has none', () => {
  const heard: unknown[] = []
  const stops = (['chatList', 'blackList', 'chatRecord', 'receiveMessage'] as const).map((event) =>
    $on(event, (payload) => heard.push([event, payload])),
  )
  const line = connect()
  for (const to_uid of [2, 3]) chat.sendMsg({ cmd: 'chatRecord', data: { to_uid, page: 1 } })
  line.says({ code: 200, cmd: 'blackList', data: [{ id: 1 }] })
  line.says({ code: 200, cmd: 'chatRecord', data: [{ id: 2 }, { id: 1 }] })
  line.says({ code: 200, cmd: 'chatRecord', data: [] })
  line.says({ code: 200, cmd: 'chatList', data: null })
  line.says({ code: 200, cmd: 'whatever', data: { id: 5 } })
  for (const noise of ['"code', 'null', { code: 200, cmd: 'sysMes', data: {} }, { code: 500, cmd: 'chatList' }]) {
    line.says(noise)
  }
  stops.forEach((stop) => stop())
  expect(heard).toEqual([
    ['blackList', [{ id: 1 }]],
    ['chatRecord', { to_uid: 2, page: 1, rows: [{ id: 1 }, { id: 2 }] }],
    ['chatRecord', { to_uid: 3, page: 1, rows: [] }],
    ['chatList', []],
    ['receiveMessage', { id: 5 }],
  ])
})
