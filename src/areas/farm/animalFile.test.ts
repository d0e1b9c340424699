/*
 * Checks that weight times price has no floating-point noise, and that missing input gives 0.
 */
import { expect, test } from 'vitest'
import { tradeSum } from './animalFile'

test.each([
  ['500', '13.5', 6750],
  [627, '14.1', 8840.7],
  ['333.3', '0.15', 49.995],
  ['', '13.5', 0],
  [500, undefined, 0],
])('%s斤 at %s yuan make %s', (weight, price, sum) => expect(tradeSum(weight, price)).toBe(sum))
