import { quitApp } from '@/platform/app'
import { back } from '@/runtime'
import { confirmLeave } from '@/runtime/confirmLeave'
import { stack } from '@/runtime/stack'

/**
 * Goes back to the previous page, or quits the app on pages with the `backQuitsApp` setting. Asks for confirmation
 * first if unsent input would be lost. Called by the arrow in the title bar and by the phone's back button.
 */
export async function leavePage() {
  const canLeave = await confirmLeave()
  if (!canLeave) return
  if (stack.top?.settings.backQuitsApp) {
    // Only Android allows apps to quit.
    const isQuitting = await quitApp()
    if (isQuitting) return
  }
  await back()
}
