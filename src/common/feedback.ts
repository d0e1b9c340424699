import { closeDialog, closeToast, showDialog, showToast, type ToastOptions } from 'vant'
import { reactive, toRaw, watch } from 'vue'
import { pendingOverlays, showOverlay, getPageLeaveSignal } from './overlays'

/** Dialogs and toasts stay within the phone-wide frame, also on a wide screen. */
const teleport = '#frame'
/** There is one toast: a second one would stay below a sheet that has opened over the first. */
const toastDefaults = { teleport, zIndex: 10_000, role: 'alert', tabindex: undefined }

let latestToast: ToastOptions = {}
function openToast(options: ToastOptions) {
  // The same words again would only last as long as the first ones: the kit counts anew when something differs.
  const duration = (options.duration ?? 2000) + (latestToast.duration! % 2 ? 0 : 1)
  latestToast = { ...options, ...toastDefaults, duration, wordBreak: 'break-word' }
  showToast(latestToast)
}

/** Gives back what takes away the words that stand there now, unless others have come since. */
export function getToastCloser() {
  const said = latestToast
  return () => void (latestToast === said && closeToast())
}

/** A tick stands in the middle, where the question comes. */
watch(pendingOverlays, (now, before) => now > before && latestToast.type === 'success' && closeToast())

/** A short text without icon: refusals and rules. It can stay longer than usual. */
export function toast(message: string, duration = 2000) {
  if (message) openToast({ message, duration, position: 'bottom' })
}

/** A short text with a tick: something worked. */
export function toastSuccess(message: string, duration = 2000) {
  openToast({ message, type: 'success', duration })
}

/** A short text with a cross: what the phone can't do. */
export function toastError(message: string) {
  openToast({ message, type: 'fail' })
}

/** The loading indicator on screen; the app's frame draws it. */
export const loadingIndicator = reactive({ activeCount: 0, title: '' })

/** Loading indicator on or off. It goes when everybody who showed it has hidden it, or with the page. */
export function $Loading(show: boolean | 0 | 1, title = '') {
  if (show) {
    loadingIndicator.title = title || '加载中'
    getPageLeaveSignal().addEventListener('abort', () => (loadingIndicator.activeCount = 0), { once: true })
  }
  // Read aside from Vue: what loads within an effect would run again because of its own indicator.
  loadingIndicator.activeCount = Math.max(0, toRaw(loadingIndicator).activeCount + (show ? 1 : -1))
}

interface ConfirmOptions {
  title?: string
  content: string
  /** What a yes does, in a word: 取消订单. The other button then says 再想想. */
  confirmText?: string
  /** Text of the other button; `false` leaves it out. */
  cancelText?: string | false
}

/** Questions wait for each other: one that took another's place would leave it without an answer. */
let dialogQueue: Promise<unknown> = Promise.resolve()

/**
 * Asks for a yes or no in the middle of the screen; gives back whether it was yes. Who leaves the page says no. What asks
 * nothing has been read however it is closed, also by the back key.
 */
export async function showConfirm(question: ConfirmOptions): Promise<boolean> {
  const visit = getPageLeaveSignal()
  const tells = question.cancelText === false && !question.confirmText
  return (await askYesNo(question)) ?? (tells && !visit.aborted)
}

/** The same where both buttons do something: nothing comes back from whoever closes the question or leaves the page. */
export function askYesNo(question: ConfirmOptions): Promise<boolean | undefined> {
  const visit = getPageLeaveSignal()
  const answer = dialogQueue.then(() => (visit.aborted ? undefined : openConfirmDialog(question)))
  dialogQueue = answer
  return answer
}

function openConfirmDialog({
  title,
  content,
  confirmText,
  cancelText = confirmText ? '再想想' : '取消',
}: ConfirmOptions) {
  // The question is the headline; a message, or what has several lines, is read as text.
  const headline = !title && cancelText !== false && !content.includes('\n')
  return showOverlay<boolean>((answer) => {
    const dialog = showDialog({
      title: headline ? content : title,
      message: headline ? undefined : content,
      confirmButtonText: confirmText ?? '确定',
      cancelButtonText: cancelText || undefined,
      showCancelButton: cancelText !== false,
      // It ends with its page, however that is left.
      closeOnPopstate: false,
      // Enter would answer before anybody has read it.
      keyboardEnabled: false,
      teleport,
    })
    dialog.then(
      () => answer(true),
      () => answer(false),
    )
    return closeDialog
  })
}
