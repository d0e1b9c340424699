import { defineStore } from 'pinia'
import { api, needsLogin } from '@/api'
import { settings } from '@/common/settings'
import { toast } from '@/common/feedback'
import { createRandomId } from '@/common/createRandomId'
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
import { findDeliveredMessages, type OutgoingMessage } from './outgoing'
import { pinia } from './pinia'

declare module '@/runtime/events' {
  interface AppEvents {
    chatList: ChatListRow[]
    /** One page of the chat history. The messages are in chronological order. */
    chatRecord: ChatHistoryPage & { rows: ChatMessageRow[] }
    blackList: BlockedUser[]
    receiveMessage: ChatMessageRow
  }
}

/**
 * Returns the URL of the chat server. The app adds the login token to this URL, so the connection is only unencrypted
 * if the page itself is.
 */
function getChatServerUrl() {
  const server = settings.chatServer
  const hasProtocol = /^wss?:\/\//.test(server)
  if (hasProtocol) return server
  const protocol = location.protocol === 'http:' ? 'ws' : 'wss'
  return `${protocol}://${server}`
}

let socket: WebSocket | undefined
/** Number of connections that the app has opened so far. Identifies the current connection. */
let connectionNumber = 0
/** Connection number of messages that the app doesn't send again by itself. Only the user can do that. */
const resendByHand = Infinity
/** Commands to send once the connection is open, keyed by their JSON text to avoid duplicates. */
const pending = new Map<string, ChatCommand>()
/**
 * Chat history pages that the app has requested through the current connection. The server sends them in the same
 * order, but doesn't tell which page it is or who the other participant is.
 */
let requestedPages: ChatHistoryPage[] = []
/** The latest login token that the chat server has rejected. */
let rejectedToken = ''

function sendToSocket(openSocket: WebSocket, command: ChatCommand) {
  if (command.cmd === 'chatRecord') requestedPages.push(command.data)
  openSocket.send(JSON.stringify(command))
}

/** Time in milliseconds after which an unconfirmed message counts as failed. */
const echoTimeout = 10_000
/** Highest id among the messages that the app has received. */
let newestMessageId = 0
let sentCount = 0
/** Ids of the user's own messages that the server has sent back. Each of them confirms only one outgoing message. */
const echoedIds = new Set<unknown>()

const isCurrentUser = (userId: unknown) => Boolean(userId) && Number(userId) === Number(store.userInfo.id)

/**
 * Private chats over a single WebSocket connection, which the app keeps open while a user is signed in. This store
 * contains the list of chats and the unread messages. The page of a single chat gets its messages from the events
 * above.
 */
const useChat = defineStore('message', {
  state: () => ({
    /**
     * Whether there is a connection, even if the server hasn't accepted it yet. The app reconnects when this is false.
     */
    isOpen: false,
    chatList: [] as ChatListRow[],
    blackList: [] as BlockedUser[],
    /** The sender of each unread message. */
    unread: storage.get('unread') ?? [],
    /** Messages from the user that the server hasn't delivered yet. */
    outgoing: [] as OutgoingMessage[],
    /** Id of the other participant if a chat is on the screen, or 0. New messages from this user count as read. */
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
      const newSocket = new WebSocket(`${getChatServerUrl()}?token=${encodeURIComponent(token)}`)
      socket = newSocket
      // Ignore events from a socket that has been replaced in the meantime.
      newSocket.onopen = () => {
        if (socket !== newSocket) return
        for (const command of pending.values()) sendToSocket(newSocket, command)
        pending.clear()
      }
      newSocket.onmessage = ({ data }) => {
        if (socket === newSocket) this.onMessage(String(data))
      }
      newSocket.onclose = () => {
        if (socket === newSocket) this.closeConnect()
      }
      // Close a socket that takes too long to connect, so that the app opens a new one.
      setTimeout(() => {
        if (newSocket.readyState === WebSocket.CONNECTING) newSocket.close()
      }, settings.requestTimeout)
    },

    closeConnect() {
      const oldSocket = socket
      socket = undefined
      this.isOpen = false
      store.setSoketOpen(false)
      oldSocket?.close()
    },

    /** Sends a command now or as soon as the connection is open. */
    sendMsg(command: ChatCommand) {
      if (socket?.readyState === WebSocket.OPEN) sendToSocket(socket, command)
      else pending.set(JSON.stringify(command), command)
    },

    /** Sends a new message to a user. `content` is a text (message type 1) or the stored path of a picture (type 2). */
    sendPrivateMessage(to_uid: number, msg_type: 1 | 2, content: string) {
      const message = {
        id: --sentCount,
        message_id: createRandomId(),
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

    /** Sends a message from `outgoing`, either for the first time or again. */
    sendOutgoing(id: number) {
      const message = this.outgoing.find((outgoingMessage) => outgoingMessage.id === id)
      if (!message) return
      const { to_uid, msg_type, message_id, content } = message
      const isConnected = socket?.readyState === WebSocket.OPEN
      message.failed = false
      message.connectionNumber = isConnected ? connectionNumber : connectionNumber + 1
      this.sendMsg({
        cmd: 'sendPrivate',
        data: { from_uid: store.userInfo.id!, msg_type, to_uid, message_id, message: content },
      })
      setTimeout(() => {
        message.failed = true
        // The connection is probably dead, which the phone can take a long time to notice. Close the connection, so
        // that the app opens a new one and sends the message again.
        if (message.connectionNumber === connectionNumber && this.outgoing.includes(message)) this.closeConnect()
      }, echoTimeout)
    },

    /**
     * Sends all messages to a user again that were lost with an earlier connection. Call this after receiving the
     * newest page of the chat history, because messages in the history have been delivered.
     */
    resendUndelivered(to_uid: number) {
      const lostMessages = this.outgoing.filter(
        (message) => message.to_uid === to_uid && message.connectionNumber < connectionNumber,
      )
      for (const message of lostMessages) {
        this.sendOutgoing(message.id)
        // If this second attempt fails, too, leave it to the user to send the message again.
        message.connectionNumber = resendByHand
      }
    },

    /** Removes messages from `outgoing` that are among the messages from the server. */
    confirmDelivered(messages: ChatMessageRow[]) {
      const newEchoes = messages.filter(({ id, from_uid }) => isCurrentUser(from_uid) && !echoedIds.has(id))
      for (const { id } of newEchoes) echoedIds.add(id)
      const delivered = findDeliveredMessages(this.outgoing, newEchoes)
      if (delivered.length) this.outgoing = this.outgoing.filter((message) => !delivered.includes(message))
      newestMessageId = Math.max(newestMessageId, ...messages.map(({ id }) => Number(id) || 0))
    },

    onMessage(text: string) {
      let reply: ChatSocketMessage | null
      try {
        reply = JSON.parse(text) as ChatSocketMessage | null
      } catch {
        return
      }
      const code = Number(reply?.code)
      if (code === 200) this.changeMsg(reply!)
      if (code === 202) {
        toast('对方已拉黑，无法发送消息')
        const rejectedMessage = this.outgoing.find(({ failed }) => !failed)
        if (rejectedMessage) Object.assign(rejectedMessage, { failed: true, connectionNumber: resendByHand })
      }
      const token = storage.get('token_mobile') ?? ''
      if (reply && rejectedToken !== token && needsLogin({ ...reply, msg: reply.msg ?? '', data: null })) {
        rejectedToken = token
        // If the login has expired, the main server rejects this request. The whole app then reacts to the expired
        // login.
        void api.user.userInfo({})
      }
      // 异地登录: the user has signed in on another phone. 登录成功: this phone has signed in successfully.
      if (reply?.msg === '异地登录') {
        this.closeConnect()
        store.chat_login_out(true)
      } else if (reply?.msg === '登录成功') {
        store.chat_login_out(false)
      }
    },

    changeMsg({ cmd, data }: ChatSocketMessage) {
      switch (cmd) {
        case 'loginSuccess':
          return this.refreshLists()
        case 'chatList':
          this.chatList = toObjectArray<ChatListRow>(data)
            .filter(({ user, to_user }) => user && to_user)
            .map((row) => ({ ...row, peer: isCurrentUser(row.to_uid) ? row.user : row.to_user }))
          this.updateBadges()
          return $emit('chatList', this.chatList)
        case 'chatRecord': {
          const requestedPage = requestedPages.shift()
          const messages = toObjectArray<ChatMessageRow>(data)
          this.confirmDelivered(messages)
          if (!requestedPage) return undefined
          if (requestedPage.page === 1) this.resendUndelivered(requestedPage.to_uid)
          return $emit('chatRecord', { ...requestedPage, rows: [...messages].reverse() })
        }
        case 'blackList':
          this.blackList = toObjectArray<BlockedUser>(data)
          return $emit('blackList', this.blackList)
        // System messages aren't part of a chat.
        case 'sysMes':
          return undefined
        default:
          return data && typeof data === 'object' ? this.receiveMessage(data as ChatMessageRow) : undefined
      }
    },

    /** Handles a single new message, which the server sends to both participants of the chat. */
    receiveMessage(message: ChatMessageRow) {
      this.confirmDelivered([message])
      const from_uid = Number(message.from_uid)
      const isUnread = from_uid && isCurrentUser(message.to_uid) && from_uid !== this.openPeerId
      if (isUnread) this.saveUnread([...this.unread, { from_uid }])
      $emit('receiveMessage', message)
    },

    refreshLists() {
      this.sendMsg({ cmd: 'chatList' })
      this.sendMsg({ cmd: 'BlackList' })
    },

    /** Deletes a chat from the user's list. The other participant keeps the chat. */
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

    /** Marks all messages from a user as read. */
    markRead(uid: number) {
      this.saveUnread(this.unread.filter(({ from_uid }) => Number(from_uid) !== uid))
    },

    saveUnread(unread: { from_uid: number }[]) {
      this.unread = unread
      storage.set('unread', unread)
      this.updateBadges()
    },

    /** Updates the number of unread messages in each row of the chat list. */
    updateBadges() {
      // Count all messages in a single pass. Busy shops have thousands of chats and unread messages.
      const unreadCounts = new Map<number, number>()
      for (const { from_uid } of this.unread) {
        const senderId = Number(from_uid)
        unreadCounts.set(senderId, (unreadCounts.get(senderId) ?? 0) + 1)
      }
      for (const row of this.chatList) row.badge = unreadCounts.get(Number(row.peer?.id)) ?? 0
    },

    /**
     * Disconnects and deletes the user's chats from the app. Keeps undelivered messages, because the same user could
     * sign in again and find the pages unchanged.
     */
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

/** Returns the objects in an array. Returns an empty array if the data isn't an array. */
function toObjectArray<T>(data: unknown): T[] {
  return Array.isArray(data) ? data.filter((item) => item && typeof item === 'object') : []
}

export const chat = useChat(pinia)

// Restore undelivered messages if the phone has closed the app in the background. The server may have received them, so
// don't send them again automatically.
persist(
  {
    get outgoing() {
      return chat.outgoing
    },
    set outgoing(restoredMessages) {
      chat.outgoing = restoredMessages.map((message) => ({
        ...message,
        id: --sentCount,
        failed: true,
        connectionNumber: resendByHand,
      }))
    },
    get echoes() {
      return [...echoedIds]
    },
    set echoes(restoredIds) {
      for (const id of restoredIds) echoedIds.add(id)
    },
  },
  'chat',
)
