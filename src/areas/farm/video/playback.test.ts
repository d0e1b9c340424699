/*
 * Checks the date arithmetic of recordings where a day, month or year ends: the recording from
 * 23:00 on 2026-02-28 ends at midnight on 2026-03-01, while `getNextDay` returns the same date
 * without zeros, as 2026-3-1.
 */
import { expect, test } from 'vitest'
import { getNextDay, getRecordingPeriod, getRecordingTime } from './playback'

test.each([
  ['2026-03-05', '09:00', '2026-03-05 10:00:00', '2026-3-6'],
  ['2026-02-28', '23:00', '2026-03-01 00:00:00', '2026-3-1'],
  ['2026-12-31', '23:00', '2027-01-01 00:00:00', '2027-1-1'],
])('%s: ends the recording from %s at %s, and returns %s as the next day', (day, hour, edTime, nextDay) => {
  expect(getRecordingPeriod(day, hour)).toEqual({ stTime: `${day} ${hour}:00`, edTime })
  expect(getNextDay(day)).toBe(nextDay)
})

test('writes a minute of a recording with two digits', () => {
  expect(getRecordingTime('2026-03-05', '09:00', 5)).toBe('2026-03-05 09:05:00')
})
