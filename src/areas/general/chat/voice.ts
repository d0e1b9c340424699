import { onUnmounted, ref } from 'vue'
import { $showImg } from '@/actions/images'
import { toast } from '@/common/feedback'
import { parseJson, toText } from '@/common/coerce'
import type { ChatMessageRow } from '@/records/chat'

/** What a voice message holds: where the recording lies and, but for old messages, its length in seconds. */
export function recordingOf(content: unknown): { path: string; Vlength?: number } {
  const text = toText(content)
  if (text.startsWith('/')) return { path: text }
  const { path, Vlength } = parseJson<{ path?: unknown; Vlength?: unknown }>(text) ?? {}
  return { path: toText(path), Vlength: typeof Vlength === 'number' ? Vlength : undefined }
}

/** One player for all voice messages of a room: the next one ends the one before. */
export function useVoice() {
  const player = new Audio()
  /** Id of the message that plays. */
  const playing = ref<number>()
  const clear = () => void (playing.value = undefined)
  player.onended = clear
  player.onerror = () => {
    clear()
    toast('这条语音播放不了')
  }
  onUnmounted(() => {
    player.onerror = null
    player.pause()
  })

  function playVoice({ id, content }: ChatMessageRow) {
    playing.value = id
    player.src = $showImg(recordingOf(content).path, 0, 0)
    // What fails is told by the player's error; what is interrupted by the next message is no failure.
    player.play().catch(() => {})
  }

  return { playing, playVoice }
}
