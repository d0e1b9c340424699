import { computed, reactive, shallowRef, watch } from 'vue'
import { retryOnce } from '@/api/withErrorToast'
import { needsLogin, AbortedError, getErrorMessage, toastNoResponse, type Reply } from '@/api/request'
import { toast } from '@/common/feedback'
import { arrayOrEmpty } from '@/common/coerce'
import { registerRetry } from '@/common/failedRequests'
import { onPullDownRefresh, onReachBottom, onRefetch, onReturn } from '@/runtime'
import { reloadAfterLogin, getLoadError, reloadAfterSubmit, type LoadOptions } from '../show/useAsyncData'

/** Most answers are the rows themselves, or hold them as `list`. */
type RowOf<Data> = Data extends readonly (infer Row)[] | { list?: readonly (infer Row)[] | null }
  ? NonNullable<Row>
  : never

/** A list comes without what isn't a record, such as holes. */
export type WithoutGaps<Data> = Data extends readonly (infer Row)[] ? NonNullable<Row>[] : NonNullable<Data>

interface Options<Data, Row> extends LoadOptions {
  /**
   * Rows of a full page; a shorter page is the last. Without it the first empty page is the last.
   */
  pageSize?: number
  /** All rows come in one answer. */
  singlePage?: boolean
  /** Beyond its last page the server sends rows again, so one that brings nothing new ends the list. */
  stopOnDuplicates?: boolean
  /** Finds the rows in what the server answered, or makes them of it: `(data) => data.result`. */
  getRows?: (data: WithoutGaps<Data>) => readonly (Row | null | undefined)[] | null | undefined
  /** Whether this is the list one looks at, where a page has several; the others don't grow: `() => tab.value === 2`. */
  isActive?: () => boolean
  /** Nothing is asked before the first `restart`, as in a search. */
  manual?: boolean
  /** Whether a row is drawn. A page without any that is doesn't make the list longer, so the next one follows at once. */
  isVisible?: (row: Row) => boolean
  /** Further pages come by a button below the rows, not near the end of the page. */
  loadMoreButton?: boolean
}

const records = <Row>(given: unknown) => arrayOrEmpty<Row>(given).filter((row) => typeof row === 'object')

export const getRowId = (row: object) => (row as { id?: unknown }).id

/**
 * A list that loads page after page: the first at once, the next near its end, all anew when the
 * page is pulled down. Draw it with `PagedList`:
 *
 *     const list = usePagedList((page) => api.user.getNewsList({ page, type }), { size: 15 })
 *
 * After a change of what is asked for, call `list.restart()`; after a change of the rows, `list.reload()`, and
 * `list.remove(row)` where a row no longer belongs here. `list.data` is what the server answered last, for figures
 * beside the rows.
 */
export function usePagedList<Data, Row extends object = RowOf<Data>>(
  ask: (page: number, again: boolean) => Promise<Reply<Data>>,
  options: Options<Data, Row> = {},
) {
  const {
    pageSize,
    singlePage,
    stopOnDuplicates,
    getRows: rowsIn,
    isActive = () => true,
    isVisible,
    loadMoreButton,
  } = options
  const rows = shallowRef<Row[]>([])
  const data = shallowRef<Data>()
  const list = reactive({ loading: false, ended: false, failed: false, refusal: '', guest: false })
  /** Pages that have come. */
  let pages = 0
  /** Those that were asked for. */
  let asked = 0
  /** Rows taken out since then: those behind them have moved forward on the server. */
  let removed = 0
  /** Rows removed so far, never reset. If it grew during a load, that answer may still hold a removed row. */
  let gone = 0
  /** Rows of a full page, as far as one can tell. */
  let full = pageSize || 1
  /** Counts the queries, so that a late answer to an older one is dropped. */
  let query = 0
  /** One has come near the end, and no more rows since. The page tells that once, unless the list grows. */
  let awaited = false
  let retry: () => unknown = () => {}
  const isMissing = registerRetry(() => retry())

  function rowsOf(found: Data): Row[] {
    const given = Array.isArray(found) ? records(found) : found
    // A list without rows comes as anything that is empty.
    if (!given || typeof given !== 'object' || !Object.keys(given).length) return []
    return records(
      rowsIn ? rowsIn(given as WithoutGaps<Data>) : Array.isArray(given) ? given : (given as { list?: unknown }).list,
    )
  }

  const agreed = (reply: Reply<Data>) => getLoadError(reply, options) === undefined

  /** Asks for one page, or `again` for all that stand there already. */
  async function load(from: number, to = from, { quiet = false, again = false } = {}): Promise<void> {
    const current = from === 1 ? ++query : query
    const missing = removed
    const before = gone
    asked = to
    isMissing(false)
    Object.assign(list, { loading: true, failed: false, refusal: '', guest: false })
    try {
      const askPage = (page: number) => (again ? ask(page, true) : retryOnce(() => ask(page, false), agreed))
      const replies = await Promise.all(Array.from({ length: to - from + 1 }, (_, index) => askPage(from + index)))
      if (current !== query) return
      if (from === 1 && gone !== before) return await load(from, to, { quiet, again })
      const refused = replies.find((reply) => !agreed(reply))
      if (refused) {
        list.guest = replies.some(needsLogin)
        return refuse(refused, from, quiet)
      }
      take(
        replies.map((reply) => reply.data),
        from,
        missing > 0 && !again,
      )
      removed -= missing
    } catch (error) {
      if (current !== query) return
      retry = () => (from > 1 ? next() : load(from, to, { again }))
      list.failed = true
      isMissing(!rows.value.length)
      if (!(error instanceof AbortedError)) console.error(error)
      // Whoever has asked for the newest is at the top, and the way to try again stands below the rows.
      else if (from === 1 && rows.value.length && !quiet) toastNoResponse(error)
    } finally {
      if (current === query) {
        list.loading = false
        if (awaited) void loadMore()
      }
    }
  }

  /** Only a next page that is refused ends the list; what stands there stays as it is. */
  function refuse(refused: Reply<Data>, from: number, quiet: boolean) {
    const words = getLoadError(refused, options) ?? ''
    if (from > 1 || !rows.value.length) list.ended = true
    if (!rows.value.length) list.refusal = words || getErrorMessage(refused)
    else if (!quiet) toast(words)
  }

  function take(answers: Data[], from: number, again: boolean) {
    const found = answers.map(rowsOf)
    const stood = rows.value.length
    const last = found.at(-1)!.length
    const known = new Set<unknown>((again || stopOnDuplicates) && from > 1 ? rows.value.map(getRowId) : [])
    const isNew = (row: Row) =>
      !known.has(getRowId(row) ?? row) && Boolean(!stopOnDuplicates || known.add(getRowId(row) ?? row))
    const fresh = found.flat().filter(isNew)
    const over = stopOnDuplicates && !again && !fresh.length
    rows.value = from === 1 ? fresh : [...rows.value, ...fresh]
    if (rows.value.length > stood) awaited = false
    data.value = answers[0] ?? data.value
    pages = from + answers.length - (over ? 2 : 1)
    full = Math.max(full, last)
    list.ended = Boolean(singlePage || over) || !answers.at(-1) || last < (pageSize || 1)
    // Nothing grew, so nobody would come near the end again.
    if (again && rows.value.length <= stood && !list.ended) queueMicrotask(loadMore)
  }

  const next = () => load(Math.max(1, pages + 1 - Math.ceil(removed / full)))
  const loadMore = () => (!query || list.loading || list.ended || list.failed ? undefined : next())
  /** A page that is on its way comes with the others. */
  const renew = (quiet: boolean) =>
    query ? load(1, Math.max(1, list.loading ? asked : pages), { quiet, again: true }) : undefined
  const reload = () => renew(false)
  function restart() {
    rows.value = []
    data.value = undefined
    return load(1)
  }
  function markRowMoved() {
    removed++
    gone++
  }
  function remove(row: Row) {
    // It may have come anew since.
    const id = getRowId(row) ?? row
    rows.value = rows.value.filter((one) => (getRowId(one) ?? one) !== id)
    markRowMoved()
    if (!rows.value.length) void loadMore()
  }

  if (isVisible) watch(rows, (all) => all.slice(-full).some(isVisible) || loadMore())
  function nearEnd() {
    if (!isActive()) return undefined
    awaited = rows.value.length > 0 && !list.ended
    return loadMore()
  }
  if (!loadMoreButton) onReachBottom(nearEnd)
  onPullDownRefresh(() => (query && isActive() ? load(1) : undefined))
  if (options.reloadOnShow) {
    onReturn(reload)
    onRefetch(() => renew(true))
  }
  reloadAfterSubmit(list, () => renew(true))
  reloadAfterLogin(() => list.guest || Boolean(list.refusal), reload)
  if (!options.manual) void load(1)

  return reactive({
    rows,
    data,
    /** Nothing has come yet. */
    initialLoading: computed(() => !rows.value.length && list.loading),
    loading: computed(() => list.loading),
    ended: computed(() => list.ended),
    failed: computed(() => list.failed),
    /** There are rows, but none that the page draws. */
    allHidden: computed(() => Boolean(isVisible && list.ended && rows.value.length) && !rows.value.some(isVisible!)),
    /** What the server said when it refused the first rows. */
    errorMessage: computed(() => list.refusal),
    /** It gives these rows to people signed in only. */
    needsLogin: computed(() => list.guest),
    /** Goes on where it broke. */
    retry: () => retry(),
    singlePage,
    loadMoreButton,
    loadMore,
    reload,
    restart,
    remove,
    /** A row belongs elsewhere on the server now, but still stands here until the list loads anew. */
    markRowMoved: markRowMoved,
  })
}

export type PagedListState<Row extends object> = Pick<
  ReturnType<typeof usePagedList<unknown, Row>>,
  | 'initialLoading'
  | 'loading'
  | 'ended'
  | 'failed'
  | 'allHidden'
  | 'errorMessage'
  | 'needsLogin'
  | 'retry'
  | 'reload'
  | 'singlePage'
  | 'loadMoreButton'
  | 'loadMore'
> & { rows: Row[] }
