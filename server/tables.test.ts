/*
 * Checks through API calls that flash sales stay available as days pass and that IDs of deleted
 * rows aren't reused. The tests share the server's state in memory, so the clock and the tables
 * are restored after each one.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { resetTables, formatHoursAgo } from './tables.ts'
import { callApi, logIn } from './testing.ts'

afterEach(() => {
  // The real clock has to come back first, because `resetTables` dates the sample data from
  // `Date.now()`.
  vi.useRealTimers()
  resetTables()
})

test('offers a flash sale every day if the server runs for days, and dates new sample data from the current day', async () => {
  resetTables()
  const loadSaleProductIds = async () => {
    const now_time = new Date().setHours(23, 59, 59, 0) / 1000
    const { result } = (await callApi('/api/Good/get_kill_goodList', { page: 1, now_time })).data
    expect(result[0]).toMatchObject({ end_time: now_time })
    return result.map(({ id }: { id: number }) => id)
  }
  const productIdsToday = await loadSaleProductIds()
  const sixDaysLater = new Date()
  sixDaysLater.setDate(sixDaysLater.getDate() + 6)
  // Only `Date` is faked, so real timers keep running for the awaited calls.
  vi.useFakeTimers({ now: sixDaysLater, toFake: ['Date'] })
  expect(await loadSaleProductIds()).toEqual(productIdsToday)

  resetTables()
  expect(new Date(formatHoursAgo(0).replace(' ', 'T')).getDate()).toBe(sixDaysLater.getDate())
})

test('never gives the ID of a deleted row to a new row, not even after a reset', async () => {
  const token = await logIn('13800000001')
  const addAndDeleteFavourite = async () => {
    const { data: id } = await callApi('/api/shop_collect/ShopCollectAdd', { merchant_message_id: 12 }, token)
    expect((await callApi('/api/shop_collect/ShopCollectDel', { id }, token)).code).toBe(1)
    return id
  }
  const ids = [await addAndDeleteFavourite(), await addAndDeleteFavourite()]
  resetTables()
  ids.push(await addAndDeleteFavourite())
  expect(new Set(ids).size).toBe(3)
})
