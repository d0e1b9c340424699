import { onUnmounted, ref } from 'vue'
import { $showImg } from '@/actions/images'
import { parseJson, toText } from '@/common/coerce'
import { toast } from '@/common/feedback'
import type { ChatMessageRow } from '@/records/chat'

/**
 * Returns the path of a voice recording and its length in seconds, `Vlength`. The length is undefined for old messages,
 * which contain only a path instead of JSON.
 */
export function parseVoiceMessage(content: unknown): { path: string; Vlength?: number } {
  const text = toText(content)
  const isPath = text.startsWith('/')
  if (isPath) return { path: text }
  const { path, Vlength: seconds } = parseJson<{ path?: unknown; Vlength?: unknown }>(text) ?? {}
  return { path: toText(path), Vlength: typeof seconds === 'number' ? seconds : undefined }
}

/** Plays voice messages, one at a time. Starting a message stops the previous one. */
export function useVoicePlayer() {
  const player = new Audio()
  /** Id of the message that is playing. */
  const playingId = ref<number>()
  const clearPlayingId = () => {
    playingId.value = undefined
  }
  player.onended = clearPlayingId
  player.onerror = () => {
    clearPlayingId()
    toast('这条语音播放不了')
  }
  onUnmounted(() => {
    player.onerror = null
    player.pause()
  })

  function playVoice({ id, content }: ChatMessageRow) {
    playingId.value = id
    // `$showImg` also returns the URLs of recordings. The last argument turns off the compression for pictures.
    player.src = $showImg(parseVoiceMessage(content).path, 0, 0)
    // Ignore rejections: `onerror` handles real errors, and `play()` also rejects when the user plays another message.
    player.play().catch(() => {})
  }

  return { playingId, playVoice }
}
