import { withErrorToast, RepeatDeclinedError, needsLogin, getErrorMessage, NoResponseError, type Reply } from '@/api'
import { createToastCloser, toast, toastSuccess } from '@/common/feedback'
import { storage } from '@/common/storage'
import { ensureLoaded, ensurePageLoaded, refetchTopPage, createPageCheck } from '@/runtime'
import { callWhenPageIsVisibleOrClosed } from '@/runtime/callWhenPageIsVisibleOrClosed'
import { markInputSent } from '@/runtime/confirmLeave'
import { $emit } from '@/runtime/events'
import { openLoginAndWait } from '@/runtime/login'
import { getTopPage, type Page } from '@/runtime/stack'
import { openOrRefetchPage, type PageTarget } from './openOrRefetchPage'
import { countRunningUploads } from './upload'
import { waitForUser } from './user'

export interface SubmitOptions<Data, Msg> {
  /** Validates the user's input. If it's invalid, tells the user why and returns false: `fields.check`. */
  check?: () => boolean
  /** Sends the request. Called again after the login if the user has to log in first. */
  call: () => Promise<Reply<Data, Msg>>
  /** Returns whether the request succeeded. By default, a `code` of 1 means success. */
  isSuccess?: (reply: Reply<Data, Msg>) => boolean
  /** Set this if the request saves only a part of the form. Users are then still warned about unsaved input. */
  partial?: boolean
  /** Show the loading indicator during the request. Pass a string to change its text. */
  loading?: boolean | string
  /**
   * Message if there is no response. It should say where the user can check whether the request has succeeded after
   * all.
   */
  noResponseMessage?: string
  /** Page where the user can check the result. Opens if the user decides to check instead of resending the request. */
  statusPage?: PageTarget
  /** Message to show instead of the server's error message. Pass `false` to show no message. */
  errorMessage?: string | false
  /** Message to show after success. Pass `true` to show the server's message. */
  successMessage?: string | true
  /**
   * Called after success, once the user has had time to read the message. Pass `back` to close the page. By default,
   * the page stays open. If the user has opened another page in the meantime, `next` is called when the user returns.
   * `next` usually closes the form, so the user can't submit the form again.
   */
  next?: () => unknown
  /** Don't call `next` if the user has left the page during the request. */
  cancelNextOnLeave?: boolean
  /** Send the request even while photos are uploading. Set this if the request contains no photos. */
  ignoreUploads?: boolean
  /** Call `next` immediately after success, and show the message this many milliseconds later. */
  messageDelay?: number
  /** How long the success message stays visible, in milliseconds. */
  successDuration?: number
  /** How long the error message stays visible, in milliseconds. */
  errorDuration?: number
}

/** How long the success message is shown before the next page opens, in milliseconds. */
const readingTime = 500
const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/**
 * Pages where a request got no response. If the server rejects the next request from such a page, the reason may be
 * that the first request has succeeded. Each entry consists of the page's URL and the user's id.
 */
const pagesWithoutResponse = new Set<string>()

/** The last action that the server rejected, with a function that closes its error message. */
let lastRejection: { actionId: string; closeToast: () => void } | undefined

/**
 * Runs an action that the user has started: checks the input, sends the request, shows the result and opens the next
 * page. Pass the returned promise to an `ActionButton`, which ignores further taps until it resolves.
 *
 * Waits for the page's data first. If the user isn't logged in, opens the login page and resubmits after the login. If
 * the request fails, the page stays open and reloads its data, because the action may have succeeded after all.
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
    noResponseMessage = '网络不太好，操作可能已成功，请确认后再重试',
    statusPage,
    errorMessage,
    ignoreUploads,
  } = options
  if (!ignoreUploads && countRunningUploads()) {
    toast('照片还在上传，请稍等')
    return undefined
  }
  const isStillHere = createPageCheck()
  const startTime = performance.now()
  if (!(await ensurePageLoaded())) return undefined
  if (check && !check()) return undefined

  const page = getTopPage()
  const urlAndUserId = `${page?.url} ${storage.get('user_id')}`
  // `call` is a new function for each tap, so identify the action by the function's source code.
  const action = { id: urlAndUserId + String(call), page, isStillHere }
  let receivedReply: Reply<Data, Msg> | undefined
  let wantsStatusPage = false
  async function sendRequest() {
    try {
      receivedReply = await call()
      return receivedReply
    } catch (error) {
      if (error instanceof NoResponseError) pagesWithoutResponse.add(urlAndUserId)
      wantsStatusPage = error instanceof RepeatDeclinedError
      throw error
    }
  }

  const successReply = await withErrorToast(sendRequest(), { isSuccess, loading, noResponseMessage, errorMessage })
  if (receivedReply && needsLogin(receivedReply)) return logInAndResubmit(options, page)

  const mayBeDone = receivedReply !== undefined && pagesWithoutResponse.delete(urlAndUserId)
  if (successReply) {
    $emit('submitted', startTime)
    if (!partial) markInputSent(page)
    await showSuccessAndContinue(successReply, options, action)
    return successReply
  }

  if (receivedReply) showErrorMessageLonger(receivedReply, options, { actionId: action.id, mayBeDone })
  if (wantsStatusPage && statusPage) {
    await openOrRefetchPage(statusPage)
    return undefined
  }
  // The user wants to check the result, but this action has no status page. Say where else the user can check it.
  if (wantsStatusPage) toast(options.noResponseMessage ?? '已刷新，请确认操作是否成功')
  refetchTopPage()
  return undefined
}

/**
 * Keeps the error message of a rejected action visible for longer if `errorDuration` is set, or if an earlier attempt
 * may have succeeded. In the latter case, also adds a hint. `withErrorToast` has already shown the message.
 */
function showErrorMessageLonger<Data, Msg>(
  reply: Reply<Data, Msg>,
  { errorMessage, errorDuration }: SubmitOptions<Data, Msg>,
  { actionId, mayBeDone }: { actionId: string; mayBeDone: boolean },
) {
  const hint = mayBeDone ? '（上次操作可能已成功）' : ''
  const duration = errorDuration ?? (mayBeDone ? 4000 : undefined)
  const message = errorMessage === false ? '' : (errorMessage ?? getErrorMessage(reply))
  if (duration) toast(message + hint, duration)
  lastRejection = { actionId, closeToast: createToastCloser() }
}

interface SubmittedAction {
  id: string
  /** The page where the user started the action. */
  page?: Page
  isStillHere: () => boolean
}

/** Shows the success message of an action, and then calls `next`. If `messageDelay` is set, calls `next` first. */
async function showSuccessAndContinue<Data, Msg>(
  reply: Reply<Data, Msg>,
  options: SubmitOptions<Data, Msg>,
  action: SubmittedAction,
) {
  const { successMessage, successDuration, messageDelay, next } = options
  const message = successMessage === true ? String(reply.msg ?? '') : successMessage
  if (!message) {
    // Close the error message of an earlier attempt. Otherwise, a merchant could still see it after a successful
    // payment and charge the customer again.
    if (lastRejection?.actionId === action.id) lastRejection.closeToast()
    await callNextWhenPageIsVisible(options, action)
  } else if (messageDelay === undefined) {
    toastSuccess(message, successDuration)
    if (next) await sleep(readingTime)
    await callNextWhenPageIsVisible(options, action)
  } else {
    await callNextWhenPageIsVisible(options, action)
    setTimeout(() => toastSuccess(message, successDuration), messageDelay)
  }
}

/**
 * Calls `next` immediately if the user is still on the page. Otherwise, calls `next` when the user returns to the page.
 */
async function callNextWhenPageIsVisible<Data, Msg>(
  { next, cancelNextOnLeave }: SubmitOptions<Data, Msg>,
  { page, isStillHere }: SubmittedAction,
) {
  if (isStillHere()) {
    await next?.()
    return
  }
  // The page that the user has opened may have loaded its data before the action was complete, so reload the data.
  refetchTopPage()
  if (next && !cancelNextOnLeave) callWhenPageIsVisibleOrClosed(page?.id, (isBack) => isBack && next())
}

/** Opens the login page after the server has rejected an action, and resubmits the action after the login. */
async function logInAndResubmit<Data, Msg>(options: SubmitOptions<Data, Msg>, page?: Page) {
  const isLoggedIn = await openLoginAndWait(page)
  // A login recreates all tabs. If the user was on a tab, the original page no longer exists, and the user has to
  // submit again.
  const isSamePage = getTopPage() === page
  if (!isLoggedIn || !isSamePage) return undefined
  // Wait for the user's data, because the request may contain the id of the user's shop.
  const isUserLoaded = await ensureLoaded(waitForUser())
  if (!isUserLoaded) return undefined
  const reply = await submit(options)
  // The page may have reloaded its data after the login but before the action was complete, so reload it again.
  if (reply && getTopPage() === page) refetchTopPage()
  return reply
}
