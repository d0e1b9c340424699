import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { TrajectoryPoint } from '@/records/place'
import { $emit } from '@/runtime/events'
import { setMockResult, getMockCalls } from './mockPhone'
import { isTracking, checkTrackingPermissions, startTracking, stopTracking } from './tracking'

const confirm = vi.hoisted(() => vi.fn(async () => false))
vi.mock('@/common/feedback', () => ({ showConfirm: confirm, toast: vi.fn() }))
vi.mock('./lazyVant', () => ({ showNotify: vi.fn() }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  stopTracking()
  vi.useRealTimers()
})

test('points go on coming, with address and time, to whoever began; a second start changes nothing', async () => {
  const points: TrajectoryPoint[] = []
  expect(await startTracking((point) => points.push(point))).toBe(true)
  const second = vi.fn()
  expect(await startTracking(second)).toBe(false)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(points).toHaveLength(3)
  expect(points[0]).toMatchObject({
    address: '重庆市青禾县槐花巷',
    time: expect.stringMatching(/^[\d-]{10} [\d:]{8}$/),
  })
  expect(points[0]?.longitude).not.toBe(points[1]?.longitude)
  expect(second).not.toHaveBeenCalled()
  expect(getMockCalls('notification')).toMatchObject([{ content: '正在持续记录轨迹,请勿退出' }])
})

test("it ends with the user's login, also while it begins", async () => {
  const found = vi.fn()
  const starting = startTracking(found)
  $emit('userChanged', undefined)
  await starting
  await vi.advanceTimersByTimeAsync(10_000)
  expect([isTracking(), found.mock.calls]).toEqual([false, []])
})

test.each([
  [{ position: false, notifications: false, battery: false }, /位置信息/],
  [{ position: true, notifications: false, battery: false }, /通知权限/],
  [{ position: true, notifications: true, battery: false }, undefined],
])('with %o it asks for what is missing and doesn’t begin', async (rights, question) => {
  confirm.mockClear()
  setMockResult('trackingPermissions', rights)
  expect(await checkTrackingPermissions()).toBe(false)
  expect(confirm.mock.calls).toEqual(
    question ? [[expect.objectContaining({ content: expect.stringMatching(question) })]] : [],
  )
})
