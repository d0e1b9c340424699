import { ref } from 'vue'
import { submit } from '@/actions/submit'
import type { Reply } from '@/api'
import { scanCode } from '@/platform/scanner'

/** Returns the ID that follows "?id=" in a beef label's URL, or undefined if the URL contains no ID. */
const findBeefLabelId = (scannedText: string): string | undefined => scannedText.split('=')[1]

/**
 * Returns `scanAndBind`, which lets the user scan a beef label and binds it to an order or an animal. On success, it
 * opens a popup (`isBoundPopupOpen`) and calls `reload`.
 */
export function useBeefLabelScan(reload: () => unknown) {
  const isBoundPopupOpen = ref(false)
  async function scanAndBind(bind: (label: { id?: string }) => Promise<Reply<null>>) {
    const scannedText = await scanCode()
    if (scannedText === undefined) return
    const reply = await submit({ call: () => bind({ id: findBeefLabelId(scannedText) }) })
    if (!reply) return
    isBoundPopupOpen.value = true
    await reload()
  }
  return { isBoundPopupOpen, scanAndBind }
}
