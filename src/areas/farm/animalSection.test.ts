/*
 * Checks animal prices, including 627 × 14.1, which needs rounding to give 8840.7, and missing
 * values, which give 0.
 */
import { expect, test } from 'vitest'
import { calculateAnimalPrice } from './animalSection'

test.each([
  ['500', '13.5', 6750],
  [627, '14.1', 8840.7],
  ['333.3', '0.15', 49.995],
  ['', '13.5', 0],
  [500, undefined, 0],
])('calculates the price of an animal: %s jin at %s yuan cost %s yuan', (weight, price, amount) =>
  expect(calculateAnimalPrice(weight, price)).toBe(amount),
)
