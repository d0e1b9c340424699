/*
 * Plays scripted servers against `usePagedList` and checks how a list ends, reloads, retries,
 * drops late replies, finds and removes rows, and when it shows skeletons or messages. The mocked
 * runtime catches the listeners that the list registers, and tests act as the user by calling
 * them, then flush promises or advance fake timers so that replies land. Staleness is set up with
 * `startChange()()`, which starts a change and at once calls the function it returns. The last
 * group shares one server whose rows shift between requests, which is where rows could be skipped
 * or repeated.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { AbortedError, NoResponseError, type Reply } from '@/api/request'
import { startChange } from '@/api/staleData'
import { retryFailedRequests } from '@/common/failedRequests'
import { toast } from '@/common/feedback'
import { blockTaps } from '@/common/overlays'
import { usePagedList } from './usePagedList'
import { withKeyword } from './withKeyword'

/**
 * These four hold the listener registered last, so after a test creates a list they drive that one
 * and not a list from an earlier test.
 */
let reachEnd = () => {}
let returnToPage = () => {}
let emitRefetch = () => {}
let pullDown = () => {}
vi.mock('@/runtime', () => ({
  onReachBottom: (listener: () => void) => void (reachEnd = listener),
  onPullDownRefresh: (listener: () => void) => void (pullDown = listener),
  onReturn: (listener: () => void) => void (returnToPage = listener),
  onRefetch: (listener: () => void) => void (emitRefetch = listener),
}))
vi.mock('@/common/feedback', () => ({ toast: vi.fn(), $Loading: vi.fn() }))
// Only `blockTaps` is replaced, to count its calls; the other exports stay real.
vi.mock('@/common/overlays', async (original) => ({
  ...(await original<object>()),
  blockTaps: vi.fn(),
}))
// `toast` and `blockTaps` are shared by the whole file. Without this, counts such as
// `toHaveBeenCalledOnce` would include calls from earlier tests.
beforeEach(() => void vi.clearAllMocks())

const row = { id: 1 }
const toSuccessReply = <Data>(data: Data) => ({ code: 1, msg: '', data })

// With a page size of 2, the single row of the second page ends the list, and the third page isn't
// requested. Without a size, one row doesn't count as short, so only the empty third page ends it.
// Rows with the same id are kept here: the first case expects three.
test.each([
  ['ends a list without a page size after an empty page', undefined, [[row, row], [row], []], 3],
  ['ends a list with a page size after a short page', 2, [[row, row], [row], [row]], 2],
])('%s', async (_, pageSize, pages, requestCount) => {
  const requestPage = vi.fn(async (page: number) => toSuccessReply(pages[page - 1] ?? null))
  const list = usePagedList(requestPage, { pageSize })
  // Six attempts exceed the three requests of the longer case, so further calls of `reachEnd` must
  // have been ignored.
  for (let attempt = 0; attempt < 6; attempt++) {
    await flushPromises()
    reachEnd()
  }
  expect(requestPage).toHaveBeenCalledTimes(requestCount)
  expect(list.rows).toHaveLength(pages.slice(0, requestCount).flatMap((rows) => rows ?? []).length)
})

test('ends a list with stopOnDuplicates after a page without new rows, also after a reload', async () => {
  const pages = [
    [{ id: 1 }, { id: 2 }],
    [{ id: 2 }, { id: 3 }],
  ]
  // Past its end, this server repeats the second page instead of sending an empty one. Page 3 thus
  // brings ids 2 and 3 again, and the lack of anything new is the only sign that the list is over.
  const requestPage = vi.fn(async (page: number) => toSuccessReply(pages[page - 1] ?? pages[1]!))
  const list = usePagedList(requestPage, { stopOnDuplicates: true })
  // The counts are totals: three requests for the first load and three more after the reload.
  for (const requestCount of [3, 6]) {
    for (let attempt = 0; attempt < 4; attempt++) {
      await flushPromises()
      reachEnd()
    }
    expect(list).toMatchObject({ rows: [{ id: 1 }, { id: 2 }, { id: 3 }], ended: true })
    expect(requestPage).toHaveBeenCalledTimes(requestCount)
    void list.reload()
  }
})

test('waits for the latest reload before it returns a row', async () => {
  const sendReplies: (() => void)[] = []
  const requestPage = () =>
    new Promise<Reply<{ id: number }[]>>((resolve) => sendReplies.push(() => resolve(toSuccessReply([row]))))
  const list = usePagedList(requestPage)
  const latestRow = list.findLatestRow(row)
  await flushPromises()
  void list.reload()
  // The first request is left unanswered. The second gets its reply while the third is still open,
  // so the lookup has to outlast a request that a newer one has overtaken.
  const [, sendOldReply, sendLatestReply] = sendReplies
  sendOldReply!()
  await flushPromises()
  sendLatestReply!()
  expect(await latestRow).toEqual(row)
})

test('returns a row only once it contains the latest change, and then also shows it', async () => {
  vi.useFakeTimers()
  const requestPage = vi.fn(async () => toSuccessReply([{ id: 1, phone: '旧' }]))
  // The change comes right before the first request, so the reply to that request may still show
  // the old data.
  startChange()()
  const list = usePagedList(requestPage)
  await vi.advanceTimersByTimeAsync(1000)
  const latestRow = list.findLatestRow({ id: 1, phone: '旧' })
  // The clock now stands at 2900 ms, and the lookup is still waiting without a second request.
  // That request comes by 3100 ms, so about three seconds after the change, and brings the new
  // phone number.
  await vi.advanceTimersByTimeAsync(1900)
  expect(requestPage).toHaveBeenCalledTimes(1)
  requestPage.mockResolvedValue(toSuccessReply([{ id: 1, phone: '新' }]))
  await vi.advanceTimersByTimeAsync(200)
  expect(await latestRow).toEqual({ id: 1, phone: '新' })
  expect(list.rows).toEqual([{ id: 1, phone: '新' }])
  vi.useRealTimers()
})

test('finds a row after a change, however long the server takes to reply', async () => {
  vi.useFakeTimers()
  // From 0 to 6500 ms in steps of 500, so that first replies arrive before, around and after the
  // three-second mark at which a changed list is checked again.
  const responseTimes = Array.from({ length: 14 }, (_, index) => index * 500)
  const failedResponseTimes: number[] = []
  for (const responseTime of responseTimes) {
    const requestPage = async () => {
      await new Promise((resolve) => setTimeout(resolve, responseTime))
      return toSuccessReply([row])
    }
    startChange()()
    const list = usePagedList(requestPage)
    await vi.advanceTimersByTimeAsync(500)
    const latestRow = list.findLatestRow(row)
    // Leaves room for three of the slowest replies in a row, which take 19,500 ms.
    await vi.advanceTimersByTimeAsync(20_000)
    // Collects the response times that fail instead of stopping at the first, so that a failure
    // shows the whole affected range.
    if ((await latestRow) === undefined) failedResponseTimes.push(responseTime)
  }
  expect(failedResponseTimes).toEqual([])
  vi.useRealTimers()
})

test('shows no skeleton while an empty list reloads, unless there may be a row now', async () => {
  vi.useFakeTimers()
  const requestPage = vi.fn<() => Promise<Reply<{ id: number }[] | null>>>(async () => toSuccessReply([]))
  const list = usePagedList(requestPage, { reloadOnShow: true })
  await vi.advanceTimersByTimeAsync(5000)
  /** Reloads the list, and returns whether the page shows a skeleton meanwhile. */
  async function hasSkeletonDuring(load: () => unknown) {
    load()
    // Read before any promise or timer can run, so this is the state while the load is still under
    // way.
    const hasSkeleton = list.initialLoading
    await vi.advanceTimersByTimeAsync(5000)
    return hasSkeleton
  }
  expect(await hasSkeletonDuring(returnToPage)).toBe(false)
  expect(await hasSkeletonDuring(list.restart)).toBe(true)
  // While this request runs, the list is still known to be empty, so there is no skeleton. Its
  // refusal leaves open whether there are rows now, which is why the next return does show one.
  requestPage.mockResolvedValueOnce({ code: 0, msg: '系统繁忙', data: null })
  expect(await hasSkeletonDuring(returnToPage)).toBe(false)
  expect(list.errorMessage).toBe('系统繁忙')
  expect(await hasSkeletonDuring(returnToPage)).toBe(true)
  // The user has added a row on another page.
  startChange()()
  // The change makes a new row possible, so a skeleton appears once. The reply then confirms that
  // the list is empty, and the return after it shows none.
  expect(await hasSkeletonDuring(returnToPage)).toBe(true)
  expect(await hasSkeletonDuring(returnToPage)).toBe(false)
  vi.useRealTimers()
})

test('shows new rows soon after a change, but not that the list is checking for them or that the check fails', async () => {
  vi.useFakeTimers()
  const requestPage = vi.fn<() => Promise<Reply<{ id: number }[] | null>>>(async () => toSuccessReply([]))
  startChange()()
  const list = usePagedList(requestPage)
  const idleState = { loading: false, failed: false, errorMessage: '' }
  // Pairs of a reply and the rows expected after it. The reply is a function so that the first
  // case can throw at the moment of answering, like a request that gets no response.
  const checks: [() => Reply<{ id: number }[] | null>, (typeof row)[]][] = [
    [
      () => {
        throw new NoResponseError()
      },
      [],
    ],
    [() => ({ code: 0, msg: '系统繁忙', data: null }), []],
    [() => toSuccessReply([row]), [row]],
  ]
  for (const [getReply, expectedRows] of checks) {
    requestPage.mockImplementationOnce(async () => {
      await new Promise((resolve) => setTimeout(resolve, 500))
      return getReply()
    })
    // The check is under way while its reply takes 500 ms, and `loading` must not reveal it. For
    // the row of the last case to be there 400 ms from now, the check must have been sent by 3000
    // ms of its round.
    await vi.advanceTimersByTimeAsync(3100)
    expect(list).toMatchObject({ ...idleState, rows: [] })
    await vi.advanceTimersByTimeAsync(400)
    expect(list).toMatchObject({ ...idleState, rows: expectedRows })
  }
  vi.useRealTimers()
})

test('doesn’t reload all pages because the user scrolls to the next page right after a change', async () => {
  vi.useFakeTimers()
  const requestPage = vi.fn(async (page: number) => toSuccessReply([{ id: page }]))
  usePagedList(requestPage)
  await vi.advanceTimersByTimeAsync(5000)
  startChange()()
  reachEnd()
  await vi.advanceTimersByTimeAsync(5000)
  // A full reload would show up as another 1. Five seconds are enough for it, as the tests above
  // expect a check about three seconds after a change.
  expect(requestPage.mock.calls.map(([page]) => page)).toEqual([1, 2])
  vi.useRealTimers()
})

test('ignores the late reply to an older search, and repeats a page after no response', async () => {
  let sendLateReply: (rows: { id: number }[]) => void = () => {}
  let searchText = '米'
  const requestPage = vi.fn(async (page: number) => {
    // Requests for the first text hang until the test calls `sendLateReply`, which lets the reply
    // arrive after that of the newer search.
    if (searchText === '米') {
      return new Promise<Reply<{ id: number }[]>>((resolve) => {
        sendLateReply = (rows) => resolve(toSuccessReply(rows))
      })
    }
    // Calls one and two ask for page 1, once for each text. Call three, the first for page 2, is
    // aborted, and call four succeeds.
    if (page === 2 && requestPage.mock.calls.length < 4) throw new AbortedError()
    return toSuccessReply([{ id: page }])
  })
  const list = usePagedList(requestPage)
  searchText = '面'
  void list.restart()
  await flushPromises()
  sendLateReply([{ id: 9 }])
  await flushPromises()
  expect(list.rows).toEqual([{ id: 1 }])

  reachEnd()
  await flushPromises()
  expect(list.failed).toBe(true)
  // Reaching the end and retrying in the same moment must still add page 2 only once.
  reachEnd()
  await list.retry()
  expect(list.rows).toEqual([{ id: 1 }, { id: 2 }])
})

test('keeps the rows after a failed reload, and shows a toast unless an action has shown a message already', async () => {
  const requestPage = vi.fn(async () => toSuccessReply([row]))
  const list = usePagedList(requestPage, { reloadOnShow: true })
  await flushPromises()
  requestPage.mockRejectedValue(new NoResponseError())
  // A refetch that fails stays silent, since it may follow an action that has already shown its
  // own message. The direct `reload` below has no such message before it, so it does show a toast.
  emitRefetch()
  await flushPromises()
  expect(toast).not.toHaveBeenCalled()
  await list.reload()
  expect(toast).toHaveBeenCalledOnce()
  expect(list.rows).toEqual([row])
})

test('uses a new search text when the list restarts, but not for reloads and further pages', async () => {
  const searchText = ref('米')
  const requests: string[] = []
  // `push` returns the new length, which is at least 1, so the reply always holds a row. The
  // condition only serves to log the request within the expression.
  const requestPage = async (page: number, keywords: string) =>
    toSuccessReply(requests.push(`${keywords}${page}`) ? [row] : [])
  const list = usePagedList(withKeyword(searchText, requestPage), { reloadOnShow: true })
  await flushPromises()
  searchText.value = '油'
  returnToPage()
  await flushPromises()
  reachEnd()
  await flushPromises()
  expect(list.keywords).toBe('米')
  await list.restart()
  expect(list.keywords).toBe('油')
  // The text is already 油 when the user returns, yet the reload and page 2 still use 米. Only the
  // restart takes up the new text, so that pages of two searches don't mix in one list.
  expect(requests).toEqual(['米1', '米1', '米2', '油1'])
})

test('clears `data` when the list restarts, but keeps `latestData` until the next reply', async () => {
  let points = 120
  const list = usePagedList(async () => toSuccessReply({ list: [row], points }))
  await flushPromises()
  points = 80
  // Not awaited yet, so that the next line sees the state between the restart and its reply.
  const restart = list.restart()
  expect([list.data, list.latestData?.points]).toEqual([undefined, 120])
  await restart
  expect([list.data?.points, list.latestData?.points]).toEqual([80, 80])
})

test('ends the search after a pull-down gesture, but only once the new rows are there', async () => {
  const searchText = ref('米')
  let code = 1
  const requests: string[] = []
  const requestPage = async (page: number, keywords: string) => {
    requests.push(`${keywords}${page}`)
    // The id is the number of requests so far, so each reply brings a row that the list doesn't
    // have yet.
    return { code, msg: '系统繁忙', data: [{ id: requests.length }] }
  }
  usePagedList(withKeyword(searchText, requestPage, { clearOnPullDown: true }))
  await flushPromises()
  const pullDownAndReachEnd = async () => {
    pullDown()
    await flushPromises()
    // The pull-down has had its reply by now. The server succeeds again from here on, so that page
    // 2 can load and its log entry shows which keyword the list uses.
    code = 1
    reachEnd()
    await flushPromises()
    return [searchText.value, requests.at(-1)]
  }
  code = 0
  // The refused pull-down leaves the search in place, so page 2 is requested with 米. After the
  // successful one the text is cleared, and the log shows the page number alone.
  expect(await pullDownAndReachEnd()).toEqual(['米', '米2'])
  expect(await pullDownAndReachEnd()).toEqual(['', '2'])
})

test('loads more rows if the list replaces another one while the user is at the end of the page', async () => {
  const isActive = ref(false)
  const list = usePagedList(async (page) => toSuccessReply([{ id: page }]), { isActive: () => isActive.value })
  await flushPromises()
  reachEnd()
  await flushPromises()
  expect(list.rows).toHaveLength(1)
  // No second `reachEnd` follows, as a user who is already at the end doesn't arrive there again.
  // The list has to load page 2 on its own when it becomes active.
  isActive.value = true
  await flushPromises()
  expect(list.rows).toHaveLength(2)
})

test('ends the list after an error reply, and shows the message once: in place of the rows, or as a toast', async () => {
  let code = 0
  const requestPage = vi.fn(async () => ({ code, msg: '还没有权限', data: code ? [row] : null }))
  const list = usePagedList(requestPage, { reloadOnShow: true })
  await flushPromises()
  // With no rows to show, the message goes into `errorMessage` and no toast appears. `failed`
  // stays false, unlike after a missing response, because the server did answer.
  expect(list).toMatchObject({ errorMessage: '还没有权限', failed: false, loading: false })
  expect(toast).not.toHaveBeenCalled()

  code = 1
  await list.restart()
  code = 0
  reachEnd()
  await flushPromises()
  reachEnd()
  // After a failed action, the action's own error message is visible, so there is no second toast.
  emitRefetch()
  await flushPromises()
  expect(requestPage).toHaveBeenCalledTimes(6)
  // Three triggers have met the refusing server since the restart, but the message appears as a
  // toast only once.
  expect(toast).toHaveBeenCalledExactlyOnceWith('还没有权限')
  expect(list.rows).toEqual([row])
})

test('keeps the rows after a reload with an error reply, and can still load more', async () => {
  let code = 1
  const requestPage = vi.fn(async (page: number) => ({ code, msg: '系统繁忙', data: [{ id: page }] }))
  const list = usePagedList(requestPage, { reloadOnShow: true })
  await flushPromises()
  code = 0
  returnToPage()
  await flushPromises()
  // A refused reload says nothing about where the list ends. If it set `ended`, page 2 could no
  // longer load below.
  expect(list).toMatchObject({ rows: [{ id: 1 }], ended: false })
  code = 1
  reachEnd()
  await flushPromises()
  expect(list.rows).toEqual([{ id: 1 }, { id: 2 }])
})

test('ignores items that are no objects, and passes the others to getRows', async () => {
  // The first payload mixes objects with null, a string and a number; destructuring null in
  // `getRows` would throw. The second has no `map` at all, yet it must give an empty list and not
  // a failure.
  const payloads: unknown[] = [[null, row, '', 7, { id: 2 }], {}]
  const requestPage = async () => toSuccessReply(payloads.shift() as ({ id: number } | null)[] | null)
  const list = usePagedList(requestPage, {
    singlePage: true,
    getRows: (data) => data.map(({ id }) => ({ id: id * 10 })),
  })
  await flushPromises()
  expect(list.rows).toEqual([{ id: 10 }, { id: 20 }])
  await list.reload()
  expect(list).toMatchObject({ rows: [], failed: false })
})

test('sends only one request if the user retries the list and all failed requests together', async () => {
  const requestPage = vi.fn(async () => toSuccessReply([row]))
  // The first load and the joint retry both fail, so the third request is the first to succeed.
  requestPage.mockRejectedValueOnce(new AbortedError()).mockRejectedValueOnce(new AbortedError())
  const list = usePagedList(requestPage, { singlePage: true })
  await flushPromises()
  list.retry()
  retryFailedRequests()
  await flushPromises()
  expect(requestPage).toHaveBeenCalledTimes(2)
  retryFailedRequests()
  await flushPromises()
  // The third request has succeeded, so nothing is left to repeat and the count stays at 3.
  retryFailedRequests()
  expect(requestPage).toHaveBeenCalledTimes(3)
  expect(list.rows).toEqual([row])
})

test('treats an invalid reply like a missing response', async () => {
  const consoleError = vi.spyOn(console, 'error').mockReturnValue()
  const list = usePagedList(async () => toSuccessReply({ total: 1 }), {
    // `JSON.parse` throws on this input, so the error arises while a successful reply is being
    // read. The list must report it as failed and log it, not stay in its loading state.
    getRows: () => JSON.parse('{') as { id: number }[],
  })
  await flushPromises()
  expect(list).toMatchObject({ failed: true, loading: false })
  expect(consoleError).toHaveBeenCalledOnce()
})

describe('rows that change on the server', () => {
  let serverRows: { id: number }[] = []
  // Cuts pages of three from the rows as they are at the time of the request: page 2 is `slice(3,
  // 6)`. When a row leaves, the later ones move up, so going on by page number alone would skip
  // some.
  const requestPage = vi.fn(async (page: number) =>
    toSuccessReply({ result: serverRows.slice(page * 3 - 3, page * 3), total: serverRows.length }),
  )
  const getIds = (list: { rows: { id: number }[] }) => list.rows.map(({ id }) => id)

  /** Loads the first two of four pages, each with three rows. */
  async function loadTwoPages(pageSize?: number) {
    // Counts start anew here, so later expectations include the two requests made below.
    requestPage.mockClear()
    serverRows = Array.from({ length: 10 }, (_, index) => ({ id: index + 1 }))
    const list = usePagedList(requestPage, { pageSize, getRows: (data) => data.result, reloadOnShow: true })
    await flushPromises()
    reachEnd()
    await flushPromises()
    expect(getIds(list)).toEqual([1, 2, 3, 4, 5, 6])
    return list
  }

  test('reloads all visible pages when the user returns', async () => {
    const list = await loadTwoPages()
    serverRows = [{ id: 11 }, ...serverRows]
    returnToPage()
    await flushPromises()
    // The new row pushes the others down. The two pages now hold 11, 1, 2 and 3, 4, 5, while 6 has
    // moved to page 3.
    expect(getIds(list)).toEqual([11, 1, 2, 3, 4, 5])
    expect(list.data?.total).toBe(11)
    expect(requestPage).toHaveBeenCalledTimes(4)
    // A tap would now hit a different row than the user intended.
    expect(blockTaps).toHaveBeenCalledOnce()
  })

  test('returns the new data of a row that the user has just edited, and nothing if the data is unknown', async () => {
    const list = await loadTwoPages()
    const [editedRow] = list.rows
    // Makes new objects, so the lookup can't rely on object identity and has to match the row by
    // its id.
    serverRows = serverRows.map((row) => ({ ...row, phone: '13800000004' }))
    returnToPage()
    expect(await list.findLatestRow(editedRow!)).toEqual({ id: 1, phone: '13800000004' })
    // The rows keep their places and only a field has changed, so a tap still hits the intended
    // row.
    expect(blockTaps).not.toHaveBeenCalled()
    requestPage.mockRejectedValueOnce(new NoResponseError()).mockRejectedValueOnce(new NoResponseError())
    returnToPage()
    await flushPromises()
    // The reload has failed, so the lookup has to ask again. If that fails as well, it returns
    // undefined and not the outdated row; the next lookup gets a reply and finds it.
    requestPage.mockRejectedValueOnce(new NoResponseError())
    expect(await list.findLatestRow(editedRow!)).toBeUndefined()
    expect(await list.findLatestRow(editedRow!)).toMatchObject({ id: 1 })
  })

  test('finds a row while the next page loads', async () => {
    const list = await loadTwoPages()
    const [tappedRow] = list.rows
    reachEnd()
    expect(await list.findLatestRow(tappedRow!)).toEqual(tappedRow)
    // The reverse order: the lookup already waits for a reload when the user reaches the end, and
    // the request for more rows must not make it lose the row.
    returnToPage()
    const latestRow = list.findLatestRow(tappedRow!)
    reachEnd()
    expect(await latestRow).toEqual(tappedRow)
  })

  test('loads one more page if the user reaches the end during a reload', async () => {
    const list = await loadTwoPages()
    returnToPage()
    // Arrives while the reload is still running. The list must remember it, because no other call
    // follows to bring rows 7 to 9.
    reachEnd()
    await flushPromises()
    expect(getIds(list)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9])
  })

  test.each([
    ['no response', () => requestPage.mockRejectedValueOnce(new AbortedError())],
    [
      'an error reply',
      () => requestPage.mockResolvedValueOnce({ ...toSuccessReply({ result: [], total: 0 }), code: 0 }),
    ],
  ])('loads the next page after %s when the user returns to the end of the list', async (_, failNextRequest) => {
    const list = await loadTwoPages()
    // Set only after `loadTwoPages`, or the failure would hit page 1 instead of page 3.
    failNextRequest()
    reachEnd()
    await flushPromises()
    returnToPage()
    await flushPromises()
    expect(getIds(list)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9])
  })

  // Once row 1 is gone, page 3 holds 8 to 10, and asking for it next would skip 7. After four
  // removals the server has only two pages left, 5 to 7 and 8 to 10, so page 3 would even be
  // empty.
  test.each([
    ['one row', 1, undefined],
    ['more than a page', 4, 3],
    ['a whole page', 3, undefined],
  ])('neither skips nor repeats rows after removing %s', async (_, removedCount, pageSize) => {
    const list = await loadTwoPages(pageSize)
    // `slice` copies the rows first, so removing them inside the loop doesn't disturb the
    // iteration.
    for (const removedRow of list.rows.slice(0, removedCount)) {
      serverRows = serverRows.filter(({ id }) => id !== removedRow.id)
      list.remove(removedRow)
    }
    for (let attempt = 0; attempt < 4; attempt++) {
      reachEnd()
      await flushPromises()
    }
    expect(getIds(list)).toEqual(serverRows.map(({ id }) => id))
  })

  test('skips no row if the next page is stale after a row has been removed', async () => {
    vi.useFakeTimers()
    const list = await loadTwoPages()
    // The server keeps the removed row for now. Its pages are therefore cut one row differently
    // from what the list expects after `remove`, until `serverRows` is replaced below.
    const oldRows = serverRows
    startChange()()
    list.remove(list.rows[0]!)
    reachEnd()
    await flushPromises()
    serverRows = oldRows.slice(1)
    await vi.advanceTimersByTimeAsync(4000)
    reachEnd()
    await flushPromises()
    expect(getIds(list)).toEqual(serverRows.map(({ id }) => id))
    vi.useRealTimers()
  })

  test('removes a row by its id, even if the list has reloaded since the tap', async () => {
    const list = await loadTwoPages()
    const [tappedRow] = list.rows
    returnToPage()
    await flushPromises()
    list.remove(tappedRow!)
    expect(getIds(list)).toEqual([2, 3, 4, 5, 6])
  })

  test('skips no rows if one is removed before the retry of a failed page or before a failed reload', async () => {
    const list = await loadTwoPages()
    requestPage.mockRejectedValueOnce(new AbortedError())
    reachEnd()
    await flushPromises()
    serverRows = serverRows.slice(1)
    list.remove(list.rows[0]!)
    // Without row 1, page 3 starts at 8, so repeating the failed request unchanged would skip 7.
    // The expected rows end at 7 because page 2 now holds 5 to 7.
    list.retry()
    await flushPromises()
    expect(getIds(list)).toEqual([2, 3, 4, 5, 6, 7])

    serverRows = serverRows.slice(1)
    list.remove(list.rows[0]!)
    void list.reload()
    requestPage.mockResolvedValueOnce({ ...toSuccessReply({ result: [], total: 0 }), code: 0 })
    // Overtakes the reload before it and is refused. The removal must still count afterwards: the
    // server now has 3 to 10, so page 3 holds only 9 and 10, and 8 would be missing.
    void list.reload()
    await flushPromises()
    for (let attempt = 0; attempt < 3; attempt++) {
      reachEnd()
      await flushPromises()
    }
    expect(getIds(list)).toEqual([3, 4, 5, 6, 7, 8, 9, 10])
  })

  test('skips no rows after rows have left the list on the server but stay visible', async () => {
    const list = await loadTwoPages(3)
    serverRows = serverRows.slice(2)
    // Tells the list that a row has left on the server without hiding it. After two of them page 3
    // starts at 9, so 7 and 8 would be skipped if the list simply went on.
    list.markRowMoved()
    list.markRowMoved()
    for (let attempt = 0; attempt < 3; attempt++) {
      reachEnd()
      await flushPromises()
    }
    expect(getIds(list)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10])
  })

  test('does not show a removed row again if a reload was already running', async () => {
    const list = await loadTwoPages()
    let sendOldReply = () => {}
    requestPage.mockImplementationOnce(async () => {
      // Cut before row 1 is removed, so the late reply still contains it. Joining this page with
      // page 2 as it is after the removal, 5 to 7, would also lose 4, yet the list must show 2 to
      // 7.
      const oldReply = toSuccessReply({ result: serverRows.slice(0, 3), total: 10 })
      await new Promise<void>((resolve) => (sendOldReply = resolve))
      return oldReply
    })
    returnToPage()
    serverRows = serverRows.slice(1)
    list.remove(list.rows[0]!)
    sendOldReply()
    await flushPromises()
    expect(getIds(list)).toEqual([2, 3, 4, 5, 6, 7])
  })

  test('does not show a removed row again while the server returns stale data, unless the list restarts', async () => {
    const list = await loadTwoPages()
    startChange()()
    list.remove(list.rows[0]!)
    returnToPage()
    await flushPromises()
    expect(getIds(list)).toEqual([2, 3, 4, 5, 6])
    // The server still sends row 1. A restart forgets which rows were removed, so it appears
    // again.
    await list.restart()
    expect(getIds(list)).toEqual([1, 2, 3])
  })

  test('does not show a removed row again when the list refreshes in the background, unless the page has reloaded the list', async () => {
    vi.useFakeTimers()
    startChange()()
    const list = await loadTwoPages()
    list.remove(list.rows[0]!)
    await vi.advanceTimersByTimeAsync(4000)
    // Two requests from the set-up and two from the refresh in the background, whose replies still
    // contain row 1.
    expect(requestPage).toHaveBeenCalledTimes(4)
    expect(getIds(list)).toEqual([2, 3, 4, 5, 6])
    // The user adds the removed item again.
    startChange()()
    void list.reload()
    await vi.advanceTimersByTimeAsync(4000)
    expect(getIds(list)).toEqual([1, 2, 3, 4, 5, 6])
    vi.useRealTimers()
  })

  test('loads another page immediately if a page contains no new rows because a row has moved', async () => {
    serverRows = Array.from({ length: 10 }, (_, index) => ({ id: index + 1 }))
    const list = usePagedList(requestPage, { pageSize: 3, getRows: (data) => data.result })
    await flushPromises()
    // The server still has all ten rows, so a page requested again because of this call may bring
    // only 1 to 3. Since `reachEnd` is called just once, the list must go on to 4 to 6 by itself.
    list.markRowMoved()
    reachEnd()
    await flushPromises()
    expect(getIds(list)).toEqual([1, 2, 3, 4, 5, 6])
  })
})
