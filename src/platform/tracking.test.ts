/*
 * Runs route recording and its permission check against the mocked phone, with fake timers driving
 * the simulated route. The recording lives in module state shared by the tests, so each test must
 * end with it stopped. Dialogs are replaced by mocks, and `showConfirm` declines, so no settings
 * page opens.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { TrajectoryPoint } from '@/records/place'
import { $emit } from '@/runtime/events'
import { setMockResult, getMockCalls } from './mockPhone'
import { isTrackingRoute, checkTrackingPermissions, startRouteTracking, stopRouteTracking } from './tracking'

/**
 * `vi.mock` factories run before the imports, so the mock they use must be hoisted too.
 */
const showConfirm = vi.hoisted(() => vi.fn(async () => false))
vi.mock('@/common/feedback', () => ({ showConfirm, toast: vi.fn() }))
vi.mock('./lazyVant', () => ({ showNotify: vi.fn() }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  // Stop while the fake clock is still installed, because it owns the drive's interval.
  stopRouteTracking()
  vi.useRealTimers()
})

test('records points with address and time, and ignores a second start', async () => {
  const points: TrajectoryPoint[] = []
  expect(await startRouteTracking((point) => points.push(point))).toBe(true)
  const secondListener = vi.fn()
  expect(await startRouteTracking(secondListener)).toBe(false)
  await vi.advanceTimersByTimeAsync(10_000)
  // One point comes at once, then one every 5 seconds: at 0, 5 and 10 s.
  expect(points).toHaveLength(3)
  expect(points[0]).toMatchObject({
    address: '重庆市青禾县槐花巷',
    time: expect.stringMatching(/^[\d-]{10} [\d:]{8}$/),
  })
  expect(points[0]?.longitude).not.toBe(points[1]?.longitude)
  expect(secondListener).not.toHaveBeenCalled()
  expect(getMockCalls('notification')).toMatchObject([{ content: '正在持续记录轨迹,请勿退出' }])
})

test('stops recording when the user logs out, even while the recording is starting', async () => {
  const onPoint = vi.fn()
  const starting = startRouteTracking(onPoint)
  // Not awaiting the start first matters: the listener is registered synchronously, before the
  // location updates begin.
  $emit('userChanged', undefined)
  await starting
  await vi.advanceTimersByTimeAsync(10_000)
  expect([isTrackingRoute(), onPoint.mock.calls]).toEqual([false, []])
})

test.each([
  [{ position: false, notifications: false, battery: false }, /位置信息/],
  [{ position: true, notifications: false, battery: false }, /通知权限/],
  [{ position: true, notifications: true, battery: false }, undefined],
])('asks for the first missing permission of %o and doesn’t start', async (permissions, question) => {
  // Calls would otherwise add up across the table's rows.
  showConfirm.mockClear()
  setMockResult('trackingPermissions', permissions)
  expect(await checkTrackingPermissions()).toBe(false)
  expect(showConfirm.mock.calls).toEqual(
    question ? [[expect.objectContaining({ content: expect.stringMatching(question) })]] : [],
  )
})
