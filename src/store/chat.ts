import { defineStore } from 'pinia'
import { settings } from '@/app/settings'
import { toast } from '@/common/feedback'
import { storage } from '@/common/storage'
import type { BlockedRow, ChatCommand, ChatListRow, ChatMessageRow, ChatSocketMessage } from '@/records/chat'
import { $emit } from '@/runtime/events'
import { store } from './app'
import { pinia } from './pinia'

declare module '@/runtime/events' {
  interface AppEvents {
    chatList: ChatListRow[]
    /** One page of history, oldest first. */
    chatRecord: ChatMessageRow[]
    blackList: BlockedRow[]
    receiveMessage: ChatMessageRow
  }
}

/** The chat server's address; without a scheme of its own it is as secure as the page. */
function chatAddress() {
  const secure = location.protocol === 'https:' ? 'wss' : 'ws'
  const server = settings.chatServer || `${location.host}/chat`
  return /^wss?:\/\//.test(server) ? server : `${secure}://${server}`
}

let socket: WebSocket | undefined
/** Frames written while the socket was closed; they go out when it opens. */
let pending: ChatCommand[] = []

/**
 * One-to-one chat over one socket. The app keeps the socket open; pages send with `sendMsg` and
 * listen to the events above while they are shown.
 */
const useChat = defineStore('message', {
  state: () => ({
    /** Asked for and not reported closed; the app reopens the socket while this is false. */
    isOpen: false,
    chatList: [] as ChatListRow[],
    chatRecord: [] as ChatMessageRow[],
    unread: storage.get('unread') ?? [],
    /** The other party of the chat room on screen; what he writes is read at once. */
    openPeer: 0,
  }),

  actions: {
    openConnect() {
      const token = storage.get('token_mobile')
      if (!token) return
      this.closeConnect()
      this.isOpen = true
      const current = new WebSocket(`${chatAddress()}?token=${encodeURIComponent(token)}`)
      socket = current
      current.onopen = () => {
        for (const frame of pending.splice(0)) current.send(JSON.stringify(frame))
      }
      current.onmessage = ({ data }) => {
        if (socket === current) this.onMessage(String(data))
      }
      // A socket that was replaced may report its end late; only the current one counts.
      current.onclose = () => {
        if (socket === current) this.closeConnect()
      }
    },

    closeConnect() {
      const old = socket
      socket = undefined
      this.isOpen = false
      store.setSoketOpen(false)
      old?.close()
    },

    sendMsg(frame: ChatCommand) {
      if (socket?.readyState === WebSocket.OPEN) socket.send(JSON.stringify(frame))
      else pending.push(frame)
    },

    onMessage(text: string) {
      let frame: ChatSocketMessage
      try {
        frame = JSON.parse(text) as ChatSocketMessage
      } catch {
        return
      }
      if (!frame || typeof frame !== 'object') return
      if (frame.code === 200) this.changeMsg(frame)
      if (frame.code === 202) toast('对方已拉黑，无法发送消息')
      if (frame.msg === '异地登录') {
        this.closeConnect()
        store.chat_login_out(true)
      } else if (frame.msg === '登录成功') {
        store.chat_login_out(false)
      }
    },

    changeMsg({ cmd, data }: ChatSocketMessage) {
      switch (cmd) {
        case 'loginSuccess':
          this.sendMsg({ cmd: 'chatList' })
          this.sendMsg({ cmd: 'BlackList' })
          break
        case 'chatList':
          this.chatList = rows<ChatListRow>(data).map((row) => ({ ...row, show: false }))
          this.countUnread()
          $emit('chatList', this.chatList)
          break
        case 'chatRecord':
          this.chatRecord = rows<ChatMessageRow>(data).reverse()
          $emit('chatRecord', this.chatRecord)
          break
        case 'blackList':
          $emit(
            'blackList',
            rows<BlockedRow>(data).map((row) => ({ ...row, show: false })),
          )
          break
        case 'sysMes':
          break
        default:
          if (data && typeof data === 'object') this.receive(data as ChatMessageRow)
      }
    },

    receive(message: ChatMessageRow) {
      const { from_uid, to_uid } = message
      if (from_uid && to_uid === store.userInfo.id && from_uid !== this.openPeer) {
        this.keepUnread([...this.unread, { from_uid }])
      }
      $emit('receiveMessage', message)
    },

    /** Everything that this party wrote has been read. */
    read(uid: number) {
      this.keepUnread(this.unread.filter(({ from_uid }) => from_uid !== uid))
    },

    keepUnread(unread: { from_uid: number }[]) {
      this.unread = unread
      storage.set('unread', unread)
      this.countUnread()
    },

    countUnread() {
      for (const row of this.chatList) {
        const other = row.to_uid === store.userInfo.id ? row.user?.id : row.to_user?.id
        row.badge = this.unread.filter(({ from_uid }) => from_uid === other).length
      }
    },

    /** Ends the chats of the user who leaves. */
    forget() {
      this.closeConnect()
      pending = []
      this.chatList = []
      this.chatRecord = []
      this.openPeer = 0
      this.keepUnread([])
    },
  },
})

function rows<T>(data: unknown): T[] {
  return Array.isArray(data) ? data.filter((row) => row && typeof row === 'object') : []
}

export const chat = useChat(pinia)
