import { quitApp } from '@/platform/app'
import { back } from '@/runtime'
import { mayLeave, stack } from '@/runtime/stack'

/** What the arrow in the title bar and the phone's back key do. */
export async function leavePage() {
  if (!(await mayLeave())) return
  if (!(stack.top?.settings.quits && (await quitApp()))) await back()
}
