import { closeDialog, showDialog, showToast } from 'vant'
import { reactive } from 'vue'

/** Dialogs and toasts stay within the phone-wide frame, also on a wide screen. */
const teleport = '#frame'

/** A short text without icon: refusals and rules. */
export function toast(message: string) {
  if (message) showToast({ message, position: 'bottom', teleport, wordBreak: 'break-word' })
}

/** A short text with a tick: something worked. */
export function toastDone(message: string) {
  showToast({ message, type: 'success', teleport })
}

/** The loading indicator on screen; the app's frame draws it. */
export const indicator = reactive({ shown: 0, title: '' })

/** Loading indicator on or off. It goes when everybody who showed it has hidden it. */
export function $Loading(show: boolean | 0 | 1, title = '') {
  if (show) indicator.title = title || '加载中'
  indicator.shown = Math.max(0, indicator.shown + (show ? 1 : -1))
}

interface Question {
  title?: string
  content: string
  /** Text of the confirm button. */
  confirm?: string
  /** Text of the cancel button; `false` leaves the button out. */
  cancel?: string | false
}

/** Asks for a yes or no in the middle of the screen; gives back whether it was yes. */
export async function confirm({ title, content, confirm = '确定', cancel = '取消' }: Question) {
  try {
    await showDialog({
      title,
      message: content,
      confirmButtonText: confirm,
      cancelButtonText: cancel || undefined,
      showCancelButton: cancel !== false,
      teleport,
    })
    return true
  } catch {
    return false
  }
}

export { closeDialog }
