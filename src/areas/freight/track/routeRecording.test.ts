/*
 * Tests the recording from start to finish with the real storage, store and tracking code. The
 * server's replies, the page functions and the dialogs are mocked, and fake timers stand in for
 * the journey. `getState()` gathers the route's id, the number of points, the store's flag and
 * whether the phone is tracking, so one comparison shows whether all four agree. The check for
 * obsolete recordings runs when a test calls the captured show listener.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { askYesNo } from '@/common/feedback'
import { isTrackingRoute, stopRouteTracking } from '@/platform/tracking'
import type { TrajectoryPoint } from '@/records/place'
import { store } from '@/store'
import { finishRouteRecordingAndGoBack, startRouteRecording, useRouteRecording } from './routeRecording'

const { back, showListeners } = vi.hoisted(() => ({ back: vi.fn(), showListeners: [] as (() => unknown)[] }))
vi.mock('@/runtime', async (original) => ({
  ...(await original<object>()),
  back,
  // Every page counts as still open, so no test covers a driver who leaves the page during a
  // request.
  createPageCheck: () => () => true,
  onRefetch: () => {},
  // `useRouteRecording` is called once below, so `showListeners[0]` is its check for obsolete
  // recordings. The array is no mock, so `vi.clearAllMocks` doesn't empty it.
  onShow: (listener: () => unknown) => showListeners.push(listener),
}))
vi.mock('@/common/feedback', () => ({
  toast: vi.fn(),
  toastSuccess: vi.fn(),
  toastError: vi.fn(),
  showConfirm: vi.fn(),
  askYesNo: vi.fn(),
  createToastCloser: () => () => {},
  $Loading: vi.fn(),
}))
vi.mock('@/platform/lazyVant', () => ({ showNotify: vi.fn() }))

const successReply = { code: 1, msg: '', data: null }
const errorReply = { code: 0, msg: '稍后再试', data: null }
vi.spyOn(api.user, 'setCid').mockResolvedValue(successReply)
const uploadRoute = vi.spyOn(api.door, 'upGuiji')
const completeRoute = vi.spyOn(api.door, 'upGuijiEnd')
const loadOrder = vi.spyOn(api.door, 'zizhuOrderDetail')

const logIn = (id: number) => store.loginIn({ token: `token-${id}`, user_info: { id } })
/** Lets time pass. The mocked phone reports its location immediately and then every five seconds. */
const drive = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
const recording = useRouteRecording()
const getState = () => [
  recording.value.order?.order_id,
  recording.value.points.length,
  store.trajectoriesShow,
  isTrackingRoute(),
]

beforeEach(() => {
  vi.useFakeTimers()
  // The storage must be empty before each test, because a recording left in it would make
  // `startRouteRecording` continue instead of starting a new one.
  localStorage.clear()
  logIn(1)
  uploadRoute.mockResolvedValue(successReply)
  completeRoute.mockResolvedValue(successReply)
})
afterEach(() => {
  stopRouteTracking()
  vi.useRealTimers()
  // Resets the call counts but keeps the mocked replies, so `setCid`, which is mocked only once
  // above, still works in the next test.
  vi.clearAllMocks()
})

test('continues a recording after a restart, and deletes it once the server has accepted the complete route', async () => {
  await startRouteRecording(70, 7)
  await drive(7)
  expect(getState()).toEqual([70, 2, true, true])
  // Simulate a restart of the app.
  stopRouteTracking()
  store.setTrajectoriesShow(false)
  await drive(20)
  await startRouteRecording(70, 7)
  await drive(2)
  // Two points from before the restart, at 0 and 5 seconds, plus one as soon as tracking starts
  // again.
  expect(getState()).toEqual([70, 3, true, true])

  uploadRoute.mockResolvedValueOnce(errorReply)
  await finishRouteRecordingAndGoBack(70, 7)
  // The upload failed, so the route must not be marked as complete.
  expect([completeRoute.mock.calls.length, ...getState()]).toEqual([0, 70, 3, true, true])
  completeRoute.mockResolvedValueOnce(errorReply)
  await finishRouteRecordingAndGoBack(70, 7)
  // Now the upload succeeded but the completion failed. The driver stays on the page and the phone
  // keeps tracking.
  expect([back.mock.calls.length, ...getState()]).toEqual([0, 70, 3, true, true])
  await finishRouteRecordingAndGoBack(70, 7)
  expect([back.mock.calls.length, ...getState()]).toEqual([1, undefined, 0, false, false])

  const { order_id, content } = uploadRoute.mock.lastCall![0] as { order_id: number; content: string }
  // The upload takes the route's id, 70, while the completion takes the freight order's id, 7.
  expect([order_id, completeRoute.mock.lastCall]).toEqual([70, [{ order_id: 7 }]])
  const points = JSON.parse(content) as TrajectoryPoint[]
  expect(points.map(({ time }) => time)).toEqual(points.map(({ time }) => time).toSorted())
  expect(points).toHaveLength(3)
})

test("keeps a driver's recording while another driver uses the phone", async () => {
  await startRouteRecording(70, 7)
  await drive(7)
  logIn(2)
  // The watcher on the user's id runs asynchronously, so `recording` may still show the first
  // driver's route right after `logIn`.
  await flushPromises()
  expect(getState()).toEqual([undefined, 0, false, false])
  await startRouteRecording(80, 8)
  await drive(1)
  expect(getState()).toEqual([80, 1, true, true])
  // The first driver logs in again before the server has accepted the second driver's route.
  let sendResponse!: (reply: typeof successReply) => void
  completeRoute.mockReturnValueOnce(new Promise((resolve) => (sendResponse = resolve)))
  // Not awaited yet, because it can't finish before `sendResponse` is called.
  const finishing = finishRouteRecordingAndGoBack(80, 8)
  await flushPromises()
  logIn(1)
  sendResponse(successReply)
  await finishing
  // The response completes route 80, but the storage now shows route 70, so its two points stay.
  // Tracking stays off until the first driver continues the recording.
  expect(getState()).toEqual([70, 2, false, false])
})

test("discards a new recording if the phone can't track the route, but keeps the points of a continued one", async () => {
  // Tracking needs `setInterval`, so a single error there makes the next start fail. Later calls
  // work again.
  const failNextTracking = () =>
    vi.spyOn(globalThis, 'setInterval').mockImplementationOnce(() => {
      throw new Error('refused')
    })
  failNextTracking()
  await startRouteRecording(70, 7)
  expect(getState()).toEqual([undefined, 0, false, false])
  await startRouteRecording(80, 8)
  await drive(7)
  stopRouteTracking()
  failNextTracking()
  await startRouteRecording(80, 8)
  expect(getState().slice(0, 2)).toEqual([80, 2])
})

test('discards the recording if the server has completed the route but its response got lost', async () => {
  await startRouteRecording(70, 7)
  // The matching `order_id` shows that the order still belongs to this driver. Without it, the app
  // would ask whether to stop.
  loadOrder.mockResolvedValueOnce({ ...successReply, data: { guiji_status: 0, order_id: 70 } })
  await showListeners[0]!()
  expect(getState()).toEqual([70, 1, true, true])
  loadOrder.mockResolvedValueOnce({ ...successReply, data: { guiji_status: 1 } })
  await showListeners[0]!()
  expect(getState()).toEqual([undefined, 0, false, false])
})

test("lets the driver stop the recording if the order is gone, but doesn't ask again after a no", async () => {
  const showPage = () => showListeners[0]!()
  const getQuestionCount = () => vi.mocked(askYesNo).mock.calls.length
  await startRouteRecording(70, 7)
  // With this code the driver only has to log in again, which says nothing about the order.
  loadOrder.mockResolvedValueOnce({ ...errorReply, code: 401 })
  await showPage()
  expect(getQuestionCount()).toBe(0)

  // Not limited to one reply, since each later check in this test has to find the order gone.
  loadOrder.mockResolvedValue(errorReply)
  vi.mocked(askYesNo).mockResolvedValueOnce(false)
  await showPage()
  await showPage()
  // The page was shown twice, but the no to the first question prevents a second one for route 70.
  expect([getQuestionCount(), ...getState()]).toEqual([1, 70, 1, true, true])

  await finishRouteRecordingAndGoBack(70, 7)
  // The no applied to route 70 only, so the app may ask about route 80.
  await startRouteRecording(80, 8)
  vi.mocked(askYesNo).mockResolvedValueOnce(true)
  await showPage()
  expect([getQuestionCount(), ...getState()]).toEqual([2, undefined, 0, false, false])

  // The page of the old order may still be open, so the driver can start the same route again.
  await startRouteRecording(80, 8)
  // No answer is queued here, so the mocked dialog returns undefined, which counts as dismissed.
  // Only the question itself matters.
  await showPage()
  expect(getQuestionCount()).toBe(3)
})
