import { computed, reactive, shallowRef, watch, type Ref } from 'vue'
import { needsLogin, AbortedError, getErrorMessage, toastIfNoResponse, type Reply } from '@/api/request'
import { createStaleDataRefresher, mayReplyBeStale, waitUntilServerIsUpToDate } from '@/api/staleData'
import { retryOnce } from '@/api/withErrorToast'
import { arrayOrEmpty } from '@/common/coerce'
import { trackMissingData } from '@/common/failedRequests'
import { toast } from '@/common/feedback'
import { blockTaps } from '@/common/overlays'
import { withLoading } from '@/common/withLoading'
import { onPullDownRefresh, onReachBottom, onRefetch, onReturn } from '@/runtime'
import { createPageCheck } from '@/runtime/stack'
import {
  reloadAfterLogin,
  findLoadError,
  reloadAfterSubmit,
  type LoadMode,
  type LoadOptions,
} from '../show/useAsyncData'
import { hasRecentUserInput } from './latestInput'

/** The type of the rows in a reply. Usually, the reply's `data` is an array of rows or an object with a `list`. */
type RowOf<Data> = Data extends readonly (infer Row)[] | { list?: readonly (infer Row)[] | null }
  ? NonNullable<Row>
  : never

/** The type of a reply's data after removing empty values: neither the data nor any of its items can be null. */
export type WithoutEmptyItems<Data> = Data extends readonly (infer Row)[] ? NonNullable<Row>[] : NonNullable<Data>

interface Options<Data, Row> extends LoadOptions {
  /** Number of rows per page. The list ends at a page with fewer rows, or by default at an empty page. */
  pageSize?: number
  /** The server returns all rows in one reply. */
  singlePage?: boolean
  /** End the list at a page without new rows, for API methods that repeat old rows after the last page. */
  stopOnDuplicates?: boolean
  /** Returns the rows from a reply's data. By default, the data must be an array of rows or an object with a `list`. */
  getRows?: (data: WithoutEmptyItems<Data>) => readonly (Row | null | undefined)[] | null | undefined
  /** Returns whether the list is visible. While it is hidden, scrolling and pull-down gestures load no rows. */
  isActive?: () => boolean
  /** Load nothing until `restart` is called, for example because the user has to enter a search text first. */
  manual?: boolean
  /** Returns whether the page shows a row. If all rows of a reply are hidden, the next rows load immediately. */
  isVisible?: (row: Row) => boolean
  /** Load more rows only when the user taps a button, not when the user nears the end of the page. */
  loadMoreButton?: boolean
}

/** The reason why the list requests a page. */
export interface PageRequest {
  /** The list reloads a page that it already contains. */
  isReload: boolean
  /** The user has pulled down the list. */
  isPullDown: boolean
}

interface LoadPagesOptions extends Partial<PageRequest> {
  mode?: LoadMode
}

/** Returns the rows from a server value, which should be an array. Leaves out all items that aren't objects. */
const getValidRows = <Row>(value: unknown) => arrayOrEmpty<Row>(value).filter((row) => typeof row === 'object')

export const getRowId = (row: object) => (row as { id?: unknown }).id

/** Returns a unique key for a row: its id, or the row itself if it has no id. */
const getRowKey = (row: object) => getRowId(row) ?? row

/**
 * Loads a list page by page: the first page immediately, and the next one whenever the user nears the end. A pull-down
 * gesture loads the list again. Show the list with `PagedList`:
 *
 *     const list = usePagedList((page) => api.user.getNewsList({ page, type }), { pageSize: 15 })
 *
 * Call `list.restart()` after changing the request's parameters, and `list.reload()` after changing rows on the server.
 * `list.data` contains the latest reply, for example if the server returns totals together with the rows. `restart`
 * clears it, because the totals may depend on the request's parameters. `list.latestData` stays available until the
 * next reply arrives. Use it for data that is the same for all tabs and searches, such as the user's points.
 */
export function usePagedList<Data, Row extends object = RowOf<Data>>(
  requestPage: ((page: number, request: PageRequest) => Promise<Reply<Data>>) & { keywords?: Ref<unknown> },
  options: Options<Data, Row> = {},
) {
  const { pageSize, singlePage, stopOnDuplicates, getRows, isActive = () => true, isVisible, loadMoreButton } = options
  const rows = shallowRef<Row[]>([])
  const data = shallowRef<Data>()
  const latestData = shallowRef<Data>()
  const state = reactive({
    loading: false,
    isInBackground: false,
    /** Whether the previous reply contained no rows, and the user has changed nothing since. */
    isProbablyEmpty: false,
    ended: false,
    failed: false,
    errorMessage: '',
    needsLogin: false,
  })
  /** Whether the list is loading because the user has searched or filtered it. */
  let isSearching = false
  const finishedSearchCount = shallowRef(0)
  let loadedPageCount = 0
  let lastRequestedPage = 0
  /** Number of rows per page. Without a `pageSize`, this is the size of the largest page so far. */
  let fullPageSize = pageSize || 1
  /** Number of rows removed since the last page loaded. On the server, all later rows have moved up by this number. */
  let removedSinceLoad = 0
  /** Total number of removed rows. If it grows during a reload, the reply may still contain a removed row. */
  let totalRemoved = 0
  /** Incremented whenever the list loads its first page, so that replies to earlier requests can be ignored. */
  let startCount = 0
  /**
   * Whether the user is waiting for more rows at the end of the list. This must be stored, because `onReachBottom`
   * isn't called again until the list has grown.
   */
  let isUserAtEnd = false
  /** Whether the user has reached the end of the page while another list was visible there. */
  let isAtEndOfOtherList = false
  /** Whether the rows are from the latest request for the first page. False while the list reloads. */
  let isUpToDate = false
  /** Whether any rows were loaded so soon after a change that the server may have returned stale data. */
  let isStale = false
  /** Time at which the latest request was sent. Undefined unless its reply has shown that the list is empty. */
  let emptyListRequestTime: number | undefined
  /** Keys of the removed rows. Stale replies may still contain these rows. */
  const removedKeys = new Set<unknown>()
  let retry: () => unknown = () => {}
  const setDataMissing = trackMissingData(() => retry())

  function extractRows(replyData: Data): Row[] {
    const content = Array.isArray(replyData) ? getValidRows(replyData) : replyData
    // If there are no rows, the server may send any empty value, such as `{}` or `''`.
    if (!content || typeof content !== 'object' || !Object.keys(content).length) return []
    if (getRows) return getValidRows(getRows(content as WithoutEmptyItems<Data>))
    return getValidRows(Array.isArray(content) ? content : (content as { list?: unknown }).list)
  }

  const isSuccess = (reply: Reply<Data>) => findLoadError(reply, options) === undefined

  /** The latest request for the first page. */
  let latestReload: Promise<void> | undefined

  /**
   * Loads one or more pages. If the list reloads its first page before the reply arrives, it ignores the outdated reply,
   * and the returned promise also waits for the reload.
   */
  function load(...params: Parameters<typeof loadPages>) {
    const loading = loadPages(...params)
    const [firstPage] = params
    if (firstPage === 1) latestReload = loading
    return loading
  }

  async function loadPages(firstPage: number, lastPage = firstPage, loadOptions: LoadPagesOptions = {}): Promise<void> {
    const { mode = 'normal', isReload = false, isPullDown = false } = loadOptions
    const isInBackground = mode === 'background'
    const requestTime = performance.now()
    if (firstPage === 1) {
      startCount++
      isUpToDate = false
    }
    const currentStart = startCount
    const removedBeforeLoad = removedSinceLoad
    const totalRemovedBefore = totalRemoved
    lastRequestedPage = lastPage
    setDataMissing(false)
    // If the user has changed something since the empty reply, there may now be a row.
    const isProbablyEmpty = emptyListRequestTime !== undefined && !mayReplyBeStale(emptyListRequestTime)
    const noError = { failed: false, errorMessage: '', needsLogin: false }
    Object.assign(state, { loading: true, isInBackground, isProbablyEmpty, ...noError })
    try {
      const pageNumbers = Array.from({ length: lastPage - firstPage + 1 }, (_, index) => firstPage + index)
      const request = { isReload, isPullDown }
      const replies = await Promise.all(
        pageNumbers.map((page) =>
          isReload ? requestPage(page, request) : retryOnce(() => requestPage(page, request), isSuccess),
        ),
      )
      if (currentStart !== startCount) return await latestReload
      const mayContainRemovedRow = firstPage === 1 && totalRemoved !== totalRemovedBefore
      if (mayContainRemovedRow) return await load(firstPage, lastPage, loadOptions)
      if (isSearching) finishedSearchCount.value++
      isSearching = false
      const errorReply = replies.find((reply) => !isSuccess(reply))
      if (errorReply && isInBackground) return undefined
      if (errorReply) {
        state.needsLogin = replies.some(needsLogin)
        return showError(errorReply, firstPage, mode)
      }
      const mayOverlap = removedBeforeLoad > 0 && !isReload
      isStale = mayReplyBeStale(requestTime) || (firstPage > 1 && isStale)
      addPages(
        replies.map((reply) => reply.data),
        firstPage,
        mayOverlap,
      )
      removedSinceLoad -= removedBeforeLoad
      const isEmpty = !rows.value.length && state.ended
      emptyListRequestTime = isEmpty ? requestTime : undefined
    } catch (error) {
      if (currentStart !== startCount) return await latestReload
      if (isInBackground) return
      emptyListRequestTime = undefined
      retry = () => (firstPage > 1 ? loadNextPage() : load(firstPage, lastPage, { isReload, isPullDown }))
      state.failed = true
      setDataMissing(!rows.value.length)
      // After a pull-down gesture, the user can't see the retry button, which is below the last row.
      const isRetryButtonHidden = firstPage === 1 && rows.value.length > 0
      if (!(error instanceof AbortedError)) console.error(error)
      else if (isRetryButtonHidden && mode !== 'silent') toastIfNoResponse(error)
    } finally {
      if (currentStart === startCount) {
        state.loading = false
        if (isUserAtEnd) void loadMore()
      }
      // Refresh the list after loading its first page. Don't refresh it after a further page, because that could move
      // the post that the user is reading. But if rows were removed, a stale further page may skip a row, so refresh
      // then, too.
      if (firstPage === 1 || removedBeforeLoad > 0) void refreshIfStale(requestTime)
    }
  }

  /** Shows the error in place of the rows, or as a toast if there are rows already. */
  function showError(errorReply: Reply<Data>, firstPage: number, mode: LoadMode) {
    const message = findLoadError(errorReply, options) ?? ''
    const hasRows = rows.value.length > 0
    emptyListRequestTime = undefined
    // A failed reload doesn't end the list, because the user can still load more rows.
    if (firstPage > 1 || !hasRows) state.ended = true
    if (!hasRows) state.errorMessage = message || getErrorMessage(errorReply)
    else if (mode !== 'silent') toast(message)
  }

  /**
   * Adds pages to the list, or replaces all rows if the first new page is page 1. Set `mayOverlap` if the pages may
   * contain rows that are already in the list.
   */
  function addPages(pagesData: Data[], firstPage: number, mayOverlap: boolean) {
    const pages = pagesData.map(extractRows)
    const lastPageSize = pages.at(-1)!.length
    const previousLength = rows.value.length

    const canHaveDuplicates = firstPage > 1 && (mayOverlap || stopOnDuplicates)
    const knownKeys = new Set(canHaveDuplicates ? rows.value.map(getRowKey) : [])
    // A background request must not bring back a row that the user has just removed, such as a product that was
    // taken off sale. The rows below it would move down, and the next tap could hit the wrong one.
    const hidesRemovedRows = isStale || (state.isInBackground && removedSinceLoad > 0)
    if (firstPage === 1 && !hidesRemovedRows) removedKeys.clear()
    const newRows = pages.flat().filter((row) => {
      const key = getRowKey(row)
      const isNew = !knownKeys.has(key)
      const wasRemoved = hidesRemovedRows && removedKeys.has(key)
      // Also skip duplicates within the new pages.
      if (stopOnDuplicates) knownKeys.add(key)
      return isNew && !wasRemoved
    })
    if (firstPage === 1) {
      // Somebody else may have added or removed rows. Ignore a tap that would hit a different row than intended.
      const haveRowsMoved = rows.value.some((row, index) => getRowId(row) !== getRowId(newRows[index] ?? row))
      if (haveRowsMoved) blockTaps()
      isUpToDate = true
    }
    rows.value = firstPage === 1 ? newRows : [...rows.value, ...newRows]
    const hasGrown = rows.value.length > previousLength
    if (hasGrown) isUserAtEnd = false
    data.value = pagesData[0] ?? data.value
    latestData.value = data.value ?? latestData.value

    const isPastEnd = stopOnDuplicates && !mayOverlap && !newRows.length
    loadedPageCount = firstPage + pages.length - 1
    // Don't count a page that only repeats old rows.
    if (isPastEnd) loadedPageCount--
    fullPageSize = Math.max(fullPageSize, lastPageSize)
    state.ended = Boolean(singlePage || isPastEnd) || !pagesData.at(-1) || lastPageSize < (pageSize || 1)
    // If there were no new rows, load the next page now. `onReachBottom` isn't called again until the list has grown.
    if (mayOverlap && !hasGrown && !state.ended) queueMicrotask(loadMore)
  }

  /** Loads the next page. After removals, this can be an earlier page, because the rows have moved up on the server. */
  function loadNextPage() {
    const removedPageCount = Math.ceil(removedSinceLoad / fullPageSize)
    return load(Math.max(1, loadedPageCount + 1 - removedPageCount))
  }

  function loadMore() {
    const hasStarted = startCount > 0
    const canLoadMore = hasStarted && !state.loading && !state.ended && !state.failed
    return canLoadMore ? loadNextPage() : undefined
  }

  /** Loads more rows for a user who is waiting for them. If the list is busy, the rows load afterwards. */
  function loadMoreForUser() {
    isUserAtEnd = rows.value.length > 0 && !state.ended
    state.isInBackground = false
    return loadMore()
  }

  /** Reloads all pages that the list has loaded so far. */
  function reloadAllPages(mode: LoadMode) {
    if (!startCount) return undefined
    // Include a page that is still loading.
    const lastPage = state.loading ? lastRequestedPage : loadedPageCount
    return load(1, Math.max(1, lastPage), { mode, isReload: true })
  }
  const reload = () => reloadAllPages('normal')
  const reloadSilently = () => reloadAllPages('silent')
  const refreshIfStale = createStaleDataRefresher(async () => {
    // Skip the refresh if another request has loaded the current rows in the meantime. It would set `isUpToDate` to
    // false, and a call of `findLatestRow` that is about to check it would return nothing.
    if (isUpToDate && !isStale) return true
    // Don't replace a request that is still running. If a refresh replaced the request of a pull-down gesture, for
    // example, the search field would never be cleared.
    if (state.loading) return false
    const hasError = state.failed || state.errorMessage
    await reloadAllPages(hasError ? 'silent' : 'background')
    return hasError || isUpToDate
  })

  function loadFirstPage() {
    isSearching = hasRecentUserInput()
    return load(1)
  }

  function restart() {
    // The request parameters may have changed, so the removed rows may belong in the list again.
    removedKeys.clear()
    emptyListRequestTime = undefined
    rows.value = []
    data.value = undefined
    return loadFirstPage()
  }

  function markRowMoved() {
    removedSinceLoad++
    totalRemoved++
  }

  function remove(row: Row) {
    // Compare the keys, because a reload may have replaced the row's object.
    const removedKey = getRowKey(row)
    removedKeys.add(removedKey)
    rows.value = rows.value.filter((otherRow) => getRowKey(otherRow) !== removedKey)
    markRowMoved()
    if (!rows.value.length) void loadMore()
  }

  async function reloadOnceServerIsUpToDate() {
    await waitUntilServerIsUpToDate()
    await reload()
  }

  /**
   * Returns the current data of a row. Use this function before an action that sends the whole row, or passes the row
   * to another page. After the user has edited a row on another page, the list still contains the old row until it
   * has reloaded, or even longer if the server returned stale data. Returns undefined if the action has to stop: the
   * row is gone, the user has left the page, or reloading has failed. In the last case, the list shows a message.
   *
   * Set `mustReload` if the row may also have changed on another phone.
   */
  async function findLatestRow(row: Row, { mustReload = false } = {}): Promise<Row | undefined> {
    const isStillHere = createPageCheck()
    if (mustReload || !isUpToDate || isStale) await withLoading(reloadOnceServerIsUpToDate())
    if (!isUpToDate || !isStillHere()) return undefined
    const key = getRowKey(row)
    return rows.value.find((otherRow) => getRowKey(otherRow) === key)
  }

  function onEndReached() {
    isAtEndOfOtherList = !isActive()
    if (isAtEndOfOtherList) return undefined
    return loadMoreForUser()
  }

  if (isVisible) {
    watch(rows, (allRows) => {
      const hasVisibleRow = allRows.slice(-fullPageSize).some(isVisible)
      if (!hasVisibleRow) void loadMore()
    })
  }
  if (!loadMoreButton) {
    onReachBottom(onEndReached)
    // `onReachBottom` isn't called if this list replaces another one of the same height.
    watch(isActive, (isNowActive) => {
      if (isNowActive && isAtEndOfOtherList) void onEndReached()
    })
  }
  onPullDownRefresh(() => (startCount && isActive() ? load(1, 1, { isPullDown: true }) : undefined))
  if (options.reloadOnShow) {
    onReturn(reload)
    onRefetch(reloadSilently)
  }
  reloadAfterSubmit(state, reloadSilently)
  reloadAfterLogin(() => state.needsLogin || Boolean(state.errorMessage), reload)
  if (!options.manual) void loadFirstPage()

  const isLoadingVisibly = computed(() => state.loading && !state.isInBackground)
  const visibleRowCount = computed(() => (isVisible ? rows.value.filter(isVisible) : rows.value).length)

  return reactive({
    rows,
    data,
    latestData,
    /** Text of the latest search, if the list uses `withKeyword`. */
    keywords: requestPage.keywords,
    /** The list is loading, and it isn't known yet whether there are any rows. */
    initialLoading: computed(() => !rows.value.length && isLoadingVisibly.value && !state.isProbablyEmpty),
    loading: isLoadingVisibly,
    /** The last page has loaded. */
    ended: computed(() => state.ended),
    /** There was no response to the last request. */
    failed: computed(() => state.failed),
    visibleRowCount,
    /** The list has rows, but `isVisible` returns false for all of them. */
    allHidden: computed(() => state.ended && rows.value.length > 0 && !visibleRowCount.value),
    /** How many times the user has searched or filtered the list. `PagedList` announces each result. */
    finishedSearchCount,
    /**
     * Lets screen readers announce the number of visible rows. Call this after the user has filtered the loaded rows.
     */
    announceFilterResult: () => void finishedSearchCount.value++,
    /** The server's error message, if the list has no rows because of an error. */
    errorMessage: computed(() => state.errorMessage),
    /** The server only sends these rows to users who are logged in. */
    needsLogin: computed(() => state.needsLogin),
    /** Repeats the last request after there was no response. */
    retry: () => retry(),
    singlePage,
    loadMoreButton,
    loadMore: loadMoreForUser,
    /** Reloads all pages that the list has loaded so far. */
    reload,
    findLatestRow,
    /** Empties the list and loads its first page. */
    restart,
    /** Removes a row from the list after the server has deleted it. */
    remove,
    /** Call this after an action that removes a row from the server's list, but not from the page. */
    markRowMoved,
  })
}

export type PagedListState<Row extends object> = Pick<
  ReturnType<typeof usePagedList<unknown, Row>>,
  | 'initialLoading'
  | 'loading'
  | 'ended'
  | 'failed'
  | 'visibleRowCount'
  | 'allHidden'
  | 'finishedSearchCount'
  | 'errorMessage'
  | 'needsLogin'
  | 'retry'
  | 'reload'
  | 'singlePage'
  | 'loadMoreButton'
  | 'loadMore'
> & { rows: Row[] }
