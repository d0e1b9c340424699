/*
 * Runs the recording with its real storage, store and tracking code, while the server's replies,
 * the page functions and the toasts are mocked and the clock is faked. The tests call `record` and
 * `finish` as a page would, let time pass with `drive`, and compare `state()`, which puts what
 * pages see beside whether the phone is being followed. Storage and tracking outlive a test, so
 * the hooks clear them in between.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { isTracking, stopTracking } from '@/platform/tracking'
import type { TrajectoryPoint } from '@/records/place'
import { store } from '@/store'
import { finish, record, useRecording } from './recording'

/**
 * Vitest moves `vi.mock` above the imports, so the variables that its factories use must be
 * hoisted as well.
 */
const { back, shown } = vi.hoisted(() => ({ back: vi.fn(), shown: [] as (() => unknown)[] }))
vi.mock('@/runtime', async (original) => ({
  ...(await original<object>()),
  back,
  createPageCheck: () => () => true,
  onRefetch: () => {},
  // Keeps the listener that `useRecording` hands over, so that a test can show the page by calling
  // `shown[0]`.
  onShow: (listener: () => unknown) => shown.push(listener),
}))
vi.mock('@/common/feedback', () => ({
  toast: vi.fn(),
  toastSuccess: vi.fn(),
  toastError: vi.fn(),
  showConfirm: vi.fn(),
  getToastCloser: () => () => {},
  $Loading: vi.fn(),
}))
vi.mock('@/platform/lazyVant', () => ({ showNotify: vi.fn() }))

const yes = { code: 1, msg: '', data: null }
const no = { code: 0, msg: '稍后再试', data: null }
vi.spyOn(api.user, 'setCid').mockResolvedValue(yes)
const send = vi.spyOn(api.door, 'upGuiji')
const end = vi.spyOn(api.door, 'upGuijiEnd')
const order = vi.spyOn(api.door, 'zizhuOrderDetail')

const login = (id: number) => store.loginIn({ token: `token-${id}`, user_info: { id } })
/** The phone names a place at once, and another every five seconds. */
const drive = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
const recording = useRecording()
const state = () => [
  recording.value.order?.order_id,
  recording.value.points.length,
  store.trajectoriesShow,
  isTracking(),
]

beforeEach(() => {
  vi.useFakeTimers()
  // The second test leaves the way of order 70 in the storage. Without this, `record` would go on
  // with it in the third, where it has to begin anew.
  localStorage.clear()
  login(1)
  send.mockResolvedValue(yes)
  end.mockResolvedValue(yes)
})
afterEach(() => {
  stopTracking()
  vi.useRealTimers()
  vi.clearAllMocks()
})

test('a way is recorded on after the app was closed, and deleted once its end is accepted', async () => {
  await record(70, 7)
  await drive(7)
  // One point came at 0 seconds and one at 5.
  expect(state()).toEqual([70, 2, true, true])
  // The app is closed and opened again.
  stopTracking()
  store.setTrajectoriesShow(false)
  await drive(20)
  await record(70, 7)
  await drive(2)
  // Going on added a third point at once. The 20 seconds without tracking added none.
  expect(state()).toEqual([70, 3, true, true])

  send.mockResolvedValueOnce(no)
  await finish(70, 7)
  // As the points were refused, `upGuijiEnd` wasn't even called.
  expect([end.mock.calls.length, ...state()]).toEqual([0, 70, 3, true, true])
  end.mockResolvedValueOnce(no)
  await finish(70, 7)
  expect([back.mock.calls.length, ...state()]).toEqual([0, 70, 3, true, true])
  await finish(70, 7)
  expect([back.mock.calls.length, ...state()]).toEqual([1, undefined, 0, false, false])

  const { order_id, content } = send.mock.lastCall![0] as { order_id: number; content: string }
  expect([order_id, end.mock.lastCall]).toEqual([70, [{ order_id: 7 }]])
  const points = JSON.parse(content) as TrajectoryPoint[]
  expect(points.map(({ time }) => time)).toEqual(points.map(({ time }) => time).toSorted())
  expect(points).toHaveLength(3)
})

test('a way waits for its driver, while the next user of the phone records his own', async () => {
  await record(70, 7)
  await drive(7)
  login(2)
  await flushPromises()
  expect(state()).toEqual([undefined, 0, false, false])
  await record(80, 8)
  await drive(1)
  expect(state()).toEqual([80, 1, true, true])
  // His own end comes late, when the first is back.
  let answer!: (reply: typeof yes) => void
  end.mockReturnValueOnce(new Promise((done) => (answer = done)))
  const ending = finish(80, 8)
  // Lets `finish` get as far as `upGuijiEnd`, which now waits for `answer`.
  await flushPromises()
  login(1)
  answer(yes)
  await ending
  // The late yes belongs to order 80, but the storage now shows order 70, so `finish` deletes
  // nothing.
  expect(state()).toEqual([70, 2, false, false])
})

test('a way that the phone did not begin to follow blocks no other, and one that was to go on keeps its points', async () => {
  const refuse = () =>
    vi.spyOn(globalThis, 'setInterval').mockImplementationOnce(() => {
      throw new Error('refused')
    })
  refuse()
  await record(70, 7)
  expect(state()).toEqual([undefined, 0, false, false])
  await record(80, 8)
  await drive(7)
  stopTracking()
  refuse()
  // The storage already holds this way, so the failed start doesn't make `record` forget it.
  await record(80, 8)
  expect(state().slice(0, 2)).toEqual([80, 2])
})

test('an end that was accepted without an answer makes room for the next way', async () => {
  await record(70, 7)
  order.mockResolvedValueOnce({ ...yes, data: { guiji_status: 0 } })
  await shown[0]!()
  expect(state()).toEqual([70, 1, true, true])
  order.mockResolvedValueOnce({ ...yes, data: { guiji_status: 1 } })
  await shown[0]!()
  expect(state()).toEqual([undefined, 0, false, false])
})
