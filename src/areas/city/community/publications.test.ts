import { expect, test } from 'vitest'
import { nextHour, withPictures } from './publications'

test.each([
  ['2022-03-05T09:41:00', '2022-03-05 10:00'],
  ['2022-03-31T23:20:00', '2022-04-01 00:00'],
])('at %s one can join until %s', (now, end) => expect(nextHour(Date.parse(now))).toBe(end))

test.each([
  ['', []],
  [',/a.jpg', ['/a.jpg']],
  [',/a.jpg,/b.jpg', ['/a.jpg', '/b.jpg']],
])('"%s" holds the pictures %o', (title_img, paths) => expect(withPictures({ title_img }).title_img).toEqual(paths))
