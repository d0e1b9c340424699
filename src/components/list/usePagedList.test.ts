import { flushPromises } from '@vue/test-utils'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { AbortedError, NoResponseError, type Reply } from '@/api/request'
import { toast } from '@/common/feedback'
import { retryFailedRequests } from '@/common/failedRequests'
import { usePagedList } from './usePagedList'
import { withKeyword } from './withKeyword'

let reachEnd = () => {}
let comeBack = () => {}
let renew = () => {}
vi.mock('@/runtime', () => ({
  onReachBottom: (load: () => void) => void (reachEnd = load),
  onPullDownRefresh: () => {},
  onReturn: (load: () => void) => void (comeBack = load),
  onRefetch: (load: () => void) => void (renew = load),
}))
vi.mock('@/common/feedback', () => ({ toast: vi.fn() }))
beforeEach(() => vi.mocked(toast).mockClear())

const row = { id: 1 }
const good = <Data>(data: Data) => ({ code: 1, msg: '', data })

test.each([
  ['a list without a page size ends with an empty page', undefined, [[row, row], [row], []], 3],
  ['a list with one ends with a short page', 2, [[row, row], [row], [row]], 2],
])('%s', async (_, size, pages, asked) => {
  const ask = vi.fn(async (page: number) => good(pages[page - 1] ?? null))
  const list = usePagedList(ask, { pageSize: size })
  for (let times = 0; times < 6; times++) {
    await flushPromises()
    reachEnd()
  }
  expect(ask).toHaveBeenCalledTimes(asked)
  expect(list.rows).toHaveLength(pages.slice(0, asked).flatMap((rows) => rows ?? []).length)
})

test('a list whose server repeats its rows ends with a page that brings nothing new, also after a reload', async () => {
  const pages = [
    [{ id: 1 }, { id: 2 }],
    [{ id: 2 }, { id: 3 }],
  ]
  const ask = vi.fn(async (page: number) => good(pages[page - 1] ?? pages[1]!))
  const list = usePagedList(ask, { stopOnDuplicates: true })
  for (const asked of [3, 6]) {
    for (let times = 0; times < 4; times++) {
      await flushPromises()
      reachEnd()
    }
    expect(list).toMatchObject({ rows: [{ id: 1 }, { id: 2 }, { id: 3 }], ended: true })
    expect(ask).toHaveBeenCalledTimes(asked)
    void list.reload()
  }
})

test('the newest search wins, and a page that got no answer is asked for again, not skipped', async () => {
  let answer: (rows: { id: number }[]) => void = () => {}
  let text = '米'
  const ask = vi.fn(async (page: number) => {
    if (text === '米') return new Promise<Reply<{ id: number }[]>>((done) => (answer = (rows) => done(good(rows))))
    if (page === 2 && ask.mock.calls.length < 4) throw new AbortedError()
    return good([{ id: page }])
  })
  const list = usePagedList(ask)
  text = '面'
  void list.restart()
  await flushPromises()
  answer([{ id: 9 }])
  await flushPromises()
  expect(list.rows).toEqual([{ id: 1 }])

  reachEnd()
  await flushPromises()
  expect(list.failed).toBe(true)
  reachEnd()
  await list.retry()
  expect(list.rows).toEqual([{ id: 1 }, { id: 2 }])
})

test('rows that could not be loaded anew stay, and one reads that they may be old; after a deed that has its own words', async () => {
  const ask = vi.fn(async () => good([row]))
  const list = usePagedList(ask, { reloadOnShow: true })
  await flushPromises()
  ask.mockRejectedValue(new NoResponseError())
  renew()
  await flushPromises()
  expect(toast).not.toHaveBeenCalled()
  await list.reload()
  expect(toast).toHaveBeenCalledOnce()
  expect(list.rows).toEqual([row])
})

test('a word counts once it is searched for, not when the list is loaded again', async () => {
  const text = ref('米')
  const asked: string[] = []
  const search = async (page: number, word: string) => good(asked.push(`${word}${page}`) ? [row] : [])
  const list = usePagedList(withKeyword(text, search), { reloadOnShow: true })
  await flushPromises()
  text.value = '油'
  comeBack()
  await flushPromises()
  reachEnd()
  await flushPromises()
  await list.restart()
  expect(asked).toEqual(['米1', '米1', '米2', '油1'])
})

test('a refusal ends the list and is said once: in place of the rows, or in a toast below them', async () => {
  let code = 0
  const ask = vi.fn(async () => ({ code, msg: '还没有权限', data: code ? [row] : null }))
  const list = usePagedList(ask, { reloadOnShow: true })
  await flushPromises()
  expect(list).toMatchObject({ errorMessage: '还没有权限', failed: false, loading: false })
  expect(toast).not.toHaveBeenCalled()

  code = 1
  await list.restart()
  code = 0
  reachEnd()
  await flushPromises()
  reachEnd()
  // After a deed, its own words count.
  renew()
  await flushPromises()
  expect(ask).toHaveBeenCalledTimes(6)
  expect(toast).toHaveBeenCalledExactlyOnceWith('还没有权限')
  expect(list.rows).toEqual([row])
})

test('a refused reload leaves the list as it is, which goes on growing', async () => {
  let code = 1
  const ask = vi.fn(async (page: number) => ({ code, msg: '系统繁忙', data: [{ id: page }] }))
  const list = usePagedList(ask, { reloadOnShow: true })
  await flushPromises()
  code = 0
  comeBack()
  await flushPromises()
  expect(list).toMatchObject({ rows: [{ id: 1 }], ended: false })
  code = 1
  reachEnd()
  await flushPromises()
  expect(list.rows).toEqual([{ id: 1 }, { id: 2 }])
})

test('holes and words among the rows are none, and rows are made of the others', async () => {
  const answers: unknown[] = [[null, row, '', 7, { id: 2 }], {}]
  const ask = async () => good(answers.shift() as ({ id: number } | null)[] | null)
  const list = usePagedList(ask, { singlePage: true, getRows: (data) => data.map(({ id }) => ({ id: id * 10 })) })
  await flushPromises()
  expect(list.rows).toEqual([{ id: 10 }, { id: 20 }])
  await list.reload()
  expect(list).toMatchObject({ rows: [], failed: false })
})

test('a list that failed comes back with what else is tried again, and is asked for once', async () => {
  const ask = vi.fn(async () => good([row]))
  ask.mockRejectedValueOnce(new AbortedError()).mockRejectedValueOnce(new AbortedError())
  const list = usePagedList(ask, { singlePage: true })
  await flushPromises()
  list.retry()
  retryFailedRequests()
  await flushPromises()
  expect(ask).toHaveBeenCalledTimes(2)
  retryFailedRequests()
  await flushPromises()
  retryFailedRequests()
  expect(ask).toHaveBeenCalledTimes(3)
  expect(list.rows).toEqual([row])
})

test('an answer that cannot be read counts as failed', async () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  const list = usePagedList(async () => good({ total: 1 }), { getRows: () => JSON.parse('{') as { id: number }[] })
  await flushPromises()
  expect(list).toMatchObject({ failed: true, loading: false })
  expect(error).toHaveBeenCalledOnce()
})

describe('rows that change on the server', () => {
  let stored: { id: number }[] = []
  const ask = vi.fn(async (page: number) =>
    good({ result: stored.slice(page * 3 - 3, page * 3), total: stored.length }),
  )
  const ids = (list: { rows: { id: number }[] }) => list.rows.map(({ id }) => id)

  async function scrolled(size?: number) {
    ask.mockClear()
    stored = Array.from({ length: 10 }, (_, index) => ({ id: index + 1 }))
    const list = usePagedList(ask, { pageSize: size, getRows: (data) => data.result, reloadOnShow: true })
    await flushPromises()
    reachEnd()
    await flushPromises()
    expect(ids(list)).toEqual([1, 2, 3, 4, 5, 6])
    return list
  }

  test('whoever comes back finds as many rows as he left, as they are now', async () => {
    const list = await scrolled()
    stored = [{ id: 11 }, ...stored]
    comeBack()
    await flushPromises()
    expect(ids(list)).toEqual([11, 1, 2, 3, 4, 5])
    expect(list.data?.total).toBe(11)
    expect(ask).toHaveBeenCalledTimes(4)
  })

  test('whoever has come back and is near the end before the list has loaded anew gets the next page, and only that', async () => {
    const list = await scrolled()
    comeBack()
    reachEnd()
    await flushPromises()
    expect(ids(list)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9])
  })

  test.each([
    ['lost', () => ask.mockRejectedValueOnce(new AbortedError())],
    ['refused', () => ask.mockResolvedValueOnce({ ...good({ result: [], total: 0 }), code: 0 })],
  ])('whoever comes back to the end, where the next page was %s, gets it', async (_, fail) => {
    const list = await scrolled()
    fail()
    reachEnd()
    await flushPromises()
    comeBack()
    await flushPromises()
    expect(ids(list)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9])
  })

  test.each([
    ['one', 1, undefined],
    ['more than a page', 4, 3],
    ['a whole page', 3, undefined],
  ])('after %s left, none is skipped and none stands twice', async (_, count, size) => {
    const list = await scrolled(size)
    for (const gone of list.rows.slice(0, count)) {
      stored = stored.filter(({ id }) => id !== gone.id)
      list.remove(gone)
    }
    for (let times = 0; times < 4; times++) {
      reachEnd()
      await flushPromises()
    }
    expect(ids(list)).toEqual(stored.map(({ id }) => id))
  })

  test('a row goes by its id, also when the list has loaded anew since it was tapped', async () => {
    const list = await scrolled()
    const [tapped] = list.rows
    comeBack()
    await flushPromises()
    list.remove(tapped!)
    expect(ids(list)).toEqual([2, 3, 4, 5, 6])
  })

  test('a row that leaves before a lost page is asked for again makes none be skipped, nor does a refused reload', async () => {
    const list = await scrolled()
    ask.mockRejectedValueOnce(new AbortedError())
    reachEnd()
    await flushPromises()
    stored = stored.slice(1)
    list.remove(list.rows[0]!)
    list.retry()
    await flushPromises()
    expect(ids(list)).toEqual([2, 3, 4, 5, 6, 7])

    stored = stored.slice(1)
    list.remove(list.rows[0]!)
    void list.reload()
    ask.mockResolvedValueOnce({ ...good({ result: [], total: 0 }), code: 0 })
    void list.reload()
    await flushPromises()
    for (let times = 0; times < 3; times++) {
      reachEnd()
      await flushPromises()
    }
    expect(ids(list)).toEqual([3, 4, 5, 6, 7, 8, 9, 10])
  })

  test('what belongs elsewhere but still stands makes none be skipped', async () => {
    const list = await scrolled(3)
    stored = stored.slice(2)
    list.markRowMoved()
    list.markRowMoved()
    for (let times = 0; times < 3; times++) {
      reachEnd()
      await flushPromises()
    }
    expect(ids(list)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10])
  })

  test('what was on its way while a row left does not bring it back', async () => {
    const list = await scrolled()
    let answer = () => {}
    ask.mockImplementationOnce(async () => {
      const old = good({ result: stored.slice(0, 3), total: 10 })
      await new Promise<void>((done) => (answer = done))
      return old
    })
    comeBack()
    stored = stored.slice(1)
    list.remove(list.rows[0]!)
    answer()
    await flushPromises()
    expect(ids(list)).toEqual([2, 3, 4, 5, 6, 7])
  })

  test('the next page follows at once where the first comes again and makes the list no longer', async () => {
    stored = Array.from({ length: 10 }, (_, index) => ({ id: index + 1 }))
    const list = usePagedList(ask, { pageSize: 3, getRows: (data) => data.result })
    await flushPromises()
    list.markRowMoved()
    reachEnd()
    await flushPromises()
    expect(ids(list)).toEqual([1, 2, 3, 4, 5, 6])
  })
})
