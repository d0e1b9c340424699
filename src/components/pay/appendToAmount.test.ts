/*
 * Feeds each string to `appendToAmount` key by key, starting from an empty amount, and compares
 * the result.
 */
import { expect, test } from 'vitest'
import { appendToAmount } from './appendToAmount'

test.each([
  ['0', '0.'],
  ['.', ''],
  ['05', '0.5'],
  ['1..5', '1.5'],
  ['12.345', '12.34'],
  ['1234567890', '1234567890'],
])('entering %s results in the amount %s', (keys, amount) => {
  expect([...keys].reduce(appendToAmount, '')).toBe(amount)
})
