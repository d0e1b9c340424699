import { onShow } from '@/runtime'

/**
 * Asks at once, and again at the next show as long as no answer came: a tab lives as long as the app, and one
 * bad moment must not leave it empty until then.
 */
export function useOnce(ask: () => Promise<{ code: number }>) {
  let asked = false
  async function tryIt() {
    if (asked) return
    asked = true
    try {
      asked = (await ask()).code === 1
    } catch (error) {
      asked = false
      throw error
    }
  }
  void tryIt()
  onShow(tryIt)
}
