import { computed, reactive, ref, watch } from 'vue'
import { toStoredPath } from '@/actions/images'
import { toast } from '@/common/feedback'
import { $Qiniu } from '@/actions/upload'
import { waitForUser } from '@/actions/user'
import type { ChatMessageRow } from '@/records/chat'
import { onHide, onShow } from '@/runtime'
import { chat, store } from '@/store'
import { toMessage } from './emoji'
import { addMessages, addNewest, addOlder, newTalk } from './talk'
import { whileShown } from './whileShown'

const pageSize = 20
/** Spares the chat server those who fling through the whole history. */
const historyPause = 2000

/** The talk between the signed-in user and another, with `onNew` told of each message that arrives. */
export function useRoom(peer: number, onNew: () => void) {
  const talk = reactive(newTalk())
  const shown = ref(false)
  const awaited = ref<'newest' | 'older'>()
  let timer = 0

  const between = ({ from_uid, to_uid }: ChatMessageRow) => {
    const parties = [Number(from_uid), Number(to_uid)]
    return parties.includes(peer) && parties.includes(Number(store.userInfo.id))
  }

  function ask(what: 'newest' | 'older', page: number) {
    awaited.value = what
    chat.sendMsg({ cmd: 'chatRecord', data: { to_uid: peer, page } })
  }

  onShow(() => {
    // The line opens once he is known.
    void waitForUser()
    shown.value = true
    chat.openPeerId = peer
    chat.markRead(peer)
  })
  onHide(() => {
    shown.value = false
    chat.openPeerId = 0
    clearTimeout(timer)
  })
  // Whatever was said while the room was covered or the socket closed is still to be fetched.
  watch(
    () => shown.value && store.socketOpen,
    (ready) => {
      clearTimeout(timer)
      if (ready) ask('newest', 1)
    },
  )

  whileShown('chatRecord', ({ to_uid, page, rows }) => {
    if (to_uid !== peer) return
    if (page === 1) addNewest(talk, rows.filter(between), rows.length < pageSize)
    else if (page === talk.page + 1) addOlder(talk, rows.filter(between), rows.length < pageSize)
    awaited.value = undefined
  })
  whileShown('receiveMessage', (message) => {
    if (!between(message)) return
    addMessages(talk, [message])
    onNew()
  })

  function loadHistory() {
    if (awaited.value || talk.complete || !talk.page) return
    awaited.value = 'older'
    timer = window.setTimeout(() => ask('older', talk.page + 1), historyPause)
  }

  /** Without a connection nothing is sent, and the user is told. */
  function connected() {
    if (!store.socketOpen) toast('聊天连接已断开！')
    return store.socketOpen
  }

  function send(msg_type: 1 | 2, message: string) {
    chat.sendPrivateMessage(peer, msg_type, message)
    onNew()
  }

  /** Gives back whether the text has gone out. */
  function sendText(text: string) {
    const said = text.trim() !== ''
    if (said) send(1, toMessage(text))
    else toast('不能发送空白消息')
    return said
  }

  /** Sends a photo, taken now (1) or from the album (2). */
  async function sendPicture(type: 1 | 2) {
    if (!connected()) return
    const [address] = await $Qiniu.qnImgUpload({ count: 1, load: true, type })
    if (address) send(2, toStoredPath(address))
  }

  return reactive({
    talk,
    /** All that is to be seen, oldest first. */
    messages: computed(() => [...talk.chatRecord, ...chat.outgoing.filter(({ to_uid }) => to_uid === peer)]),
    isHistoryLoading: computed(() => awaited.value === 'older'),
    loadHistory,
    connected,
    sendText,
    sendPicture,
  })
}
