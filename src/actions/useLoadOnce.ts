import { readonly, ref } from 'vue'
import { AbortedError } from '@/api'
import { trackMissingData } from '@/common/failedRequests'
import { onShow } from '@/runtime'

/**
 * Loads data as soon as the page opens, and tries again each time the page is shown until a request succeeds.
 * Otherwise, a tab could stay empty after a network error, because tabs stay open as long as the app runs.
 *
 * Returns the state of the latest request. The state is "answered" after any reply, even after an error reply.
 */
export function useLoadOnce(load: () => Promise<{ code: number }>) {
  const state = ref<'waiting' | 'answered' | 'failed'>('waiting')
  const setRetryNeeded = trackMissingData(loadIfNeeded)
  let isLoadingOrLoaded = false

  async function loadIfNeeded() {
    if (isLoadingOrLoaded) return
    isLoadingOrLoaded = true
    setRetryNeeded(false)
    if (state.value === 'failed') state.value = 'waiting'
    try {
      const { code } = await load()
      isLoadingOrLoaded = code === 1
      state.value = 'answered'
    } catch (error) {
      isLoadingOrLoaded = false
      setRetryNeeded(true)
      state.value = 'failed'
      if (!(error instanceof AbortedError)) throw error
    }
  }

  void loadIfNeeded()
  onShow(loadIfNeeded)
  return readonly(state)
}
