import { afterEach, expect, test, vi } from 'vitest'
import { resetTables, formatHoursAgo } from './tables.ts'
import { callApi } from './testing.ts'

afterEach(() => {
  vi.useRealTimers()
  resetTables()
})

test('a town that is left on for days has a flash sale each day, and for a test it begins anew', async () => {
  resetTables()
  const sale = async () => {
    const now_time = new Date().setHours(23, 59, 59, 0) / 1000
    const { result } = (await callApi('/api/Good/get_kill_goodList', { page: 1, now_time })).data
    expect(result[0]).toMatchObject({ end_time: now_time })
    return result.map(({ id }: { id: number }) => id)
  }
  const today = await sale()
  const inDays = new Date()
  inDays.setDate(inDays.getDate() + 6)
  vi.useFakeTimers({ now: inDays, toFake: ['Date'] })
  expect(await sale()).toEqual(today)

  resetTables()
  expect(new Date(formatHoursAgo(0).replace(' ', 'T')).getDate()).toBe(inDays.getDate())
})
