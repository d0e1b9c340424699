import { quitApp } from '@/platform/app'
import { back } from '@/runtime'
import { confirmLeave, stack } from '@/runtime/stack'

/** What the arrow in the title bar and the phone's back key do. */
export async function leavePage() {
  if (!(await confirmLeave())) return
  if (!(stack.top?.settings.backQuitsApp && (await quitApp()))) await back()
}
