import { expect, test } from 'vitest'
import { hourOf, minuteOf, nextDay } from './playback'

test.each([
  ['2026-03-05', '09:00', '2026-03-05 10:00:00', '2026-3-6'],
  ['2026-02-28', '23:00', '2026-03-01 00:00:00', '2026-3-1'],
  ['2026-12-31', '23:00', '2027-01-01 00:00:00', '2027-1-1'],
])('%s: the hour from %s ends at %s; the next day is %s', (day, hour, edTime, next) => {
  expect(hourOf(day, hour)).toEqual({ stTime: `${day} ${hour}:00`, edTime })
  expect(nextDay(day)).toBe(next)
})

test('a minute of a recorded hour has two digits', () => {
  expect(minuteOf('2026-03-05', '09:00', 5)).toBe('2026-03-05 09:05:00')
})
