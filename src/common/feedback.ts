import { closeDialog, closeToast, showDialog, showToast, type ToastOptions } from 'vant'
import { reactive, toRaw, watch } from 'vue'
import { asking, askOver, pageVisit } from './layers'

/** Dialogs and toasts stay within the phone-wide frame, also on a wide screen. */
const teleport = '#frame'
/** There is one toast: a second one would stay below a sheet that has opened over the first. */
const above = { teleport, zIndex: 10_000, role: 'alert', tabindex: undefined }

let latest: ToastOptions = {}
function say(options: ToastOptions) {
  // The same words again would only last as long as the first ones: the kit counts anew when something differs.
  const duration = (options.duration ?? 2000) + (latest.duration! % 2 ? 0 : 1)
  latest = { ...options, ...above, duration, wordBreak: 'break-word' }
  showToast(latest)
}

/** Gives back what takes away the words that stand there now, unless others have come since. */
export function lastSaid() {
  const said = latest
  return () => void (latest === said && closeToast())
}

/** A tick stands in the middle, where the question comes. */
watch(asking, (now, before) => now > before && latest.type === 'success' && closeToast())

/** A short text without icon: refusals and rules. It can stay longer than usual. */
export function toast(message: string, duration = 2000) {
  if (message) say({ message, duration, position: 'bottom' })
}

/** A short text with a tick: something worked. */
export function toastDone(message: string, duration = 2000) {
  say({ message, type: 'success', duration })
}

/** A short text with a cross: what the phone can't do. */
export function toastFailed(message: string) {
  say({ message, type: 'fail' })
}

/** The loading indicator on screen; the app's frame draws it. */
export const indicator = reactive({ shown: 0, title: '' })

/** Loading indicator on or off. It goes when everybody who showed it has hidden it, or with the page. */
export function $Loading(show: boolean | 0 | 1, title = '') {
  if (show) {
    indicator.title = title || '加载中'
    pageVisit().addEventListener('abort', () => (indicator.shown = 0), { once: true })
  }
  // Read aside from Vue: what loads within an effect would run again because of its own indicator.
  indicator.shown = Math.max(0, toRaw(indicator).shown + (show ? 1 : -1))
}

interface Question {
  title?: string
  content: string
  /** What a yes does, in a word: 取消订单. The other button then says 再想想. */
  confirm?: string
  /** Text of the other button; `false` leaves it out. */
  cancel?: string | false
}

/** Questions wait for each other: one that took another's place would leave it without an answer. */
let turn: Promise<unknown> = Promise.resolve()

/**
 * Asks for a yes or no in the middle of the screen; gives back whether it was yes. Who leaves the page says no. What asks
 * nothing has been read however it is closed, also by the back key.
 */
export async function confirm(question: Question): Promise<boolean> {
  const visit = pageVisit()
  const tells = question.cancel === false && !question.confirm
  return (await decide(question)) ?? (tells && !visit.aborted)
}

/** The same where both buttons do something: nothing comes back from whoever closes the question or leaves the page. */
export function decide(question: Question): Promise<boolean | undefined> {
  const visit = pageVisit()
  const answer = turn.then(() => (visit.aborted ? undefined : ask(question)))
  turn = answer
  return answer
}

function ask({ title, content, confirm, cancel = confirm ? '再想想' : '取消' }: Question) {
  // The question is the headline; a message, or what has several lines, is read as text.
  const headline = !title && cancel !== false && !content.includes('\n')
  return askOver<boolean>((answer) => {
    const dialog = showDialog({
      title: headline ? content : title,
      message: headline ? undefined : content,
      confirmButtonText: confirm ?? '确定',
      cancelButtonText: cancel || undefined,
      showCancelButton: cancel !== false,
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
