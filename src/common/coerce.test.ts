/*
 * Checks that values of the wrong type count as missing instead of causing errors.
 */
import { expect, test } from 'vitest'
import { parseJson, arrayOrEmpty, toText } from './coerce'

test.each([null, undefined, '', 'x', 5, true, {}])('converts %o to an empty array', (value) => {
  expect(arrayOrEmpty(value)).toEqual([])
})

test('removes empty items from an array', () => {
  // 0 is data and stays, which a filter for truthy items would break.
  expect(arrayOrEmpty([0, null, 'a', '', { id: 1 }])).toEqual([0, 'a', { id: 1 }])
})

test('converts only strings and numbers to text', () => {
  expect(['a', 0, null, ['a'], {}, true].map(toText)).toEqual(['a', '0', '', '', '', ''])
})

// `null` and `5` are valid JSON, but neither is an object or an array.
test.each([
  ['{"a":1}', { a: 1 }],
  [{ a: 1 }, { a: 1 }],
  ['{"a', undefined],
  ['null', undefined],
  ['5', undefined],
  [undefined, undefined],
])('parses %o as %o', (json, value) => {
  expect(parseJson(json)).toEqual(value)
})
