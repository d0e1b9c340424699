import { computed, reactive, ref, watch } from 'vue'
import { toStoredPath } from '@/actions/images'
import { $Qiniu } from '@/actions/upload'
import { waitForUser } from '@/actions/user'
import { toast } from '@/common/feedback'
import type { ChatMessageRow } from '@/records/chat'
import { onHide, onShow } from '@/runtime'
import { chat, store } from '@/store'
import { addMessagesToHistory, addNewestMessages, addOlderMessages, createChatHistory } from './chatHistory'
import { encodeEmoji } from './emoji'
import { MessageType } from './messageType'
import { useEventWhileVisible } from './useEventWhileVisible'

const pageSize = 20
/** Delay in ms before loading older messages. Without it, fast scrolling would flood the chat server with requests. */
const historyDelay = 2000

/** Manages a chat with another user, the peer. Calls `onNewMessage` after each message that is sent or received. */
export function useChatRoom(peerId: number, onNewMessage: () => void) {
  const history = reactive(createChatHistory())
  const isPageVisible = ref(false)
  /** The page of messages that is loading, if any. */
  const loadingPage = ref<'newest' | 'older'>()
  let historyTimer = 0

  const belongsToChat = ({ from_uid, to_uid }: ChatMessageRow) => {
    const userIds = [Number(from_uid), Number(to_uid)]
    return userIds.includes(peerId) && userIds.includes(Number(store.userInfo.id))
  }

  function requestHistory(which: 'newest' | 'older', page: number) {
    loadingPage.value = which
    chat.sendMsg({ cmd: 'chatRecord', data: { to_uid: peerId, page } })
  }

  onShow(() => {
    // Loading the user also connects the chat.
    void waitForUser()
    isPageVisible.value = true
    chat.openPeerId = peerId
    chat.markRead(peerId)
  })
  onHide(() => {
    isPageVisible.value = false
    chat.openPeerId = 0
    clearTimeout(historyTimer)
  })
  // Load the messages that arrived while the page was hidden or the chat was disconnected.
  watch(
    () => isPageVisible.value && store.socketOpen,
    (canLoad) => {
      clearTimeout(historyTimer)
      if (canLoad) requestHistory('newest', 1)
    },
  )

  useEventWhileVisible('chatRecord', ({ to_uid, page, rows }) => {
    if (to_uid !== peerId) return
    const messages = rows.filter(belongsToChat)
    const isLastPage = rows.length < pageSize
    if (page === 1) addNewestMessages(history, messages, isLastPage)
    else if (page === history.page + 1) addOlderMessages(history, messages, isLastPage)
    loadingPage.value = undefined
  })
  useEventWhileVisible('receiveMessage', (message) => {
    if (!belongsToChat(message)) return
    addMessagesToHistory(history, [message])
    onNewMessage()
  })

  /** Loads the next older page of messages, unless a page is already loading. */
  function loadOlderMessages() {
    const hasLoadedNewestPage = history.page > 0
    if (loadingPage.value || history.isComplete || !hasLoadedNewestPage) return
    loadingPage.value = 'older'
    historyTimer = window.setTimeout(() => requestHistory('older', history.page + 1), historyDelay)
  }

  /** Returns whether the chat is connected, and shows an error message if it isn't. */
  function requireConnection() {
    if (!store.socketOpen) toast('聊天连接已断开！')
    return store.socketOpen
  }

  function sendMessage(type: typeof MessageType.text | typeof MessageType.picture, content: string) {
    chat.sendPrivateMessage(peerId, type, content)
    onNewMessage()
  }

  /** Sends a text message. If the text is blank, shows an error message and returns false. */
  function sendText(text: string) {
    if (text.trim() === '') {
      toast('不能发送空白消息')
      return false
    }
    sendMessage(MessageType.text, encodeEmoji(text))
    return true
  }

  /** Sends a picture that the user takes with the camera (source 1) or chooses from the album (source 2). */
  async function sendPicture(source: 1 | 2) {
    if (!requireConnection()) return
    const [url] = await $Qiniu.qnImgUpload({ count: 1, load: true, type: source })
    if (url) sendMessage(MessageType.picture, toStoredPath(url))
  }

  return reactive({
    history,
    /** Loaded messages, followed by messages that are still being sent. Oldest first. */
    messages: computed(() => [...history.chatRecord, ...chat.outgoing.filter(({ to_uid }) => to_uid === peerId)]),
    isHistoryLoading: computed(() => loadingPage.value === 'older'),
    loadOlderMessages,
    requireConnection,
    sendText,
    sendPicture,
  })
}
