import { ref } from 'vue'
import { submit } from '@/actions/submit'
import type { Reply } from '@/api'
import { scanCode } from '@/platform/scanner'

/** Returns the id in a label's URL. The URLs for packs and patties differ, but in both, the id follows the first "=". */
const getLabelId = (labelUrl: string): string | undefined => labelUrl.split('=')[1]

/**
 * Lets the user scan the code of a beef label and bind the label. Calls `reload` afterwards. `isBoundPopupOpen` becomes
 * true once a label is bound.
 */
export function useLabelBinding(reload: () => unknown) {
  const isBoundPopupOpen = ref(false)
  async function scanAndBind(bind: (label: { id?: string }) => Promise<Reply<null>>) {
    const labelUrl = await scanCode()
    if (labelUrl === undefined) return
    const reply = await submit({ call: () => bind({ id: getLabelId(labelUrl) }) })
    if (!reply) return
    isBoundPopupOpen.value = true
    await reload()
  }
  return { isBoundPopupOpen, scanAndBind }
}
