import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { retryFailedRequests } from '@/common/failedRequests'
import { AbortedError, type Reply } from '@/api/request'
import { toast } from '@/common/feedback'
import { $emit } from '@/runtime/events'
import { store } from '@/store'
import { useAsyncData } from './useAsyncData'

let show = () => {}
let renew = async () => {}
let deed = async () => {}
vi.mock('@/runtime', () => ({
  onPullDownRefresh: () => {},
  onBeforeSubmit: (listener: () => Promise<void>) => void (deed = listener),
  onShow: (listener: () => void) => void (show = listener),
  onRefetch: (listener: () => Promise<void>) => void (renew = listener),
}))
vi.mock('@/common/feedback', () => ({ toast: vi.fn() }))
beforeEach(() => vi.mocked(toast).mockClear())

const good = { code: 1, msg: '', data: { name: '米' } }
const refusal = { code: 0, msg: '商品已下架', data: null }

test('a refusal stands in place of what is missing, and in a toast above what was there before', async () => {
  const ask = vi.fn<() => Promise<Reply<{ name: string } | null>>>().mockResolvedValue(refusal)
  const loaded = useAsyncData(ask, { reloadOnShow: true })
  // The page that opens.
  show()
  await flushPromises()
  // It may only have been busy.
  expect(ask).toHaveBeenCalledTimes(2)
  expect(loaded).toMatchObject({ data: undefined, loading: false, errorMessage: '商品已下架' })
  expect(toast).not.toHaveBeenCalled()

  ask.mockResolvedValueOnce(good)
  await loaded.reload()
  ask.mockResolvedValueOnce(refusal)
  await loaded.reload()
  expect(loaded).toMatchObject({ data: good.data, errorMessage: '' })
  expect(toast).toHaveBeenCalledExactlyOnceWith('商品已下架')

  // After a deed, its own words count.
  ask.mockResolvedValueOnce(refusal)
  await renew()
  expect(ask).toHaveBeenCalledTimes(5)
  expect(toast).toHaveBeenCalledOnce()
})

test('no answer, and one that cannot be read, can be tried again', async () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  const answers = [() => Promise.reject(new AbortedError()), () => JSON.parse('{'), () => good]
  const loaded = useAsyncData(async () => answers.shift()!())
  await flushPromises()
  expect(loaded).toMatchObject({ failed: true, loading: false })
  await loaded.reload()
  expect(loaded).toMatchObject({ failed: true, loading: false })
  expect(error).toHaveBeenCalledOnce()
  await loaded.reload()
  expect(loaded).toMatchObject({ failed: false, data: good.data })
})

test('what the page has changed while an answer was on its way is not undone by it', async () => {
  let stored = { name: '米' }
  const loaded = useAsyncData(async () => ({ ...good, data: stored }), { reloadOnShow: true })
  await flushPromises()
  show()
  loaded.data = stored = { name: '面' }
  await flushPromises()
  expect(loaded).toMatchObject({ data: { name: '面' }, loading: false })
})

test('who tries one thing again gets the others that failed beside it, each asked for once', async () => {
  const answers = { shown: [undefined, good], beside: [undefined, good], there: [good] }
  const [shown, beside, there] = Object.values(answers).map((replies) => {
    const ask = vi.fn(async () => replies.shift() ?? Promise.reject(new AbortedError()))
    return { ask, loaded: useAsyncData(ask) }
  })
  await flushPromises()
  void shown!.loaded.reload()
  retryFailedRequests()
  await flushPromises()
  expect([shown, beside, there].map((one) => one!.ask.mock.calls.length)).toEqual([2, 2, 1])
  expect(beside!.loaded).toMatchObject({ failed: false, data: good.data })
})

test('a word in place of a record counts as failed and leaves the good one; nothing at all takes its place', async () => {
  const answers: unknown[] = ['服务繁忙', good.data, 5, null]
  const loaded = useAsyncData(async () => ({ ...good, data: answers.shift() as { name: string } | null }))
  await flushPromises()
  expect(loaded).toMatchObject({ data: undefined, failed: true })
  await loaded.reload()
  await loaded.reload()
  expect(loaded).toMatchObject({ data: good.data, failed: true })
  await loaded.reload()
  expect(loaded).toMatchObject({ data: null, failed: false })
})

test('what the page makes of a record is made neither of a refusal nor of a word', async () => {
  const answers: unknown[] = [refusal, refusal, { ...good, data: '服务繁忙' }, good]
  const ask = async () => answers.shift() as Reply<{ name: string } | null>
  const loaded = useAsyncData(ask, { transform: (data) => ({ title: data?.name }) })
  await flushPromises()
  expect(loaded).toMatchObject({ data: undefined, errorMessage: '商品已下架' })
  await loaded.reload()
  expect(loaded).toMatchObject({ data: undefined, failed: true })
  await loaded.reload()
  expect(loaded).toMatchObject({ data: { title: '米' }, failed: false })
})

test('a deed waits for what is known, asks once more for what is not, and is not done while that is lost', async () => {
  const lost = () => Promise.reject(new AbortedError())
  const answers: (() => unknown)[] = [lost, lost, () => good]
  const ask = vi.fn(async () => answers.shift()!() as Reply<object | null>)
  const loaded = useAsyncData(ask)
  await expect(deed()).rejects.toBeInstanceOf(AbortedError)
  await deed()
  expect(loaded.data).toEqual(good.data)
  await deed()
  expect(ask).toHaveBeenCalledTimes(3)

  // Who has none may be refused each time, and must get on all the same; who was refused in a bad moment gets it now.
  const refusals = Array<Reply<object | null>>(4).fill(refusal)
  const busy = useAsyncData(async () => refusals.pop() ?? good)
  await deed()
  await deed()
  expect(busy.data).toBeUndefined()
  await deed()
  expect(busy.data).toEqual(good.data)
})

test('a deed waits for the latest answer, is not done while that is lost, and goes on with what stood there after a refusal', async () => {
  let answer: (given: unknown) => void = () => {}
  const loaded = useAsyncData(() => new Promise<Reply<object | null>>((done) => (answer = done as typeof answer)))
  const answered = async (given: unknown) => {
    await flushPromises()
    answer(given)
    await flushPromises()
  }
  await answered(good)
  const newer = { ...good, data: { name: '面' } }
  void loaded.reload()
  const done = vi.fn()
  void deed().then(done)
  await flushPromises()
  expect(done).not.toHaveBeenCalled()
  await answered(newer)
  expect([done.mock.calls.length, loaded.data]).toEqual([1, newer.data])

  const word = { ...good, data: '系统繁忙' }
  void loaded.reload()
  await answered(word)
  const lost = deed().catch((error: unknown) => error)
  await answered(word)
  expect(await lost).toBeInstanceOf(AbortedError)

  const refused = deed()
  await answered(refusal)
  await refused
  expect(loaded.data).toEqual(newer.data)
})

test('what came since a deed was tapped, or is on its way, is asked for again once it is done', async () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(1)
  const ask = vi.fn(async () => good)
  const loaded = useAsyncData(ask, { reloadOnShow: true })
  await flushPromises()
  $emit('submitted', 2)
  expect(ask).toHaveBeenCalledTimes(1)
  $emit('submitted', 0)
  await flushPromises()
  expect(ask).toHaveBeenCalledTimes(2)
  void loaded.reload()
  $emit('submitted', 2)
  expect(ask).toHaveBeenCalledTimes(4)
  await flushPromises()
  clock.mockRestore()
})

test('what is refused for want of a login comes once somebody has signed in', async () => {
  const ended = { code: 401, msg: 'token已过期', data: null }
  const says = async (reply: Reply<object | null>) => {
    const loaded = useAsyncData(async () => reply, { errorMessage: '' })
    await flushPromises()
    return [loaded.errorMessage, loaded.needsLogin]
  }
  expect([await says(refusal), await says(ended)]).toEqual([
    ['商品已下架', false],
    ['请先登录', true],
  ])

  store.login = false
  const answers: Reply<object | null>[] = [ended, good]
  const loaded = useAsyncData(async () => answers.shift()!)
  await flushPromises()
  store.login = true
  await flushPromises()
  expect(loaded).toMatchObject({ data: good.data, needsLogin: false })
})
