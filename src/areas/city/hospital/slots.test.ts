/*
 * Checks which days can be booked and how appointment times are worded, passing a fixed current
 * time so that the results don't depend on the day of the run.
 */
import { expect, test } from 'vitest'
import { formatAppointmentTime, getBookableDays } from './slots'

test('offers appointments from tomorrow on, also across the end of the year', () => {
  // Months count from 0, so this is one minute before 2023 and tomorrow already falls in the next
  // year.
  const days = getBookableDays('2', new Date(2022, 11, 31, 23, 59))
  expect(days.map(({ date }) => date)).toEqual(['1-1', '1-2', '1-3', '1-4', '1-5', '1-6', '1-7'])
  expect(days[0]).toEqual({ time: '2023-01-01', date: '1-1', weekday: ' (星期天)' })
  expect(getBookableDays('1', new Date(2022, 2, 5)).map(({ time }) => time)).toEqual(['2022-03-05'])
})

test.each([
  ['2026-12-25', '08:30', '明天 08:30', '12月25日，星期五'],
  ['2027-01-01', '14:00', '1月1日 14:00', '星期五'],
  ['2026-12-24', '当天有效', '今天', '12月24日，星期四，当天有效'],
])('an appointment on %s at %s has the title "%s" and the subtitle "%s"', (time, HBTime, ...texts) => {
  expect(formatAppointmentTime({ time, HBTime }, new Date(2026, 11, 24, 23, 50))).toEqual(texts)
})
