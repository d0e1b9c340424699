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
import { createStaleDataRefresher } from '@/api/staleData'
import { isLikelySuccess, retryOnce } from '@/api/withErrorToast'
import { trackMissingData } from '@/common/failedRequests'
import { toast } from '@/common/feedback'
import { blockTapsWhileContentMoves } from '@/common/overlays'
import { onBeforeSubmit, onPullDownRefresh, onRefetch, onShow } from '@/runtime'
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
   * Lets the user continue with this data after a server error. Set this for forms whose record may not exist yet: the
   * server returns the same error for a missing record as when it is busy.
   */
  fallback?: NoInfer<Shown>
}

type EmptyValue = '' | null | undefined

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
  request: () => Promise<Reply<Data>>,
  options: RecordOptions<Data, Shown> = {},
) {
  const { optional, fallback, refreshIfStale = options.reloadOnShow } = options
  const { transform = (replyData: unknown) => replyData as Shown } = options
  const data = shallowRef<Shown>()
  let latestLoadId = 0
  let latestLoad: Promise<void>
  /** Whether the user was logged in when `data` was loaded. The server may send less data to guests. */
  let wasLoggedIn = false

  const isSuccess = (reply: Reply<Data>) => findLoadError(reply, options) === undefined

  /** With `isSilent`, errors don't appear as a toast. Used after actions, which show a message of their own. */
  const load = (isSilent = false) => (latestLoad = runRequest(isSilent))

  /** Returns the data to show for a successful reply. Throws a `NoResponseError` if the reply contains invalid data. */
  const getShownData = (reply: Reply<Data>) => validateRecord(transform(validateRecord(reply.data)))

  async function runRequest(isSilent: boolean): Promise<void> {
    const requestTime = performance.now()
    const loadId = ++latestLoadId
    const previousData = data.value
    const isDataVisible = Boolean(previousData) && wasLoggedIn === store.login
    const hasFailedTwice = Boolean(source.errorMessage) && !source.needsLogin
    source.isUpToDate = false
    setDataMissing(false)
    Object.assign(source, { loading: true, failed: false, errorMessage: '', needsLogin: false })
    try {
      // An error may only mean that the server is busy. Retry once if the page has nothing to show yet.
      const reply = await (isDataVisible || hasFailedTwice ? request() : retryOnce(request, isSuccess))
      if (loadId !== latestLoadId) return
      // If the page has changed the data during the request, the reply may be older than the change, so load again.
      const hasPageChangedData = data.value !== previousData && data.value !== toRaw(reply.data)
      if (hasPageChangedData) return await load(isSilent)
      const errorMessage = findLoadError(reply, options)
      source.needsLogin = errorMessage !== undefined && needsLogin(reply)
      if (errorMessage === undefined) {
        data.value = getShownData(reply)
        source.isUpToDate = true
        wasLoggedIn = store.login
      } else if (!data.value) {
        source.errorMessage = errorMessage || getErrorMessage(reply)
      } else if (!isSilent) {
        toast(errorMessage)
      }
    } catch (error) {
      if (loadId !== latestLoadId) return
      source.failed = true
      setDataMissing(!data.value)
      if (!(error instanceof AbortedError)) console.error(error)
      // If there is no data, a toast isn't needed, because the page shows the error in place of the data.
      else if (data.value && !isSilent) toastIfNoResponse(error)
    } finally {
      if (loadId === latestLoadId) source.loading = false
      void scheduleRefresh(requestTime)
    }
  }

  /**
   * Loads the data again in the background, without a loading indicator or messages. Ignores the reply if it contains
   * nothing new, or if the page has loaded or changed the data in the meantime. Returns false if the request has
   * failed.
   */
  async function refreshInBackground() {
    const isRefreshNeeded = refreshIfStale || !data.value
    if (!isRefreshNeeded || source.loading) return undefined
    const requestTime = performance.now()
    const loadId = latestLoadId
    const previousData = data.value
    try {
      const reply = await request()
      const isOutdated = loadId !== latestLoadId || data.value !== previousData
      if (isOutdated) return undefined
      if (!isSuccess(reply)) return false
      const newData = getShownData(reply)
      if (JSON.stringify(newData) !== JSON.stringify(previousData)) {
        // The new data may move the page's content, so ignore a tap that could hit the wrong button.
        blockTapsWhileContentMoves()
        data.value = newData
      }
      source.isUpToDate = true
      wasLoggedIn = store.login
      setDataMissing(false)
      Object.assign(source, { failed: false, errorMessage: '', needsLogin: false })
    } catch (error) {
      if (!(error instanceof AbortedError)) console.error(error)
      return false
    }
    void scheduleRefresh(requestTime)
    return true
  }
  const scheduleRefresh = createStaleDataRefresher(refreshInBackground)

  async function waitForLatestLoad() {
    while (source.loading) await latestLoad
  }

  /** Waits until the current request has finished. If it has failed, sends one more request and waits for that, too. */
  async function waitUntilLoaded() {
    await waitForLatestLoad()
    // If the user isn't logged in, another request won't help. The action itself opens the login page.
    if (source.isUpToDate || source.needsLogin) return
    void load(true)
    await waitForLatestLoad()
  }

  async function waitBeforeSubmit() {
    const isOptional = typeof optional === 'function' ? optional() : optional
    if (isOptional) return
    await waitUntilLoaded()
    // Stop the action only if there was no response. An error reply may just mean that the user has no record yet.
    if (source.failed) throw new NoResponseError('the data of the page is missing')
  }

  /** The first request. Only set while the page opens, so that its first 'show' event doesn't send a second request. */
  let firstLoad: Promise<void> | undefined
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
    checkForChanges: () => scheduleRefresh(performance.now()),
    /** Shows the `fallback` data instead of the error message. */
    continueWithFallback: fallback && showFallback,
  })
  reloadAfterLogin(() => source.needsLogin || Boolean(source.errorMessage), load)
  onPullDownRefresh(reload)
  onBeforeSubmit(waitBeforeSubmit)
  if (options.reloadOnShow) {
    onShow(reload)
    onRefetch(() => load(true))
    reloadAfterSubmit(source, () => load(true))
  }
  firstLoad = load()
  queueMicrotask(() => (firstLoad = undefined))
  return source
}
