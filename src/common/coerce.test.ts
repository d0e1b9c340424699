import { expect, test } from 'vitest'
import { parseJson, arrayOrEmpty, toText } from './coerce'

test.each([null, undefined, '', 'x', 5, true, {}])('%o is no list', (given) => {
  expect(arrayOrEmpty(given)).toEqual([])
})

test('a list keeps its rows, without the gaps', () => {
  expect(arrayOrEmpty([0, null, 'a', '', { id: 1 }])).toEqual([0, 'a', { id: 1 }])
})

test('only texts and numbers are words', () => {
  expect(['a', 0, null, ['a'], {}, true].map(toText)).toEqual(['a', '0', '', '', '', ''])
})

test.each([
  ['{"a":1}', { a: 1 }],
  [{ a: 1 }, { a: 1 }],
  ['{"a', undefined],
  ['null', undefined],
  ['5', undefined],
  [undefined, undefined],
])('%o as JSON holds %o', (given, value) => {
  expect(parseJson(given)).toEqual(value)
})
