/*
 * Checks where delivery begins to count as received: status 4 is still undelivered for type 31,
 * but delivered for 30 and 32.
 */
import { expect, test } from 'vitest'
import { getDeliveryStatus } from './driverOrder'

test.each([
  [31, 4, '未收货'],
  [31, 5, '未收货'],
  [31, 6, '已收货'],
  [30, 3, '未收货'],
  [30, 4, '已收货'],
  [32, 4, '已收货'],
])('labels an order of type %i with status %i as %s', (order_type, status, label) => {
  expect(getDeliveryStatus({ order_type, status }).label).toBe(label)
})
