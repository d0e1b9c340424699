/*
 * Runs `usePagedList` without a page or a server and checks when it stops asking, which of two
 * searches wins and how it recovers from a refused page. The mocked runtime hands the list's own
 * listener to `reachEnd`, so a test plays the scrolling user by calling it and flushes promises to
 * let the reply land.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { usePagedList } from './pagedList'

let reachEnd = () => {}
vi.mock('@/runtime', () => ({
  onReachBottom: (load: () => void) => void (reachEnd = load),
  onPullDownRefresh: () => {},
}))
vi.mock('@/common/feedback', () => ({ toast: () => {} }))

const row = { id: 1 }
const good = <Data>(data: Data) => ({ code: 1, msg: '', data })

test.each([
  ['a list without a page size ends with an empty page', undefined, [[row, row], [row], []], 3],
  ['a list with one ends with a short page', 2, [[row, row], [row], [row]], 2],
  ['a list of size 0 goes on after an empty page, until there is no data', 0, [[row], [], [row], null], 4],
])('%s', async (_, size, pages, asked) => {
  const ask = vi.fn(async (page: number) => good(pages[page - 1] ?? null))
  const list = usePagedList(ask, { size })
  // Six rounds are more than the longest case needs, so the count shows that the list stopped by
  // itself.
  for (let times = 0; times < 6; times++) {
    await flushPromises()
    reachEnd()
  }
  expect(ask).toHaveBeenCalledTimes(asked)
  expect(list.rows).toHaveLength(pages.slice(0, asked).flatMap((rows) => rows ?? []).length)
})

test('the newest search wins, and a refused page is asked for again, not skipped', async () => {
  let answer: (rows: { id: number }[]) => void = () => {}
  let text = '米'
  const ask = vi.fn((page: number) => {
    if (text === '米')
      return new Promise<ReturnType<typeof good<{ id: number }[]>>>((done) => (answer = (rows) => done(good(rows))))
    // The third call, the first for page 2, is refused; the fourth succeeds.
    return Promise.resolve(page === 2 && ask.mock.calls.length < 4 ? { ...good([]), code: 0 } : good([{ id: page }]))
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
  // Does nothing while `failed` is set. Otherwise this call and the retry would both append page
  // 2.
  reachEnd()
  await list.retry()
  expect(list.rows).toEqual([{ id: 1 }, { id: 2 }])
})
