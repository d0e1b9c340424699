import { onUnmounted, ref } from 'vue'
import { $showImg } from '@/actions/images'
import { toast } from '@/common/feedback'
import type { ChatMessageRow } from '@/records/chat'

/** What a voice message holds: where the recording lies and, but for old messages, its length in seconds. */
export function recordingOf(content: unknown): { path: string; Vlength?: number } {
  const text = String(content ?? '')
  if (text.startsWith('/')) return { path: text }
  try {
    const { path, Vlength } = JSON.parse(text) as { path?: unknown; Vlength?: unknown }
    return { path: String(path ?? ''), Vlength: typeof Vlength === 'number' ? Vlength : undefined }
  } catch {
    return { path: '' }
  }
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
