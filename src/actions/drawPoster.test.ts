import { expect, test } from 'vitest'
import { splitIntoLines } from './drawPoster'

test.each([
  [56, [16, 18, 18, 4]],
  [17, [16, 1]],
  [0, []],
])('%i letters fill lines of %j', (letters, lines) => {
  expect(splitIntoLines('米'.repeat(letters), 18, 16).map((line) => line.length)).toEqual(lines)
})
