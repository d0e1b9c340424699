import { withErrorToast, RepeatDeclinedError, needsLogin, getErrorMessage, NoResponseError, type Reply } from '@/api'
import { storage } from '@/common/storage'
import { ensureLoaded, ensurePageLoaded, refetchTopPage, createPageCheck } from '@/runtime'
import { $emit } from '@/runtime/events'
import { openLoginAndWait } from '@/runtime/login'
import { getTopPage } from '@/runtime/stack'
import { getToastCloser, toast, toastSuccess } from '@/common/feedback'
import { openOrRefetchPage, type PageTarget } from './openOrRefetchPage'
import { waitForUser } from './user'
import { countUploads } from './upload'

export interface SubmitOptions<Data, Msg> {
  /** Says whether everything needed is there, and tells the user what isn't: `fields.check`. */
  check?: () => boolean
  /** Makes the request once the checks have passed, and makes another one for whoever has had to sign in. */
  call: () => Promise<Reply<Data, Msg>>
  /** Whether the server agreed, where another `code` than 1 says so, or its words do: `({ code }) => code === 2`. */
  isSuccess?: (reply: Reply<Data, Msg>) => boolean
  /** It keeps only a part of what stands in the form: who leaves the rest unsent is still asked first. */
  partial?: boolean
  /** Shows the loading indicator over the whole page meanwhile, with this title or the usual one. */
  loading?: boolean | string
  /** What to say without an answer, since it may be done all the same: where one can see whether it is. */
  noResponseMessage?: string
  /** The page that this names. It opens for whoever would rather look there than do the same again. */
  statusPage?: PageTarget
  /** What to say in place of the server's words when it refuses. */
  errorMessage?: string
  /** What to say when it worked; `true` takes the server's own words. */
  successMessage?: string | true
  /** What follows, once that could be read: `back`, `() => replace('pages/…')`. Without it the page stays. */
  next?: () => unknown
  /** What follows comes at once, and `done` is said there, so many ms later. */
  messageDelay?: number
  /** For how many ms `done` or a refusal can be read, if longer than usual. */
  successDuration?: number
  errorDuration?: number
}

const readingTime = 500
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** Where, and whose, a deed got no answer. That the next one is refused there may only mean that the first was done. */
const unsure = new Set<string>()

/** The deed that was refused last, and what takes away the words that said so. */
let lastRefusal: { deed: string; unsay: () => void } | undefined

/**
 * Does what the user asked for, once the page knows what it shows: checks, request, what to say, where to go. After a
 * refusal or without an answer the page stays and asks anew for what it loads with `show: true`: it may be done all the
 * same, or somebody was faster. A user who isn't signed in does so, and then it begins anew. What changes when it worked is
 * up to the page. Give the promise to an `ActionButton`, which is held meanwhile.
 *
 *     const save = () =>
 *       submit({
 *         check: fields.check,
 *         call: () => api.user.edit_address({ ...form }),
 *         done: '添加成功',
 *         next: back,
 *       })
 */
export async function submit<Data, Msg>(deed: SubmitOptions<Data, Msg>): Promise<Reply<Data, Msg> | undefined> {
  const {
    check,
    call,
    isSuccess,
    loading = false,
    noResponseMessage = '网络不太好，可能已经办好了',
    errorMessage,
    successMessage,
    next,
    messageDelay,
    successDuration,
  } = deed
  if (countUploads()) return void toast('照片还在上传，请稍等')
  const isStillHere = createPageCheck()
  const tapped = performance.now()
  if (!(await ensurePageLoaded()) || (check && !check())) return undefined
  const page = getTopPage()
  const { url, unsentFields = {} } = page ?? {}
  const place = `${url} ${storage.get('user_id')}`
  // Each tap makes a new function, but of the same words.
  const same = place + String(call)
  let answer: Reply<Data, Msg> | undefined
  let looksFirst = false
  async function send() {
    try {
      return (answer = await call())
    } catch (error) {
      if (error instanceof NoResponseError) unsure.add(place)
      looksFirst = error instanceof RepeatDeclinedError
      throw error
    }
  }

  const reply = await withErrorToast(send(), { isSuccess, loading, noResponseMessage, errorMessage })
  // Not signed in: log in, come back to the same page, submit again. A tab is rebuilt by the login, so there he taps again.
  if (answer && needsLogin(answer)) {
    if (!(await openLoginAndWait(page)) || getTopPage() !== page) return undefined
    // What it sends may name his shop, of which nothing is known since he signed in.
    if (!(await ensureLoaded(waitForUser()))) return undefined
    const done = await submit(deed)
    // What the page has asked for when he came back may not know of it.
    if (done && getTopPage() === page) refetchTopPage()
    return done
  }
  const doubt = answer && unsure.delete(place) ? '（刚才没有收到答复，可能那次已经办好了）' : ''
  if (!reply) {
    const readable = deed.errorDuration ?? (doubt && 4000)
    if (answer && readable) toast((errorMessage ?? getErrorMessage(answer)) + doubt, readable)
    if (answer) lastRefusal = { deed: same, unsay: getToastCloser() }
    if (looksFirst && deed.statusPage) await openOrRefetchPage(deed.statusPage)
    else refetchTopPage()
    return undefined
  }

  $emit('submitted', tapped)
  if (!deed.partial) for (const name in unsentFields) delete unsentFields[name]
  const words = successMessage === true ? String(reply.msg ?? '') : successMessage
  // Or a shop that reads below the paid sum why it was refused before would take the money twice.
  if (!words && lastRefusal?.deed === same) lastRefusal.unsay()
  if (words && messageDelay === undefined) {
    toastSuccess(words, successDuration)
    if (next) await pause(readingTime)
  }
  // Whoever has left the page in the meantime is not sent anywhere, but may look at what was loaded before the answer.
  if (isStillHere()) await next?.()
  else refetchTopPage()
  if (words && messageDelay !== undefined) setTimeout(() => toastSuccess(words, successDuration), messageDelay)
  return reply
}
