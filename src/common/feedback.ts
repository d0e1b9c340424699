import { closeDialog, closeToast, showDialog, showToast, type ToastOptions } from 'vant'
import { reactive, toRaw, watch } from 'vue'
import { pendingOverlays, showOverlay, getPageLeaveSignal } from './overlays'

/** Render dialogs and toasts within the app's frame, which is narrower than the window on a wide screen. */
const teleport = '#frame'
/** The high `zIndex` keeps a toast visible if a bottom sheet opens later. */
const toastDefaults = { teleport, zIndex: 10_000, role: 'alert', tabindex: undefined }

export { closeToast }

let latestToast: ToastOptions = {}
let latestToastTime = -Infinity

/** Returns how long a message stays visible, in milliseconds. This is long enough for slow readers. */
function getDefaultToastDuration(message: string) {
  // The message may be a number if it comes from the server.
  const characterCount = String(message).length
  return Math.min(Math.max(characterCount * 200, 2000), 8000)
}

const threeSeconds = 3000

/**
 * Lets users close the current toast with a tap anywhere, but only after three seconds. A long message could otherwise
 * cover a button or an amount for too long, for example in a payment sheet that has opened in the meantime.
 */
function closeLongToastOnTap() {
  const closeCurrentToast = createToastCloser()
  setTimeout(() => addEventListener('click', closeCurrentToast, { capture: true, once: true }), threeSeconds)
}

function openToast(options: ToastOptions & { message: string }) {
  // Vant only restarts the toast's timer if an option has changed. Add a millisecond to every second toast, so that a
  // repeated message stays visible for its full duration.
  const hadExtraMillisecond = (latestToast.duration ?? 0) % 2 === 1
  const extraMillisecond = hadExtraMillisecond ? 0 : 1
  const duration = options.duration ?? getDefaultToastDuration(options.message)
  latestToast = { ...options, ...toastDefaults, duration: duration + extraMillisecond, wordBreak: 'break-word' }
  latestToastTime = performance.now()
  showToast(latestToast)
  const isLongMessage = !options.duration && duration > threeSeconds
  if (isLongMessage) closeLongToastOnTap()
}

/**
 * Shows a message unless another toast has appeared since `time`, which is a value of `performance.now()`. Use this
 * for a general message, such as "the order has changed", if the page may have just shown a more specific one.
 */
export function toastIfNoneSince(time: number, message: string) {
  if (latestToastTime < time) toast(message)
}

/** Returns a function that closes the current toast, unless another toast has replaced it in the meantime. */
export function createToastCloser() {
  const currentToast = latestToast
  return () => {
    if (latestToast === currentToast) closeToast()
  }
}

// Success toasts and dialogs both appear in the middle of the screen, so close the toast when a dialog opens.
watch(pendingOverlays, (count, previousCount) => {
  if (count > previousCount && latestToast.type === 'success') closeToast()
})

/** Shows a short message without an icon, such as an error message from the server. */
export function toast(message: string, duration?: number) {
  if (message) openToast({ message, duration, position: 'bottom' })
}

/** Shows a short message with a tick, after an action has succeeded. */
export function toastSuccess(message: string, duration?: number) {
  openToast({ message, type: 'success', duration })
}

/** Shows a short message with a cross, for example if the phone doesn't support a feature. */
export function toastError(message: string) {
  openToast({ message, type: 'fail' })
}

/** State of the loading indicator, which `App.vue` renders. It is visible while `activeCount` is greater than 0. */
export const loadingIndicator = reactive({ activeCount: 0, title: '' })

/**
 * Shows or hides the loading indicator. If several tasks have shown the indicator, it stays visible until all of them
 * have hidden it or until the user leaves the page.
 */
export function $Loading(show: boolean | 0 | 1, title = '') {
  if (show) {
    loadingIndicator.title = title || '加载中'
    getPageLeaveSignal().addEventListener('abort', () => (loadingIndicator.activeCount = 0), { once: true })
  }
  // `toRaw` prevents Vue from tracking the count. A watcher that loads data would otherwise run again when the count
  // changes.
  const activeCount = toRaw(loadingIndicator).activeCount
  loadingIndicator.activeCount = Math.max(0, activeCount + (show ? 1 : -1))
}

interface ConfirmOptions {
  title?: string
  content: string
  /** Text of the confirm button. It should name the action, such as 取消订单 (cancel order). */
  confirmText?: string
  /** Text of the cancel button. Pass `false` for a dialog without a cancel button. */
  cancelText?: string | false
}

/**
 * Resolves when the latest dialog closes. The next dialog waits for this, because two dialogs can't be open at the same
 * time.
 */
let dialogQueue: Promise<unknown> = Promise.resolve()

/**
 * Shows a dialog and returns whether the user confirmed it. The back button and leaving the page count as "no".
 *
 * If the dialog only has an "OK" button, the back button counts as "yes".
 */
export async function showConfirm(options: ConfirmOptions): Promise<boolean> {
  const leaveSignal = getPageLeaveSignal()
  const answer = await askYesNo(options)
  if (answer !== undefined) return answer
  const hasOnlyOkButton = options.cancelText === false && !options.confirmText
  return hasOnlyOkButton && !leaveSignal.aborted
}

/**
 * Shows a dialog with two buttons. Returns true for the confirm button and false for the cancel button. Returns
 * undefined if the user closes the dialog in another way or leaves the page.
 */
export function askYesNo(options: ConfirmOptions): Promise<boolean | undefined> {
  const leaveSignal = getPageLeaveSignal()
  const answer = dialogQueue.then(() => (leaveSignal.aborted ? undefined : openConfirmDialog(options)))
  dialogQueue = answer
  return answer
}

function openConfirmDialog(options: ConfirmOptions) {
  const { title, content, confirmText, cancelText = confirmText ? '再想想' : '取消' } = options
  // Show a short question as the dialog's title. Show information and longer text as normal text.
  const isQuestion = cancelText !== false
  const showContentAsTitle = !title && isQuestion && !content.includes('\n')
  return showOverlay<boolean>((answer) => {
    const dialog = showDialog({
      title: showContentAsTitle ? content : title,
      message: showContentAsTitle ? undefined : content,
      confirmButtonText: confirmText ?? '确定',
      cancelButtonText: cancelText || undefined,
      showCancelButton: isQuestion,
      // `showOverlay` closes the dialog when the user leaves the page.
      closeOnPopstate: false,
      // Disable the Enter key, which could confirm the dialog before the user has read it.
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
