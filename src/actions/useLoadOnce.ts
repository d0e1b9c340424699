import { readonly, ref } from 'vue'
import { AbortedError } from '@/api'
import { registerRetry } from '@/common/failedRequests'
import { onShow } from '@/runtime'

/**
 * Asks at once, and again at the next show as long as no answer came: a tab lives as long as the app, and one
 * bad moment must not leave it empty until then. Gives back how far that is.
 */
export function useLoadOnce(ask: () => Promise<{ code: number }>) {
  const state = ref<'waiting' | 'answered' | 'failed'>('waiting')
  const isMissing = registerRetry(tryIt)
  let asked = false
  async function tryIt() {
    if (asked) return
    asked = true
    isMissing(false)
    if (state.value === 'failed') state.value = 'waiting'
    try {
      asked = (await ask()).code === 1
      state.value = 'answered'
    } catch (error) {
      asked = false
      isMissing(true)
      state.value = 'failed'
      if (!(error instanceof AbortedError)) throw error
    }
  }
  void tryIt()
  onShow(tryIt)
  return readonly(state)
}
