/*
 * Checks which loosely typed values count as a list, a text or a JSON object, and what replaces
 * the others.
 */
import { expect, test } from 'vitest'
import { fromJson, listOf, textOf } from './given'

test.each([null, undefined, '', 'x', 5, true, {}])('%o is no list', (given) => {
  expect(listOf(given)).toEqual([])
})

test('a list keeps its rows, without the gaps', () => {
  // The 0 stays although it is falsy; only null and the empty string are gaps.
  expect(listOf([0, null, 'a', '', { id: 1 }])).toEqual([0, 'a', { id: 1 }])
})

test('only texts and numbers are words', () => {
  expect(['a', 0, null, ['a'], {}, true].map(textOf)).toEqual(['a', '0', '', '', '', ''])
})

test.each([
  ['{"a":1}', { a: 1 }],
  [{ a: 1 }, { a: 1 }],
  ['{"a', undefined],
  ['null', undefined],
  ['5', undefined],
  [undefined, undefined],
])('%o as JSON holds %o', (given, value) => {
  expect(fromJson(given)).toEqual(value)
})
