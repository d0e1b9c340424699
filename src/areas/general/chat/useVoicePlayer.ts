import { onUnmounted, ref } from 'vue'
import { $showImg } from '@/actions/images'
import { toast } from '@/common/feedback'
import { parseJson, toText } from '@/common/coerce'
import type { ChatMessageRow } from '@/records/chat'

/**
 * Returns the path of a voice recording, and its length in seconds as `Vlength`. Old messages contain only the path, so
 * their `Vlength` is undefined.
 */
export function parseVoiceMessage(content: unknown): { path: string; Vlength?: number } {
  const text = toText(content)
  if (text.startsWith('/')) return { path: text }
  const { path, Vlength } = parseJson<{ path?: unknown; Vlength?: unknown }>(text) ?? {}
  return { path: toText(path), Vlength: typeof Vlength === 'number' ? Vlength : undefined }
}

/** Plays the voice messages of a chat room. Starting a message stops the previous one. */
export function useVoicePlayer() {
  const player = new Audio()
  /** Id of the message that is playing. */
  const playingId = ref<number>()
  const clearPlayingId = () => void (playingId.value = undefined)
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
    // The last argument turns off the image compression, which doesn't apply to recordings.
    player.src = $showImg(parseVoiceMessage(content).path, 0, 0)
    // `onerror` handles errors. `play()` also rejects when the next message interrupts this one, which is no error.
    player.play().catch(() => {})
  }

  return { playingId, playVoice }
}
