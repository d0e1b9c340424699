/*
 * Checks the line lengths that `splitIntoLines` produces with a shorter first line.
 */
import { expect, test } from 'vitest'
import { splitIntoLines } from './drawPoster'

// 56 leaves 40 after the first 16, hence 18, 18, 4.
test.each([
  [56, [16, 18, 18, 4]],
  [17, [16, 1]],
  [0, []],
])('splits %i characters into lines of %j characters', (characterCount, lineLengths) => {
  expect(splitIntoLines('米'.repeat(characterCount), 18, 16).map((line) => line.length)).toEqual(lineLengths)
})
