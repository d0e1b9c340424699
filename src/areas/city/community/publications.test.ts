/*
 * Checks the suggested deadline and the splitting of picture paths.
 */
import { expect, test } from 'vitest'
import { formatNextFullHour, parsePublication } from './publications'

// One hour is added and the minutes are set to 00, so 23:20 on the last day of March becomes
// midnight on 1 April.
test.each([
  ['2022-03-05T09:41:00', '2022-03-05 10:00'],
  ['2022-03-31T23:20:00', '2022-04-01 00:00'],
])('suggests the next full hour as the deadline: at %s it is %s', (now, deadline) =>
  expect(formatNextFullHour(Date.parse(now))).toBe(deadline),
)

test.each([
  ['', []],
  [',/a.jpg', ['/a.jpg']],
  [',/a.jpg,/b.jpg', ['/a.jpg', '/b.jpg']],
])('splits the picture paths in "%s"', (title_img, paths) =>
  expect(parsePublication({ title_img }).title_img).toEqual(paths),
)
