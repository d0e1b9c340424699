import { computed, reactive, shallowRef } from 'vue'
import { NoAnswer, type Reply } from '@/api/request'
import { toast } from '@/common/feedback'
import { onPullDownRefresh, onReachBottom } from '@/runtime'

type Rows<Row> = Row[] | { list?: Row[] | null } | null

interface Options {
  /**
   * Rows of a full page; a shorter page is the last. Without it the first empty page is the last, and with 0
   * only a reply without data.
   */
  size?: number
  /** Nothing is asked before the first `restart`, as in a search. */
  waits?: boolean
  /** Further pages come by a button below the rows, not near the end of the page. */
  byHand?: boolean
}

/**
 * A list that loads page after page: the first at once, the next near its end, all anew when the
 * page is pulled down. Draw it with `PagedList`:
 *
 *     const list = usePagedList((page) => api.user.getNewsList<NewsArticle[]>({ page, type }), { size: 15 })
 *
 * After a change of what is asked for, call `list.restart()`; to refresh what stands, `list.reload()`.
 */
export function usePagedList<Row extends object>(
  ask: (page: number) => Promise<Reply<Rows<Row>>>,
  { size, waits, byHand }: Options = {},
) {
  const rows = shallowRef<Row[]>([])
  const list = reactive({ loading: false, ended: false, failed: false, refusal: '' })
  let page = 0
  /** Counts the queries, so that a late answer to an older one is dropped. */
  let query = 0

  async function load(next: number) {
    const current = next === 1 ? ++query : query
    Object.assign(list, { loading: true, failed: false, refusal: '' })
    let reply: Reply<Rows<Row>> | undefined
    try {
      reply = await ask(next)
    } catch (error) {
      if (!(error instanceof NoAnswer)) throw error
    }
    if (current !== query) return
    list.loading = false
    if (reply?.code !== 1) {
      list.failed = true
      list.refusal = String(reply?.msg ?? '')
      return toast(list.refusal)
    }
    const data = reply!.data
    const found = (Array.isArray(data) ? data : (data?.list ?? [])).filter(Boolean)
    rows.value = next === 1 ? found : [...rows.value, ...found]
    page = next
    list.ended = !data || found.length < (size ?? 1)
  }

  const more = () => (!page || list.loading || list.ended || list.failed ? undefined : load(page + 1))
  const reload = () => (query ? load(1) : undefined)
  function restart() {
    rows.value = []
    page = 0
    list.ended = false
    return load(1)
  }

  if (!byHand) onReachBottom(more)
  onPullDownRefresh(reload)
  if (!waits) void load(1)

  return reactive({
    rows,
    /** Nothing has come yet. */
    first: computed(() => !rows.value.length && list.loading),
    loading: computed(() => list.loading),
    ended: computed(() => list.ended),
    failed: computed(() => list.failed),
    /** What the server said when it refused. */
    refusal: computed(() => list.refusal),
    /** Goes on where it broke. */
    retry: () => load(page + 1),
    byHand,
    more,
    reload,
    restart,
  })
}

export type PagedRows<Row extends object> = Pick<
  ReturnType<typeof usePagedList<Row>>,
  'first' | 'loading' | 'ended' | 'failed' | 'refusal' | 'retry' | 'byHand' | 'more'
> & { rows: Row[] }
