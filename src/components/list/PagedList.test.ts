/*
 * Checks how many rows `PagedList` renders and what it tells screen readers. `openPage` mounts it
 * with a real `usePagedList` over an in-memory array, which the tests change between loads. The
 * runtime hooks are mocked, and only the listeners for the page end are kept, so `reachEnd` can
 * call them directly. The announcement cases run on fake timers and sample the status text while
 * time advances.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { $emit } from '@/runtime/events'
import PagedList from './PagedList.vue'
import { usePagedList } from './usePagedList'

/**
 * Mock factories run before the module's ordinary constants exist, so the set they use must be
 * hoisted as well.
 */
const endListeners = vi.hoisted(() => new Set<() => void>())
vi.mock('@/runtime', () => ({
  onReachBottom: (listener: () => void) => endListeners.add(listener),
  onPullDownRefresh: () => {},
  onReturn: () => {},
  onRefetch: () => {},
}))
vi.mock('@/runtime/login', () => ({ openLoginPage: () => {} }))
afterEach(() => void vi.useRealTimers())

/** Opens a page with a list of `count` payments, which the server returns in one reply. */
async function openPage(count: number, props = {}) {
  // Pages of earlier tests stay mounted, and their listeners would otherwise react to `reachEnd`
  // too.
  endListeners.clear()
  let payments = Array.from({ length: count }, (_, index) => ({ id: index + 1 }))
  // `load` reads `payments` at the time of the call, so a changed array shows up only with the
  // next reload or restart.
  const load = async () => ({ code: 1, msg: '', data: payments })
  let list!: ReturnType<typeof usePagedList<{ id: number }[]>>
  const page = mount(
    defineComponent(() => {
      list = usePagedList(load, { singlePage: true })
      return () =>
        h(PagedList, { list, ...props }, { default: ({ row }: { row: object }) => h('p', JSON.stringify(row)) })
    }),
  )
  await flushPromises()
  return {
    list,
    addPayment: () => (payments = [{ id: 0 }, ...payments]),
    removeAllPayments: () => (payments = []),
    getAnnouncement: () => page.get('[role=status]').text(),
    async reachEnd() {
      endListeners.forEach((listener) => listener())
      await flushPromises()
    },
    countRows: () => page.findAll('p').length,
    isEndTextVisible: () => page.text().includes('没有更多了'),
  }
}

test('renders more rows of a long list near its end, and shows the end text only below the last row', async () => {
  const { list, countRows, isEndTextVisible, reachEnd } = await openPage(250)
  expect([countRows(), isEndTextVisible()]).toEqual([100, false])
  // 249 rows remain, and the 101st moves up into the rendered part, which keeps the count at 100.
  list.remove(list.rows[0]!)
  await flushPromises()
  expect(countRows()).toBe(100)
  await reachEnd()
  expect([countRows(), isEndTextVisible()]).toEqual([200, false])
  // The server still has the removed payment, so the reload brings the list back to 250 rows. The
  // user's place is kept at 200 rendered rows, whereas `restart` below goes back to 100.
  await list.reload()
  expect(countRows()).toBe(200)
  await reachEnd()
  expect([countRows(), isEndTextVisible()]).toEqual([250, true])
  await list.restart()
  await flushPromises()
  expect(countRows()).toBe(100)
})

test('shows the row that a reload adds while the user is at the end', async () => {
  const { list, addPayment, countRows, reachEnd } = await openPage(100)
  // All 100 rows are already rendered, so this adds none, but the 101st row must appear after the
  // reload without scrolling again.
  await reachEnd()
  addPayment()
  await list.reload()
  await flushPromises()
  expect(countRows()).toBe(101)
})

test('renders all rows at once with renderAll', async () => {
  const { countRows, isEndTextVisible } = await openPage(250, { renderAll: true })
  expect([countRows(), isEndTextVisible()]).toEqual([250, true])
})

type OpenedPage = Awaited<ReturnType<typeof openPage>>
const tap = () => document.body.click()
const typeLetter = () => document.body.dispatchEvent(new Event('input'))
const search = ({ list }: OpenedPage) => {
  tap()
  return list.restart()
}
test.each<[string, (page: OpenedPage) => unknown, string[]]>([
  ['nothing when the page opens', () => {}, []],
  ['how many rows a search has found', search, ['已加载3条']],
  [
    'the same result of two searches twice',
    async (page) => {
      await search(page)
      await vi.advanceTimersByTimeAsync(3000)
      await search(page)
    },
    ['已加载3条', '已加载3条'],
  ],
  [
    'that a search has found nothing',
    (page) => {
      page.removeAllPayments()
      return search(page)
    },
    ['没有找到账单'],
  ],
  [
    'only the last result if each letter starts a search',
    async ({ list }) => {
      // The four searches start 900 ms apart, and together they may produce only one announcement.
      for (let letter = 0; letter < 4; letter++) {
        typeLetter()
        await list.restart()
        await vi.advanceTimersByTimeAsync(900)
      }
    },
    ['已加载3条'],
  ],
  [
    'nothing when the list loads again after an action',
    ({ list }) => {
      tap()
      // The event marks the tap as an action that was sent, so the restart after it no longer
      // counts as a search.
      $emit('submitted', 0)
      return list.restart()
    },
    [],
  ],
  [
    'nothing when the last row is removed',
    ({ list }) => {
      tap()
      for (const row of list.rows) list.remove(row)
    },
    [],
  ],
])('tells screen readers %s', async (_, act, expectedAnnouncements) => {
  vi.useFakeTimers()
  // Ignore the taps of previous tests.
  $emit('submitted', 0)
  const page = await openPage(3, { empty: '没有找到账单' })
  const announcements: string[] = []
  let previousText = ''
  // A text is recorded when it differs from the previous sample. Two equal results therefore count
  // twice only if the status was empty in between.
  const timer = setInterval(() => {
    const text = page.getAnnouncement()
    if (text && text !== previousText) announcements.push(text)
    previousText = text
  }, 20)
  await act(page)
  // Gives a delayed announcement time to appear before the sampling stops.
  await vi.advanceTimersByTimeAsync(5000)
  clearInterval(timer)
  expect(announcements).toEqual(expectedAnnouncements)
})
