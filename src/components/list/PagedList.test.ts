import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import PagedList from './PagedList.vue'
import { usePagedList } from './usePagedList'

const endListeners = vi.hoisted(() => new Set<() => void>())
vi.mock('@/runtime', () => ({
  onReachBottom: (listener: () => void) => endListeners.add(listener),
  onPullDownRefresh: () => {},
  onReturn: () => {},
  onRefetch: () => {},
}))
vi.mock('@/runtime/login', () => ({ openLoginPage: () => {} }))

/** Opens a page with a list of `count` payments, which the server returns in one reply. */
async function openPage(count: number, props = {}) {
  endListeners.clear()
  let payments = Array.from({ length: count }, (_, index) => ({ id: index + 1 }))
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
  list.remove(list.rows[0]!)
  await flushPromises()
  expect(countRows()).toBe(100)
  await reachEnd()
  expect([countRows(), isEndTextVisible()]).toEqual([200, false])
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
