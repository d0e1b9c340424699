import { defineStore } from 'pinia'
import { api, needsLogin } from '@/api'
import { settings } from '@/common/settings'
import { toast } from '@/common/feedback'
import { newId } from '@/common/newId'
import { storage } from '@/common/storage'
import type { BlockedRow, ChatCommand, ChatListRow, ChatMessageRow, ChatSocketMessage, TalkPage } from '@/records/chat'
import { $emit } from '@/runtime/events'
import { lasting } from '@/runtime/lasting'
import { store } from './app'
import { arrived, type OutgoingMessage } from './outgoing'
import { pinia } from './pinia'

declare module '@/runtime/events' {
  interface AppEvents {
    chatList: ChatListRow[]
    /** One page of history, oldest first. */
    chatRecord: TalkPage & { rows: ChatMessageRow[] }
    blackList: BlockedRow[]
    receiveMessage: ChatMessageRow
  }
}

/** The chat server's address. The login travels in it, in the clear only where the page itself came that way. */
function chatAddress() {
  const secure = location.protocol === 'http:' ? 'ws' : 'wss'
  const server = settings.chatServer
  return /^wss?:\/\//.test(server) ? server : `${secure}://${server}`
}

let socket: WebSocket | undefined
/** Counts the sockets. */
let line = 0
/** The line of messages that the user himself has to say again: they had their second chance. */
const byHand = Infinity
/** What was said while the socket was closed, each thing once; it goes out when it opens. */
const pending = new Map<string, ChatCommand>()
/** The histories that this socket was asked for. They come in the same order, and don't say whose they are. */
let asked: TalkPage[] = []
/** The login that the chat server has refused last. */
let refused = ''

function write(to: WebSocket, command: ChatCommand) {
  if (command.cmd === 'chatRecord') asked.push(command.data)
  to.send(JSON.stringify(command))
}

/** An echo that takes longer doesn't come. */
const patience = 10_000
/** The newest message that has come so far. */
let newest = 0
let said = 0
/** The user's own messages that have come; each answers one thing that he said. */
const echoes = new Set<unknown>()

const isMe = (uid: unknown) => Boolean(uid) && Number(uid) === Number(store.userInfo.id)

/**
 * One-to-one chat over one socket. The app keeps the socket open. Lists and unread counts stand here;
 * a chat room listens to the events above while it is shown.
 */
const useChat = defineStore('message', {
  state: () => ({
    /** Asked for and not reported closed; the app reopens the socket while this is false. */
    isOpen: false,
    chatList: [] as ChatListRow[],
    blackList: [] as BlockedRow[],
    unread: storage.get('unread') ?? [],
    /** What the user said and the server hasn't passed on yet. */
    outgoing: [] as OutgoingMessage[],
    /** The other party of the chat room on screen; what he writes is read at once. */
    openPeer: 0,
  }),

  actions: {
    openConnect() {
      const token = storage.get('token_mobile')
      if (!token) return
      this.closeConnect()
      this.isOpen = true
      line++
      asked = []
      const current = new WebSocket(`${chatAddress()}?token=${encodeURIComponent(token)}`)
      socket = current
      // A socket that was replaced may still report things; only the current one counts.
      current.onopen = () => {
        if (socket !== current) return
        for (const command of pending.values()) write(current, command)
        pending.clear()
      }
      current.onmessage = ({ data }) => {
        if (socket === current) this.onMessage(String(data))
      }
      current.onclose = () => {
        if (socket === current) this.closeConnect()
      }
      // A socket that never opens would be waited for without end; closed, it is opened anew.
      setTimeout(() => {
        if (current.readyState === WebSocket.CONNECTING) current.close()
      }, settings.requestTimeout)
    },

    closeConnect() {
      const old = socket
      socket = undefined
      this.isOpen = false
      store.setSoketOpen(false)
      old?.close()
    },

    sendMsg(command: ChatCommand) {
      if (socket?.readyState === WebSocket.OPEN) write(socket, command)
      else pending.set(JSON.stringify(command), command)
    },

    /** Says something to somebody: a text (1), or a picture by its path (2). */
    say(to_uid: number, msg_type: 1 | 2, content: string) {
      const message = { id: --said, message_id: newId(), to_uid, msg_type, content, lost: false, line, after: newest }
      this.outgoing = [...this.outgoing, { ...message, from_user: { image: store.userInfo.image } }]
      this.transmit(message.id)
    },

    /** Sends it, for the first time or once more. */
    transmit(id: number) {
      const message = this.outgoing.find((one) => one.id === id)
      if (!message) return
      const { to_uid, msg_type, message_id, content } = message
      message.lost = false
      message.line = socket?.readyState === WebSocket.OPEN ? line : line + 1
      this.sendMsg({
        cmd: 'sendPrivate',
        data: { from_uid: store.userInfo.id!, msg_type, to_uid, message_id, message: content },
      })
      setTimeout(() => {
        message.lost = true
        // The line may be dead for long before it closes; on the next one the message goes out again.
        if (message.line === line && this.outgoing.includes(message)) this.closeConnect()
      }, patience)
    },

    /** What isn't in the newest history by now got lost with the line on which it was said. */
    sayAgain(to_uid: number) {
      for (const message of this.outgoing.filter((one) => one.to_uid === to_uid && one.line < line)) {
        this.transmit(message.id)
        message.line = byHand
      }
    },

    /** Messages that came, also those of the user himself. */
    note(messages: ChatMessageRow[]) {
      const own = messages.filter(({ id, from_uid }) => isMe(from_uid) && !echoes.has(id))
      for (const { id } of own) echoes.add(id)
      const there = arrived(this.outgoing, own)
      if (there.length) this.outgoing = this.outgoing.filter((one) => !there.includes(one))
      newest = Math.max(newest, ...messages.map(({ id }) => Number(id) || 0))
    },

    onMessage(text: string) {
      let frame: ChatSocketMessage | null
      try {
        frame = JSON.parse(text) as ChatSocketMessage | null
      } catch {
        return
      }
      const code = Number(frame?.code)
      if (code === 200) this.changeMsg(frame!)
      if (code === 202) {
        toast('对方已拉黑，无法发送消息')
        const unwanted = this.outgoing.find(({ lost }) => !lost)
        if (unwanted) Object.assign(unwanted, { lost: true, line: byHand })
      }
      const token = storage.get('token_mobile') ?? ''
      if (frame && refused !== token && needsLogin({ ...frame, msg: frame.msg ?? '', data: null })) {
        refused = token
        // If the login has ended, the whole app learns of it by this.
        void api.user.userInfo({})
      }
      if (frame?.msg === '异地登录') {
        this.closeConnect()
        store.chat_login_out(true)
      } else if (frame?.msg === '登录成功') {
        store.chat_login_out(false)
      }
    },

    changeMsg({ cmd, data }: ChatSocketMessage) {
      switch (cmd) {
        case 'loginSuccess':
          return this.refreshLists()
        case 'chatList':
          this.chatList = rows<ChatListRow>(data)
            .filter(({ user, to_user }) => user && to_user)
            .map((row) => ({ ...row, peer: isMe(row.to_uid) ? row.user : row.to_user }))
          this.countUnread()
          return $emit('chatList', this.chatList)
        case 'chatRecord': {
          const question = asked.shift()
          this.note(rows(data))
          if (!question) return undefined
          if (question.page === 1) this.sayAgain(question.to_uid)
          return $emit('chatRecord', { ...question, rows: rows<ChatMessageRow>(data).reverse() })
        }
        case 'blackList':
          this.blackList = rows<BlockedRow>(data)
          return $emit('blackList', this.blackList)
        case 'sysMes':
          return undefined
        default:
          return data && typeof data === 'object' ? this.receive(data as ChatMessageRow) : undefined
      }
    },

    receive(message: ChatMessageRow) {
      this.note([message])
      const from_uid = Number(message.from_uid)
      if (from_uid && isMe(message.to_uid) && from_uid !== this.openPeer) {
        this.keepUnread([...this.unread, { from_uid }])
      }
      $emit('receiveMessage', message)
    },

    refreshLists() {
      this.sendMsg({ cmd: 'chatList' })
      this.sendMsg({ cmd: 'BlackList' })
    },

    /** Ends a conversation for this user; the other party keeps it. */
    deleteChat(uid: number) {
      this.sendMsg({ cmd: 'DelChat', data: { to_uid: uid } })
      this.chatList = this.chatList.filter(({ peer }) => Number(peer?.id) !== uid)
      this.read(uid)
    },

    block(uid: number) {
      this.sendMsg({ cmd: 'AddBlack', data: { to_uid: uid } })
      this.sendMsg({ cmd: 'BlackList' })
    },

    unblock(uid: number) {
      this.sendMsg({ cmd: 'DelBlack', data: { to_uid: uid } })
      this.blackList = this.blackList.filter(({ to_uid }) => Number(to_uid) !== uid)
    },

    /** Everything that this party wrote has been read. */
    read(uid: number) {
      this.keepUnread(this.unread.filter(({ from_uid }) => Number(from_uid) !== uid))
    },

    keepUnread(unread: { from_uid: number }[]) {
      this.unread = unread
      storage.set('unread', unread)
      this.countUnread()
    },

    countUnread() {
      // One count for all: a busy shop has thousands of both.
      const counts = new Map<number, number>()
      for (const { from_uid } of this.unread) counts.set(Number(from_uid), (counts.get(Number(from_uid)) ?? 0) + 1)
      for (const row of this.chatList) row.badge = counts.get(Number(row.peer?.id)) ?? 0
    },

    /** Ends the chats of the user who leaves. What he has said and nobody got yet waits as long as his pages do. */
    forget() {
      this.closeConnect()
      pending.clear()
      this.chatList = []
      this.blackList = []
      this.openPeer = 0
      this.keepUnread([])
    },
  },
})

function rows<T>(data: unknown): T[] {
  return Array.isArray(data) ? data.filter((row) => row && typeof row === 'object') : []
}

export const chat = useChat(pinia)

// What had no answer when the phone closed the app may have arrived, so only the user says it again.
lasting(
  {
    get outgoing() {
      return chat.outgoing
    },
    set outgoing(kept) {
      chat.outgoing = kept.map((one) => ({ ...one, id: --said, lost: true, line: byHand }))
    },
    // Each still answers for one message only.
    get echoes() {
      return [...echoes]
    },
    set echoes(kept) {
      for (const id of kept) echoes.add(id)
    },
  },
  'chat',
)
