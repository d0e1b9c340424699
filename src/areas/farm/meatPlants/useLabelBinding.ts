import { ref } from 'vue'
import { submit } from '@/actions/submit'
import type { Reply } from '@/api'
import { scanCode } from '@/platform/scanner'

/** Returns the id in a label's URL. The id follows the first "=", although packs and patties have different URLs. */
const getLabelIdFromUrl = (labelUrl: string): string | undefined => labelUrl.split('=')[1]

/**
 * Lets the user scan a beef label and bind it to an order or an animal. Then calls `reload`, and sets
 * `isBoundPopupOpen` to show that the label is bound.
 */
export function useLabelBinding(reload: () => unknown) {
  const isBoundPopupOpen = ref(false)
  async function scanAndBind(bind: (label: { id?: string }) => Promise<Reply<null>>) {
    const labelUrl = await scanCode()
    if (labelUrl === undefined) return
    const reply = await submit({ call: () => bind({ id: getLabelIdFromUrl(labelUrl) }) })
    if (!reply) return
    isBoundPopupOpen.value = true
    await reload()
  }
  return { isBoundPopupOpen, scanAndBind }
}
