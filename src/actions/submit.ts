import { withErrorToast, RepeatDeclinedError, needsLogin, getErrorMessage, NoResponseError, type Reply } from '@/api'
import { storage } from '@/common/storage'
import { ensureLoaded, ensurePageLoaded, refetchTopPage, createPageCheck } from '@/runtime'
import { $emit } from '@/runtime/events'
import { openLoginAndWait } from '@/runtime/login'
import { getTopPage, type Page } from '@/runtime/stack'
import { getToastCloser, toast, toastSuccess } from '@/common/feedback'
import { openOrRefetchPage, type PageTarget } from './openOrRefetchPage'
import { waitForUser } from './user'
import { countUploads } from './upload'

export interface SubmitOptions<Data, Msg> {
  /** Validates the user's input. Returns false after telling the user what is wrong: `fields.check`. */
  check?: () => boolean
  /** Sends the request. Called after the checks, and once more if the user has to log in first. */
  call: () => Promise<Reply<Data, Msg>>
  /** Whether the reply means success. By default, it does if its `code` is 1. */
  isSuccess?: (reply: Reply<Data, Msg>) => boolean
  /** The request saves only a part of the form. Users who leave the page are still warned about unsaved input. */
  partial?: boolean
  /** Show the loading indicator during the request. A string replaces its usual text. */
  loading?: boolean | string
  /**
   * Message if there is no response. The request may still have been successful, so the message should say where the
   * user can check that.
   */
  noResponseMessage?: string
  /** The page named in `noResponseMessage`. Opens if the user prefers to check it before repeating a request. */
  statusPage?: PageTarget
  /** Message to show instead of the server's error message. `false` shows no message. */
  errorMessage?: string | false
  /** Message to show after success. Pass `true` to show the server's message. */
  successMessage?: string | true
  /** Called after success, once the user has had time to read the message: `back`. By default, the page stays open. */
  next?: () => unknown
  /** Call `next` immediately, and show the success message this many milliseconds later. */
  messageDelay?: number
  /** How long the success message stays visible, in milliseconds. */
  successDuration?: number
  /** How long the error message stays visible, in milliseconds. */
  errorDuration?: number
}

const readingTime = 500
const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/**
 * Pages on which a request got no response, with the user's id. If the server rejects the next request there, the
 * reason may be that the first one was successful.
 */
const pagesWithoutResponse = new Set<string>()

/** The action that the server rejected last, and a function that closes its error message. */
let lastRejection: { actionId: string; closeToast: () => void } | undefined

/**
 * Runs an action that the user has started: checks the input, sends the request, shows the result and opens the next
 * page. Pass the returned promise to an `ActionButton`, which ignores further taps until it resolves.
 *
 * Waits for the page's data first. If the user isn't logged in, opens the login page and submits again afterwards. If
 * the request fails, the page stays open and reloads its data, because the action may have been successful after all.
 *
 *     const save = () =>
 *       submit({
 *         check: fields.check,
 *         call: () => api.user.edit_address({ ...form }),
 *         successMessage: '添加成功',
 *         next: back,
 *       })
 */
export async function submit<Data, Msg>(options: SubmitOptions<Data, Msg>): Promise<Reply<Data, Msg> | undefined> {
  const {
    check,
    call,
    isSuccess,
    partial,
    loading = false,
    noResponseMessage = '网络不太好，操作可能已成功',
    statusPage,
    errorMessage,
    successMessage,
    next,
    messageDelay,
    successDuration,
    errorDuration,
  } = options
  if (countUploads()) {
    toast('照片还在上传，请稍等')
    return undefined
  }
  const isStillHere = createPageCheck()
  const startTime = performance.now()
  if (!(await ensurePageLoaded())) return undefined
  if (check && !check()) return undefined

  const page = getTopPage()
  const pageId = `${page?.url} ${storage.get('user_id')}`
  // Each tap creates a new function, so identify the action by the function's source code.
  const actionId = pageId + String(call)
  let receivedReply: Reply<Data, Msg> | undefined
  let wantsStatusPage = false
  async function sendRequest() {
    try {
      receivedReply = await call()
      return receivedReply
    } catch (error) {
      if (error instanceof NoResponseError) pagesWithoutResponse.add(pageId)
      wantsStatusPage = error instanceof RepeatDeclinedError
      throw error
    }
  }

  const successReply = await withErrorToast(sendRequest(), { isSuccess, loading, noResponseMessage, errorMessage })
  if (receivedReply && needsLogin(receivedReply)) return submitAfterLogin(options, page)

  const mayBeDone = receivedReply !== undefined && pagesWithoutResponse.delete(pageId)
  if (!successReply) {
    if (receivedReply) {
      const hint = mayBeDone ? '（上次操作可能已成功）' : ''
      const duration = errorDuration ?? (mayBeDone ? 4000 : undefined)
      // `withErrorToast` has shown the message already, but without the hint and for the usual time.
      const message = errorMessage === false ? '' : (errorMessage ?? getErrorMessage(receivedReply))
      if (duration) toast(message + hint, duration)
      lastRejection = { actionId, closeToast: getToastCloser() }
    }
    if (wantsStatusPage && statusPage) await openOrRefetchPage(statusPage)
    else refetchTopPage()
    return undefined
  }

  $emit('submitted', startTime)
  if (!partial) clearUnsentFields(page)
  const message = successMessage === true ? String(successReply.msg ?? '') : successMessage
  // Close the error message of an earlier attempt. Otherwise, a merchant could read it below the paid amount and take
  // the money twice.
  if (!message && lastRejection?.actionId === actionId) lastRejection.closeToast()
  if (message && messageDelay === undefined) {
    toastSuccess(message, successDuration)
    if (next) await sleep(readingTime)
  }
  // Don't send users to the next page if they have left this one. Reload the page they see instead, since it may have
  // loaded before the action was complete.
  if (isStillHere()) await next?.()
  else refetchTopPage()
  if (message && messageDelay !== undefined) setTimeout(() => toastSuccess(message, successDuration), messageDelay)
  return successReply
}

async function submitAfterLogin<Data, Msg>(options: SubmitOptions<Data, Msg>, page?: Page) {
  const isLoggedIn = await openLoginAndWait(page)
  // Tabs are recreated after a login. The user has to tap again there.
  if (!isLoggedIn || getTopPage() !== page) return undefined
  // The request may contain the id of the user's shop, which has to load after the login.
  if (!(await ensureLoaded(waitForUser()))) return undefined
  const reply = await submit(options)
  // The page has reloaded its data after the login, but maybe before the action was complete.
  if (reply && getTopPage() === page) refetchTopPage()
  return reply
}

/** Marks the input of a page as sent, so that users aren't warned when they leave the page. */
function clearUnsentFields(page?: Page) {
  const unsentFields = page?.unsentFields ?? {}
  for (const name in unsentFields) delete unsentFields[name]
}
