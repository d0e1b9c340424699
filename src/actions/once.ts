import { onUnmounted, readonly, ref } from 'vue'
import { NoAnswer } from '@/api'
import { onShow } from '@/runtime'

/** What got no answer, and is missing on its page. */
export const unanswered = new Set<() => unknown>()

/** Asks anew for everything that got no answer, on whatever page: what failed together comes back together. */
export const askAgain = () => void [...unanswered].forEach((ask) => ask())

/**
 * Asks at once, and again at the next show as long as no answer came: a tab lives as long as the app, and one
 * bad moment must not leave it empty until then. Gives back how far that is.
 */
export function useOnce(ask: () => Promise<{ code: number }>) {
  const state = ref<'waiting' | 'answered' | 'failed'>('waiting')
  let asked = false
  async function tryIt() {
    if (asked) return
    asked = true
    unanswered.delete(tryIt)
    if (state.value === 'failed') state.value = 'waiting'
    try {
      asked = (await ask()).code === 1
      state.value = 'answered'
    } catch (error) {
      asked = false
      unanswered.add(tryIt)
      state.value = 'failed'
      if (!(error instanceof NoAnswer)) throw error
    }
  }
  void tryIt()
  onShow(tryIt)
  onUnmounted(() => unanswered.delete(tryIt))
  return readonly(state)
}
