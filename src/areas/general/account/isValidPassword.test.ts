/*
 * Covers both sides of the length limits, 5 and 6 as well as 18 and 19 characters, and each kind
 * of forbidden mix.
 */
import { expect, test } from 'vitest'
import { isValidPassword } from './isValidPassword'

test.each([
  ['abc123', true],
  ['123abcDEF456789xyz', true],
  ['abc12', false],
  ['123abcDEF456789xyz0', false],
  ['123456', false],
  ['abcdef', false],
  ['abc_123', false],
  ['abc 123', false],
  ['abc123密', false],
  ['', false],
])('password "%s" is valid: %s', (password, isValid) => {
  expect(isValidPassword(password)).toBe(isValid)
})
