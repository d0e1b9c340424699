import { quitApp } from '@/platform/app'
import { back } from '@/runtime'
import { confirmLeave, stack } from '@/runtime/stack'

/**
 * Goes back to the previous page, or quits the app on pages with the `backQuitsApp` setting. Asks for confirmation
 * first if unsent input would be lost. The arrow in the title bar and the phone's back button call this function.
 */
export async function leavePage() {
  const canLeave = await confirmLeave()
  if (!canLeave) return
  const hasQuit = stack.top?.settings.backQuitsApp && (await quitApp())
  if (!hasQuit) await back()
}
