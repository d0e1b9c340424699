import { defineStore } from 'pinia'
import { api, needsLogin } from '@/api'
import { createRandomId } from '@/common/createRandomId'
import { toast } from '@/common/feedback'
import { settings } from '@/common/settings'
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
 * Returns the URL of the chat server. Uses an encrypted connection unless this page itself is unencrypted, because the
 * app adds the login token to the URL.
 */
function getChatServerUrl() {
  const server = settings.chatServer
  const hasProtocol = /^wss?:\/\//.test(server)
  if (hasProtocol) return server
  const protocol = location.protocol === 'http:' ? 'ws' : 'wss'
  return `${protocol}://${server}`
}

let socket: WebSocket | undefined
/** Number of chat connections that the app has opened so far. This number identifies the current connection. */
let connectionNumber = 0
/** The app never resends a message with this `connectionNumber` automatically, but the user can resend it. */
const onlyResendManually = Infinity
/** Commands to send once the connection is open, keyed by their JSON text to avoid duplicates. */
const pending = new Map<string, ChatCommand>()
/**
 * Chat history pages that the app has requested through the current connection. The server's replies contain neither
 * the page number nor the other participant, but they arrive in the order of the requests.
 */
let requestedPages: ChatHistoryPage[] = []
/** The latest login token that the chat server has rejected. */
let rejectedToken = ''

function sendChatCommand(openSocket: WebSocket, command: ChatCommand) {
  // Remember which page of the chat history was requested, because the server's reply doesn't contain the page number.
  if (command.cmd === 'chatRecord') requestedPages.push(command.data)
  openSocket.send(JSON.stringify(command))
}

/** Time in milliseconds after which an unconfirmed message counts as failed. */
const echoTimeout = 10_000
/** Highest id of all messages that the app has received. */
let newestMessageId = 0
/** The id of the latest outgoing message. Counts down from 0, because outgoing messages have negative ids. */
let latestOutgoingId = 0
/**
 * Ids of the user's own messages that the server has sent back to confirm their delivery. The chat history contains the
 * same messages again, but each id only confirms one outgoing message.
 */
const echoedIds = new Set<unknown>()

function isCurrentUser(userId: unknown) {
  if (!userId) return false
  return Number(userId) === Number(store.userInfo.id)
}

/**
 * The user's private chats. They share a single WebSocket connection, which the app keeps open while the user is signed
 * in. This store contains the list of chats and the unread messages. The page of a single chat receives its messages
 * through the events `chatRecord` and `receiveMessage`.
 */
const useChat = defineStore('message', {
  state: () => ({
    /** Whether the app is connected or connecting to the chat server. If this is false, the app connects again. */
    isOpen: false,
    chatList: [] as ChatListRow[],
    blackList: [] as BlockedUser[],
    /** The sender of each unread message. */
    unread: storage.get('unread') ?? [],
    /** Messages from the user that the server hasn't delivered yet. */
    outgoing: [] as OutgoingMessage[],
    /** Id of the other participant in the open chat, or 0 if there is none. New messages in this chat count as read. */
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
      // Ignore the events of this socket if a newer socket has replaced it.
      newSocket.onopen = () => {
        if (socket !== newSocket) return
        for (const command of pending.values()) sendChatCommand(newSocket, command)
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
      if (socket?.readyState === WebSocket.OPEN) sendChatCommand(socket, command)
      else pending.set(JSON.stringify(command), command)
    },

    /** Sends a new message to a user. `content` is the text (message type 1) or the path of a picture (type 2). */
    sendPrivateMessage(to_uid: number, msg_type: 1 | 2, content: string) {
      latestOutgoingId--
      const message = {
        id: latestOutgoingId,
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

    /** Sends a message from `outgoing`, either for the first time or after a failure. */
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
        const isUndelivered = this.outgoing.includes(message)
        // The connection is probably dead, but the phone can take a long time to notice this. Close the connection, so
        // that the app opens a new one and resends the message.
        if (isUndelivered && message.connectionNumber === connectionNumber) this.closeConnect()
      }, echoTimeout)
    },

    /**
     * Resends all messages to a user that were lost with an earlier connection. Before calling this, load the newest
     * page of the chat history, which shows which messages have been delivered.
     */
    resendUndelivered(to_uid: number) {
      const lostMessages = this.outgoing.filter(
        (message) => message.to_uid === to_uid && message.connectionNumber < connectionNumber,
      )
      for (const message of lostMessages) {
        this.sendOutgoing(message.id)
        // If this second attempt also fails, only the user can send the message again.
        message.connectionNumber = onlyResendManually
      }
    },

    /** Removes messages from `outgoing` if the server has sent them back, which confirms their delivery. */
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
        if (rejectedMessage) Object.assign(rejectedMessage, { failed: true, connectionNumber: onlyResendManually })
      }
      const token = storage.get('token_mobile') ?? ''
      if (reply && rejectedToken !== token && needsLogin({ ...reply, msg: reply.msg ?? '', data: null })) {
        rejectedToken = token
        // Check the login by sending any request to the main server. If the login has expired, the whole app reacts to
        // the error reply.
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
          this.chatList = filterObjects<ChatListRow>(data)
            .filter(({ user, to_user }) => user && to_user)
            .map((row) => ({ ...row, peer: isCurrentUser(row.to_uid) ? row.user : row.to_user }))
          this.updateBadges()
          return $emit('chatList', this.chatList)
        case 'chatRecord': {
          const requestedPage = requestedPages.shift()
          const messages = filterObjects<ChatMessageRow>(data)
          this.confirmDelivered(messages)
          if (!requestedPage) return undefined
          if (requestedPage.page === 1) this.resendUndelivered(requestedPage.to_uid)
          return $emit('chatRecord', { ...requestedPage, rows: [...messages].reverse() })
        }
        case 'blackList':
          this.blackList = filterObjects<BlockedUser>(data)
          return $emit('blackList', this.blackList)
        // System messages aren't part of a chat.
        case 'sysMes':
          return undefined
        default:
          return data && typeof data === 'object' ? this.receiveMessage(data as ChatMessageRow) : undefined
      }
    },

    /** Handles a new message. The server sends it to both participants, so it can also be the user's own message. */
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

    /** Deletes a chat from the user's list, but not from the other participant's list. */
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
      // Count the messages of all senders in a single loop, because busy shops have thousands of chats and messages.
      const unreadCounts = new Map<number, number>()
      for (const { from_uid } of this.unread) {
        const senderId = Number(from_uid)
        unreadCounts.set(senderId, (unreadCounts.get(senderId) ?? 0) + 1)
      }
      for (const row of this.chatList) row.badge = unreadCounts.get(Number(row.peer?.id)) ?? 0
    },

    /**
     * Closes the connection and deletes the user's chats from the app. Keeps undelivered messages, because the same
     * user could sign in again and continue.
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

/** Returns all objects in an array, without items of other types. If `data` isn't an array, returns `[]`. */
function filterObjects<T>(data: unknown): T[] {
  if (!Array.isArray(data)) return []
  return data.filter((item) => item && typeof item === 'object')
}

export const chat = useChat(pinia)

// After the phone has closed the app in the background, restore undelivered messages. Don't resend them automatically,
// because the server may have received them.
persist(
  {
    get outgoing() {
      return chat.outgoing
    },
    set outgoing(restoredMessages) {
      chat.outgoing = restoredMessages.map((message) => {
        latestOutgoingId--
        return { ...message, id: latestOutgoingId, failed: true, connectionNumber: onlyResendManually }
      })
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
