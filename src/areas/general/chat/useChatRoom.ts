import { computed, reactive, ref, watch } from 'vue'
import { toStoredPath } from '@/actions/images'
import { toast } from '@/common/feedback'
import { $Qiniu } from '@/actions/upload'
import { waitForUser } from '@/actions/user'
import type { ChatMessageRow } from '@/records/chat'
import { onHide, onShow } from '@/runtime'
import { chat, store } from '@/store'
import { addMessages, addNewestMessages, addOlderMessages, createChatHistory } from './chatHistory'
import { encodeEmoji } from './emoji'
import { useEventWhileVisible } from './useEventWhileVisible'

const pageSize = 20
/** Milliseconds to wait before loading an older page. Fast scrolling would otherwise flood the chat server. */
const historyDelay = 2000

/** Manages the user's chat with another user, the peer. Calls `onNewMessage` for each message sent or received. */
export function useChatRoom(peerId: number, onNewMessage: () => void) {
  const history = reactive(createChatHistory())
  const isPageVisible = ref(false)
  /** Which page of the history is loading. */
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
    // Load the user, which also connects the chat.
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
    addMessages(history, [message])
    onNewMessage()
  })

  /** Loads the next older page of the history, unless a page is already loading. */
  function loadHistory() {
    if (loadingPage.value || history.isComplete || !history.page) return
    loadingPage.value = 'older'
    historyTimer = window.setTimeout(() => requestHistory('older', history.page + 1), historyDelay)
  }

  /** Returns whether the chat is connected. If it isn't, shows an error message. */
  function requireConnection() {
    if (!store.socketOpen) toast('聊天连接已断开！')
    return store.socketOpen
  }

  function sendMessage(type: 1 | 2, content: string) {
    chat.sendPrivateMessage(peerId, type, content)
    onNewMessage()
  }

  /** Sends a text message. If the text is blank, shows an error message and returns false. */
  function sendText(text: string) {
    if (text.trim() === '') {
      toast('不能发送空白消息')
      return false
    }
    sendMessage(1, encodeEmoji(text))
    return true
  }

  /** Lets the user take a picture (source 1) or choose one from the album (source 2), and sends it. */
  async function sendPicture(source: 1 | 2) {
    if (!requireConnection()) return
    const [url] = await $Qiniu.qnImgUpload({ count: 1, load: true, type: source })
    if (url) sendMessage(2, toStoredPath(url))
  }

  return reactive({
    history,
    /** The loaded messages and those that are still being sent, oldest first. */
    messages: computed(() => [...history.chatRecord, ...chat.outgoing.filter(({ to_uid }) => to_uid === peerId)]),
    isHistoryLoading: computed(() => loadingPage.value === 'older'),
    loadHistory,
    requireConnection,
    sendText,
    sendPicture,
  })
}
