import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { AbortedError, NoResponseError, type Reply } from '@/api/request'
import { startChange } from '@/api/staleData'
import { retryFailedRequests } from '@/common/failedRequests'
import { toast } from '@/common/feedback'
import { $emit } from '@/runtime/events'
import { store } from '@/store'
import { useAsyncData } from './useAsyncData'

let emitShow = () => {}
let emitRefetch = async () => {}
/** Does what `submit` does before it sends an action: waits for the data of the page. */
let waitBeforeSubmit = async () => {}
let reloadBeforePayment = async () => {}
vi.mock('@/runtime', () => ({
  onPullDownRefresh: () => {},
  onBeforePayment: (listener: () => Promise<void>) => void (reloadBeforePayment = listener),
  onBeforeSubmit: (listener: () => Promise<void>) => void (waitBeforeSubmit = listener),
  onShow: (listener: () => void) => void (emitShow = listener),
  onRefetch: (listener: () => Promise<void>) => void (emitRefetch = listener),
}))
vi.mock('@/common/feedback', () => ({ toast: vi.fn() }))
beforeEach(() => vi.mocked(toast).mockClear())

const successReply = { code: 1, msg: '', data: { name: '米' } }
const errorReply = { code: 0, msg: '商品已下架', data: null }
const failRequest = () => Promise.reject(new AbortedError())

test('shows an error message in place of missing data, but as a toast if there is older data', async () => {
  const request = vi.fn<() => Promise<Reply<{ name: string } | null>>>().mockResolvedValue(errorReply)
  const source = useAsyncData(request, { reloadOnShow: true })
  // The opening page emits this event as well, which must not load the data twice.
  emitShow()
  await flushPromises()
  // One request and one retry, because the server may only have been busy.
  expect(request).toHaveBeenCalledTimes(2)
  expect(source).toMatchObject({ data: undefined, loading: false, errorMessage: '商品已下架' })
  expect(toast).not.toHaveBeenCalled()

  request.mockResolvedValueOnce(successReply)
  await source.reload()
  request.mockResolvedValueOnce(errorReply)
  await source.reload()
  expect(source).toMatchObject({ data: successReply.data, errorMessage: '' })
  expect(toast).toHaveBeenCalledExactlyOnceWith('商品已下架')

  // After a failed action, the action's own error message is visible, so there is no second toast.
  request.mockResolvedValueOnce(errorReply)
  await emitRefetch()
  expect(request).toHaveBeenCalledTimes(5)
  expect(toast).toHaveBeenCalledOnce()
})

test('lets the user retry after no response and after an invalid reply', async () => {
  const consoleError = vi.spyOn(console, 'error').mockReturnValue()
  const responses = [failRequest, () => JSON.parse('{'), () => successReply]
  const source = useAsyncData(async () => responses.shift()!())
  await flushPromises()
  expect(source).toMatchObject({ failed: true, loading: false })
  await source.reload()
  expect(source).toMatchObject({ failed: true, loading: false })
  expect(consoleError).toHaveBeenCalledOnce()
  await source.reload()
  expect(source).toMatchObject({ failed: false, data: successReply.data })
})

test('keeps a change that the page makes during a request', async () => {
  let serverRecord = { name: '米' }
  const source = useAsyncData(async () => ({ ...successReply, data: serverRecord }), { reloadOnShow: true })
  await flushPromises()
  emitShow()
  source.data = serverRecord = { name: '面' }
  await flushPromises()
  expect(source).toMatchObject({ data: { name: '面' }, loading: false })
})

test('repeats all failed requests of a page after one retry, each of them once', async () => {
  const replies = { retried: [undefined, successReply], alsoFailed: [undefined, successReply], loaded: [successReply] }
  const [retried, alsoFailed, loaded] = Object.values(replies).map((remainingReplies) => {
    const request = vi.fn(async () => remainingReplies.shift() ?? failRequest())
    return { request, source: useAsyncData(request) }
  })
  await flushPromises()
  void retried!.source.reload()
  retryFailedRequests()
  await flushPromises()
  expect([retried, alsoFailed, loaded].map((item) => item!.request.mock.calls.length)).toEqual([2, 2, 1])
  expect(alsoFailed!.source).toMatchObject({ failed: false, data: successReply.data })
})

test('keeps the old data if the server sends text or a number, but not if it sends null', async () => {
  const payloads: unknown[] = ['服务繁忙', successReply.data, 5, null]
  const source = useAsyncData(async () => ({ ...successReply, data: payloads.shift() as { name: string } | null }))
  await flushPromises()
  expect(source).toMatchObject({ data: undefined, failed: true })
  await source.reload()
  await source.reload()
  expect(source).toMatchObject({ data: successReply.data, failed: true })
  await source.reload()
  expect(source).toMatchObject({ data: null, failed: false })
})

test('transforms only valid data, neither an error reply nor text', async () => {
  const replies: unknown[] = [errorReply, errorReply, { ...successReply, data: '服务繁忙' }, successReply]
  const request = async () => replies.shift() as Reply<{ name: string } | null>
  const source = useAsyncData(request, { transform: (data) => ({ title: data?.name }) })
  await flushPromises()
  expect(source).toMatchObject({ data: undefined, errorMessage: '商品已下架' })
  await source.reload()
  expect(source).toMatchObject({ data: undefined, failed: true })
  await source.reload()
  expect(source).toMatchObject({ data: { title: '米' }, failed: false })
})

test('stops an action if the data is still missing after another request, but not after an error message', async () => {
  const responses: (() => unknown)[] = [failRequest, failRequest, () => successReply]
  const request = vi.fn(async () => responses.shift()!() as Reply<object | null>)
  const source = useAsyncData(request)
  await expect(waitBeforeSubmit()).rejects.toBeInstanceOf(AbortedError)
  await waitBeforeSubmit()
  expect(source.data).toEqual(successReply.data)
  await waitBeforeSubmit()
  expect(request).toHaveBeenCalledTimes(3)

  // The server may return an error each time because the user has no such record. Actions have to work all the same.
  const errorReplies = Array<Reply<object | null>>(4).fill(errorReply)
  const busySource = useAsyncData(async () => errorReplies.pop() ?? successReply)
  await waitBeforeSubmit()
  await waitBeforeSubmit()
  expect(busySource.data).toBeUndefined()
  await waitBeforeSubmit()
  expect(busySource.data).toEqual(successReply.data)
})

test('makes an action wait for a running reload, and lets it continue with the old data after an error message', async () => {
  let sendReply: (reply: unknown) => void = () => {}
  const source = useAsyncData(
    () => new Promise<Reply<object | null>>((resolve) => (sendReply = resolve as typeof sendReply)),
  )
  const replyWith = async (reply: unknown) => {
    await flushPromises()
    sendReply(reply)
    await flushPromises()
  }
  await replyWith(successReply)
  const newerReply = { ...successReply, data: { name: '面' } }
  void source.reload()
  const onReady = vi.fn()
  void waitBeforeSubmit().then(onReady)
  await flushPromises()
  expect(onReady).not.toHaveBeenCalled()
  await replyWith(newerReply)
  expect([onReady.mock.calls.length, source.data]).toEqual([1, newerReply.data])

  const textReply = { ...successReply, data: '系统繁忙' }
  void source.reload()
  await replyWith(textReply)
  const waitError = waitBeforeSubmit().catch((error: unknown) => error)
  await replyWith(textReply)
  expect(await waitError).toBeInstanceOf(AbortedError)

  const waitAfterError = waitBeforeSubmit()
  await replyWith(errorReply)
  await waitAfterError
  expect(source.data).toEqual(newerReply.data)
})

test('reloads data after an action if it has loaded since the tap or is still loading', async () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(1)
  const request = vi.fn(async () => successReply)
  const source = useAsyncData(request, { reloadOnShow: true })
  await flushPromises()
  $emit('submitted', 2)
  expect(request).toHaveBeenCalledTimes(1)
  $emit('submitted', 0)
  await flushPromises()
  expect(request).toHaveBeenCalledTimes(2)
  void source.reload()
  $emit('submitted', 2)
  expect(request).toHaveBeenCalledTimes(4)
  await flushPromises()
  clock.mockRestore()
})

test('loads data again in the background if it has loaded during a change or up to three seconds later', async () => {
  vi.useFakeTimers()
  const records = { order: '待支付', form: '旧地址', newOrder: '' }
  async function loadRecord(name: keyof typeof records): Promise<Reply<{ text: string } | null>> {
    const text = records[name]
    await new Promise((resolve) => setTimeout(resolve, 50))
    return text ? { ...successReply, data: { text } } : errorReply
  }
  const endChange = startChange()
  const sources = {
    order: useAsyncData(() => loadRecord('order'), { reloadOnShow: true }),
    editedOrder: useAsyncData(() => loadRecord('order'), { reloadOnShow: true }),
    form: useAsyncData(() => loadRecord('form')),
    newOrder: useAsyncData(() => loadRecord('newOrder')),
  }
  const getTexts = () => Object.values(sources).map(({ data }) => data?.text)
  await vi.advanceTimersByTimeAsync(5000)
  endChange()
  Object.assign(records, { order: '已支付', form: '新地址', newOrder: '新订单' })
  await vi.advanceTimersByTimeAsync(2900)
  expect(getTexts()).toEqual(['待支付', '待支付', '旧地址', undefined])

  await vi.advanceTimersByTimeAsync(120)
  expect(sources.order.loading).toBe(false)
  sources.editedOrder.data = { text: '已收货' }
  await vi.advanceTimersByTimeAsync(100)
  expect(getTexts()).toEqual(['已支付', '已收货', '旧地址', '新订单'])
  expect(sources.newOrder.errorMessage).toBe('')
  vi.useRealTimers()
})

test('loads the data again before a payment, and stops the payment if this fails', async () => {
  const request = vi.fn<() => Promise<Reply<{ name: string } | null>>>().mockResolvedValue(errorReply)
  const source = useAsyncData(request, { reloadOnShow: true })
  await flushPromises()
  request.mockClear()
  // The order doesn't depend on data that the server has never sent.
  await reloadBeforePayment()
  expect(request).not.toHaveBeenCalled()

  request.mockResolvedValue(successReply)
  await source.reload()
  request.mockResolvedValueOnce({ ...successReply, data: { name: '面' } })
  await reloadBeforePayment()
  expect(source.data).toEqual({ name: '面' })
  // A single error may only mean that the server is busy.
  request.mockResolvedValueOnce(errorReply)
  await reloadBeforePayment()
  request.mockResolvedValueOnce(errorReply).mockResolvedValueOnce(errorReply)
  await expect(reloadBeforePayment()).rejects.toBeInstanceOf(AbortedError)
  request.mockRejectedValueOnce(new NoResponseError())
  await expect(reloadBeforePayment()).rejects.toBeInstanceOf(AbortedError)
  expect(vi.mocked(toast).mock.calls).toEqual([['商品已下架'], ['网络不太好，请稍后再试']])
  expect(source).toMatchObject({ data: successReply.data, failed: false })
})

test('asks guests to log in, and loads the data after the login', async () => {
  const expiredReply = { code: 401, msg: 'token已过期', data: null }
  const getErrorState = async (reply: Reply<object | null>) => {
    const source = useAsyncData(async () => reply, { errorMessage: false })
    await flushPromises()
    return [source.errorMessage, source.needsLogin]
  }
  expect([await getErrorState(errorReply), await getErrorState(expiredReply)]).toEqual([
    ['商品已下架', false],
    ['请先登录', true],
  ])

  store.login = false
  const replies: Reply<object | null>[] = [expiredReply, successReply]
  const source = useAsyncData(async () => replies.shift()!)
  await flushPromises()
  store.login = true
  await flushPromises()
  expect(source).toMatchObject({ data: successReply.data, needsLogin: false })
})
