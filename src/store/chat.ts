import { defineStore } from 'pinia'
import { api, needsLogin } from '@/api'
import { settings } from '@/common/settings'
import { toast } from '@/common/feedback'
import { newId } from '@/common/newId'
import { storage } from '@/common/storage'
import type {
  BlockedUser,
  ChatCommand,
  ChatListRow,
  ChatMessageRow,
  ChatSocketMessage,
  ChatHistoryPage,
} from '@/records/chat'
import { $emit } from '@/runtime/events'
import { persist } from '@/runtime/persist'
import { store } from './app'
import { findDelivered, type OutgoingMessage } from './outgoing'
import { pinia } from './pinia'

declare module '@/runtime/events' {
  interface AppEvents {
    chatList: ChatListRow[]
    /** One page of history, oldest first. */
    chatRecord: ChatHistoryPage & { rows: ChatMessageRow[] }
    blackList: BlockedUser[]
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
let connectionNumber = 0
/** The line of messages that the user himself has to say again: they had their second chance. */
const resendByHand = Infinity
/** What was said while the socket was closed, each thing once; it goes out when it opens. */
const pending = new Map<string, ChatCommand>()
/** The histories that this socket was asked for. They come in the same order, and don't say whose they are. */
let requestedPages: ChatHistoryPage[] = []
/** The login that the chat server has refused last. */
let rejectedToken = ''

function writeCommand(to: WebSocket, command: ChatCommand) {
  if (command.cmd === 'chatRecord') requestedPages.push(command.data)
  to.send(JSON.stringify(command))
}

/** An echo that takes longer doesn't come. */
const echoTimeout = 10_000
/** The newest message that has come so far. */
let newestMessageId = 0
let sentCount = 0
/** The user's own messages that have come; each answers one thing that he said. */
const echoedIds = new Set<unknown>()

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
    blackList: [] as BlockedUser[],
    unread: storage.get('unread') ?? [],
    /** What the user said and the server hasn't passed on yet. */
    outgoing: [] as OutgoingMessage[],
    /** The other party of the chat room on screen; what he writes is read at once. */
    openPeerId: 0,
  }),

  actions: {
    openConnect() {
      const token = storage.get('token_mobile')
      if (!token) return
      this.closeConnect()
      this.isOpen = true
      connectionNumber++
      requestedPages = []
      const current = new WebSocket(`${chatAddress()}?token=${encodeURIComponent(token)}`)
      socket = current
      // A socket that was replaced may still report things; only the current one counts.
      current.onopen = () => {
        if (socket !== current) return
        for (const command of pending.values()) writeCommand(current, command)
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
      if (socket?.readyState === WebSocket.OPEN) writeCommand(socket, command)
      else pending.set(JSON.stringify(command), command)
    },

    /** Says something to somebody: a text (1), or a picture by its path (2). */
    sendPrivateMessage(to_uid: number, msg_type: 1 | 2, content: string) {
      const message = {
        id: --sentCount,
        message_id: newId(),
        to_uid,
        msg_type,
        content,
        failed: false,
        connectionNumber,
        after: newestMessageId,
      }
      this.outgoing = [...this.outgoing, { ...message, from_user: { image: store.userInfo.image } }]
      this.sendOutgoing(message.id)
    },

    /** Sends it, for the first time or once more. */
    sendOutgoing(id: number) {
      const message = this.outgoing.find((one) => one.id === id)
      if (!message) return
      const { to_uid, msg_type, message_id, content } = message
      message.failed = false
      message.connectionNumber = socket?.readyState === WebSocket.OPEN ? connectionNumber : connectionNumber + 1
      this.sendMsg({
        cmd: 'sendPrivate',
        data: { from_uid: store.userInfo.id!, msg_type, to_uid, message_id, message: content },
      })
      setTimeout(() => {
        message.failed = true
        // The line may be dead for long before it closes; on the next one the message goes out again.
        if (message.connectionNumber === connectionNumber && this.outgoing.includes(message)) this.closeConnect()
      }, echoTimeout)
    },

    /** What isn't in the newest history by now got lost with the line on which it was said. */
    resendUndelivered(to_uid: number) {
      for (const message of this.outgoing.filter(
        (one) => one.to_uid === to_uid && one.connectionNumber < connectionNumber,
      )) {
        this.sendOutgoing(message.id)
        message.connectionNumber = resendByHand
      }
    },

    /** Messages that came, also those of the user himself. */
    confirmDelivered(messages: ChatMessageRow[]) {
      const own = messages.filter(({ id, from_uid }) => isMe(from_uid) && !echoedIds.has(id))
      for (const { id } of own) echoedIds.add(id)
      const there = findDelivered(this.outgoing, own)
      if (there.length) this.outgoing = this.outgoing.filter((one) => !there.includes(one))
      newestMessageId = Math.max(newestMessageId, ...messages.map(({ id }) => Number(id) || 0))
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
        const unwanted = this.outgoing.find(({ failed }) => !failed)
        if (unwanted) Object.assign(unwanted, { failed: true, connectionNumber: resendByHand })
      }
      const token = storage.get('token_mobile') ?? ''
      if (frame && rejectedToken !== token && needsLogin({ ...frame, msg: frame.msg ?? '', data: null })) {
        rejectedToken = token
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
          this.chatList = toRecords<ChatListRow>(data)
            .filter(({ user, to_user }) => user && to_user)
            .map((row) => ({ ...row, peer: isMe(row.to_uid) ? row.user : row.to_user }))
          this.updateBadges()
          return $emit('chatList', this.chatList)
        case 'chatRecord': {
          const question = requestedPages.shift()
          this.confirmDelivered(toRecords(data))
          if (!question) return undefined
          if (question.page === 1) this.resendUndelivered(question.to_uid)
          return $emit('chatRecord', { ...question, rows: toRecords<ChatMessageRow>(data).reverse() })
        }
        case 'blackList':
          this.blackList = toRecords<BlockedUser>(data)
          return $emit('blackList', this.blackList)
        case 'sysMes':
          return undefined
        default:
          return data && typeof data === 'object' ? this.receive(data as ChatMessageRow) : undefined
      }
    },

    receive(message: ChatMessageRow) {
      this.confirmDelivered([message])
      const from_uid = Number(message.from_uid)
      if (from_uid && isMe(message.to_uid) && from_uid !== this.openPeerId) {
        this.saveUnread([...this.unread, { from_uid }])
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
      this.markRead(uid)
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
    markRead(uid: number) {
      this.saveUnread(this.unread.filter(({ from_uid }) => Number(from_uid) !== uid))
    },

    saveUnread(unread: { from_uid: number }[]) {
      this.unread = unread
      storage.set('unread', unread)
      this.updateBadges()
    },

    updateBadges() {
      // One count for all: a busy shop has thousands of both.
      const counts = new Map<number, number>()
      for (const { from_uid } of this.unread) counts.set(Number(from_uid), (counts.get(Number(from_uid)) ?? 0) + 1)
      for (const row of this.chatList) row.badge = counts.get(Number(row.peer?.id)) ?? 0
    },

    /** Ends the chats of the user who leaves. What he has said and nobody got yet waits as long as his pages do. */
    clearChats() {
      this.closeConnect()
      pending.clear()
      this.chatList = []
      this.blackList = []
      this.openPeerId = 0
      this.saveUnread([])
    },
  },
})

function toRecords<T>(data: unknown): T[] {
  return Array.isArray(data) ? data.filter((row) => row && typeof row === 'object') : []
}

export const chat = useChat(pinia)

// What had no answer when the phone closed the app may have arrived, so only the user says it again.
persist(
  {
    get outgoing() {
      return chat.outgoing
    },
    set outgoing(kept) {
      chat.outgoing = kept.map((one) => ({ ...one, id: --sentCount, failed: true, connectionNumber: resendByHand }))
    },
    // Each still answers for one message only.
    get echoes() {
      return [...echoedIds]
    },
    set echoes(kept) {
      for (const id of kept) echoedIds.add(id)
    },
  },
  'chat',
)
