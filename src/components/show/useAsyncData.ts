import { onScopeDispose, reactive, shallowRef, toRaw, watch } from 'vue'
import {
  isLoginExpired,
  needsLogin,
  AbortedError,
  validateRecord,
  getErrorMessage,
  toastIfNoResponse,
  NoResponseError,
  type Reply,
} from '@/api/request'
import { createStaleDataRefresher, waitUntilServerIsUpToDate } from '@/api/staleData'
import { isLikelySuccess, retryOnce } from '@/api/withErrorToast'
import { noResponseMessage } from '@/common/errors'
import { trackMissingData } from '@/common/failedRequests'
import { toast } from '@/common/feedback'
import { blockTaps } from '@/common/overlays'
import { onBeforePayment, onBeforeSubmit, onPullDownRefresh, onRefetch, onShow } from '@/runtime'
import { $on } from '@/runtime/events'
import { store } from '@/store'

/** Options of both `useAsyncData` and `usePagedList`. */
export interface LoadOptions {
  /** Load the data again whenever the user returns to the page, and after an action has failed. */
  reloadOnShow?: boolean
  /** Accept every reply that contains data, for API methods that don't always return code 1. */
  acceptAnySuccessCode?: boolean
  /**
   * Message to show instead of the server's error message, or `false` to show no toast. If the page has no data to
   * show, `false` has no effect: the server's message appears in place of the data.
   */
  errorMessage?: string | false
}

/**
 * How much of a request the user sees:
 *
 * - `normal`: The page shows that it is loading. If there is an error, the page shows the message, or a toast.
 * - `silent`: Like `normal`, but without a toast, because an action has just shown a message of its own.
 * - `background`: Nothing, except for the new data. If there is an error, the page stays as it is.
 */
export type LoadMode = 'normal' | 'silent' | 'background'

interface RecordOptions<Data, Shown> extends LoadOptions {
  /** Converts the data of a reply to the data that the page shows: `(data) => data?.list`. */
  transform?: (data: Data) => Shown
  /**
   * Let `submit` send the user's actions even if this data hasn't loaded. By default, `submit` waits for the data.
   * Pass a function if this depends on the user's input.
   */
  optional?: boolean | (() => boolean)
  /**
   * Load the data again in the background if it was loaded right after a change, because it may then be stale. By
   * default, this only applies to data with `reloadOnShow`. Some pages without `reloadOnShow` fill in their form
   * whenever the data loads, and would overwrite the user's input.
   */
  refreshIfStale?: boolean
  /**
   * Load the data again right before a payment, because a changed price must stop the payment. By default, this applies
   * to data with `reloadOnShow`. Data for which `optional` returns true isn't loaded again. Pass `false` for data that
   * doesn't belong to the order. Otherwise, nobody could pay while the server refuses to send this data.
   */
  reloadBeforePayment?: boolean
  /**
   * Lets the user continue with this data after a server error. Set this for forms whose record may not exist yet: the
   * server returns the same error for a missing record as when it is busy.
   */
  fallback?: NoInfer<Shown>
}

type EmptyValue = '' | null | undefined

const noError = { failed: false, errorMessage: '', needsLogin: false }

/**
 * Returns the error message for a reply, or undefined if the request succeeded. Returns an empty string if no
 * message should be shown.
 */
export function findLoadError(reply: Reply<unknown>, { acceptAnySuccessCode, errorMessage }: LoadOptions) {
  const isSuccess = acceptAnySuccessCode ? isLikelySuccess(reply) : reply.code === 1
  if (isSuccess) return undefined
  // Always tell users that their login has expired. Otherwise, they would think that they have no data.
  if (errorMessage === undefined || isLoginExpired(reply)) return getErrorMessage(reply)
  return errorMessage === false ? '' : errorMessage
}

declare module '@/runtime/events' {
  interface AppEvents {
    /** An action was successful. The value is the time of the user's tap, as returned by `performance.now()`. */
    submitted: number
  }
}

/**
 * Calls `reload` after a successful action if the data was loading at the same time, because the server may have sent
 * the data before it saved the user's change.
 */
export function reloadAfterSubmit(source: { loading: boolean }, reload: () => unknown) {
  let lastLoadTime = -1
  // Runs when a request starts and when it ends.
  watch(
    () => source.loading,
    () => (lastLoadTime = performance.now()),
    { flush: 'sync' },
  )
  function onSubmitted(tapTime: number) {
    const mayBeOutdated = source.loading || lastLoadTime >= tapTime
    if (mayBeOutdated) void reload()
  }
  onScopeDispose($on('submitted', onSubmitted), true)
}

/**
 * Calls `reload` after a login to the app or to the talent portal, if the server refused to send the data before the
 * login.
 */
export function reloadAfterLogin(wasRefused: () => boolean, reload: () => unknown) {
  function reloadIfRefused() {
    if (wasRefused()) void reload()
  }
  watch(
    () => store.login,
    (isLoggedIn) => {
      if (isLoggedIn) reloadIfRefused()
    },
  )
  onScopeDispose($on('portalSignedIn', reloadIfRefused), true)
}

/**
 * Loads the data of a page immediately, and again after a pull-down gesture. Show the data with `AsyncContent`, which
 * also shows a skeleton, error messages and a retry button:
 *
 *     const order = useAsyncData(() => loadOrder(id), { reloadOnShow: true })
 *     <AsyncContent v-slot="{ data }" :source="order">{{ data.order_no }}</AsyncContent>
 *
 * During a reload, the page keeps showing the old data. Actions on the page wait for the data, unless it is `optional`.
 */
export function useAsyncData<Data extends EmptyValue | object, Shown extends EmptyValue | object = Data>(
  request: (options: { isInBackground: boolean }) => Promise<Reply<Data>>,
  options: RecordOptions<Data, Shown> = {},
) {
  const { optional, fallback, reloadOnShow = false, reloadBeforePayment = reloadOnShow } = options
  const { transform = (replyData: unknown) => replyData as Shown } = options
  const data = shallowRef<Shown>()
  let latestLoadId = 0
  let latestLoad: ReturnType<typeof runRequest>
  /** Whether the user was logged in when `data` was loaded. The server may send less data to guests. */
  let wasLoggedIn = false

  const isSuccess = (reply: Reply<Data>) => findLoadError(reply, options) === undefined

  /**
   * Loads the data. Returns the error message, or undefined on success. Retries after an error reply if the page has
   * nothing to show yet, or if `mustRetry` is set.
   */
  const load = (mode: LoadMode = 'normal', { mustRetry = false } = {}) => (latestLoad = runRequest(mode, mustRetry))

  async function runRequest(mode: LoadMode, mustRetry: boolean): Promise<string | undefined> {
    const requestTime = performance.now()
    const loadId = ++latestLoadId
    const previousData = data.value
    const isInBackground = mode === 'background'
    const sendRequest = () => request({ isInBackground })
    // Retry after an error reply, because the server may just have been busy.
    const hasFailedTwice = Boolean(source.errorMessage) && !source.needsLogin
    const isDataVisible = Boolean(previousData) && wasLoggedIn === store.login
    const canRetry = mustRetry || (!isInBackground && !isDataVisible && !hasFailedTwice)
    if (!isInBackground) {
      setDataMissing(false)
      Object.assign(source, { ...noError, loading: true, isUpToDate: false })
    }
    try {
      const reply = await (canRetry ? retryOnce(sendRequest, isSuccess) : sendRequest())
      if (loadId !== latestLoadId) return await latestLoad
      const hasPageChangedData = data.value !== previousData && data.value !== toRaw(reply.data)
      if (hasPageChangedData) {
        // The reply may be older than the change.
        return isInBackground ? undefined : await load(mode)
      }
      if (isSuccess(reply)) {
        showData(reply, isInBackground)
        return undefined
      }
      if (!isInBackground) showErrorReply(reply, mode)
      return getErrorMessage(reply)
    } catch (error) {
      if (loadId !== latestLoadId) return await latestLoad
      if (!(error instanceof AbortedError)) console.error(error)
      if (!isInBackground) {
        source.failed = true
        setDataMissing(!data.value)
        // If there is no data, a toast isn't needed, because the page shows the error in place of the data.
        if (data.value && mode !== 'silent') toastIfNoResponse(error)
      }
      return noResponseMessage
    } finally {
      if (loadId === latestLoadId) source.loading = false
      void refreshIfStale(requestTime)
    }
  }

  /** Shows the data of a successful reply. Throws a `NoResponseError` if the reply contains invalid data. */
  function showData(reply: Reply<Data>, isInBackground: boolean) {
    const newData = validateRecord(transform(validateRecord(reply.data)))
    const isUnchanged = isInBackground && JSON.stringify(newData) === JSON.stringify(data.value)
    if (!isUnchanged) data.value = newData
    // The new data may move the page's content, so ignore a tap that could hit the wrong button.
    if (isInBackground && !isUnchanged) blockTaps()
    wasLoggedIn = store.login
    setDataMissing(false)
    Object.assign(source, { ...noError, isUpToDate: true })
  }

  /** Shows the server's error message in place of the data, or as a toast if there is older data. */
  function showErrorReply(reply: Reply<Data>, mode: LoadMode) {
    source.needsLogin = needsLogin(reply)
    const message = findLoadError(reply, options) ?? ''
    if (!data.value) source.errorMessage = message || getErrorMessage(reply)
    else if (mode !== 'silent') toast(message)
  }

  const refreshIfStale = createStaleDataRefresher(async () => {
    const isRefreshNeeded = (options.refreshIfStale ?? reloadOnShow) || !data.value
    if (!isRefreshNeeded || source.loading) return true
    return (await load('background')) === undefined
  })

  /** Waits until the current request has finished. If it has failed, sends one more request and waits for that, too. */
  async function waitUntilLoaded() {
    if (source.loading) await latestLoad
    // If the user isn't logged in, another request won't help. The action itself opens the login page.
    if (!source.isUpToDate && !source.needsLogin) await load('silent')
  }

  const isOptional = () => (typeof optional === 'function' ? optional() : optional)

  async function waitBeforeSubmit() {
    if (isOptional()) return
    await waitUntilLoaded()
    // Stop the action only if there was no response. An error reply may just mean that the user has no record yet.
    if (source.failed) throw new NoResponseError('the data of the page is missing')
  }

  /** Loads the data again before a payment. Stops the payment if this fails, because the price may have changed. */
  async function reloadForPayment() {
    /**
     * Returns whether the user sees this data as part of the order, which can't be true before it has loaded. The answer
     * may change during the reload, because `optional` may depend on the login.
     */
    const isPartOfOrder = () => data.value !== undefined && !isOptional()
    if (!isPartOfOrder()) return
    await waitUntilServerIsUpToDate()
    if (source.loading) await latestLoad
    const errorMessage = await load('background', { mustRetry: true })
    // Ignore the error of data that is no longer part of the order, such as coupons after the login has expired.
    if (errorMessage === undefined || !isPartOfOrder()) return
    toast(errorMessage)
    throw new AbortedError()
  }

  /** The first request. Only set while the page opens, so that its first 'show' event doesn't send a second request. */
  let firstLoad: ReturnType<typeof load> | undefined
  const reload = () => firstLoad ?? load()
  const setDataMissing = trackMissingData(reload)

  function showFallback() {
    source.isUpToDate = true
    Object.assign(source, { data: fallback, errorMessage: '' })
  }

  const source = reactive({
    data,
    loading: true,
    /** Whether the latest request succeeded, which means that `data` is up to date. */
    isUpToDate: false,
    /** There was no response to the latest request. */
    failed: false,
    /** The server's error message, if there is no data to show. */
    errorMessage: '',
    /** The server only sends this data to users who are logged in. */
    needsLogin: false,
    reload,
    waitUntilLoaded,
    /**
     * Loads the data again in the background as soon as the server's replies contain all changes. Call this after the
     * page has changed `data` itself, because the data may also have changed on another phone.
     */
    refreshIfStale: () => refreshIfStale(performance.now()),
    /** Shows the `fallback` data instead of the error message. */
    continueWithFallback: fallback && showFallback,
  })
  reloadAfterLogin(() => source.needsLogin || Boolean(source.errorMessage), load)
  onPullDownRefresh(reload)
  onBeforeSubmit(waitBeforeSubmit)
  if (reloadBeforePayment) onBeforePayment(reloadForPayment)
  if (reloadOnShow) {
    onShow(reload)
    onRefetch(() => load('silent'))
    reloadAfterSubmit(source, () => load('silent'))
  }
  firstLoad = load()
  queueMicrotask(() => (firstLoad = undefined))
  return source
}
