/*
 * Checks that `toPriceTrend` groups prices by day, sorts the days as text and turns string prices
 * into numbers.
 */
import { expect, test } from 'vitest'
import { toPriceTrend } from './usePriceTrend'

test('shows one price per day in chronological order, and the last price in the reply for a day with several', () => {
  // 9 March comes twice, first as 15 and then as '14.6'. The later entry overwrites the earlier
  // one, so 14.6 is expected.
  const rows = [
    { create_at: '2026-03-10 09:00:00', price: '15.2' },
    { create_at: '2026-03-09 18:00:00', price: 15 },
    { create_at: '2026-03-09 08:00:00', price: '14.6' },
    { create_at: '2025-12-30 08:00:00', price: 14 },
  ]
  expect(toPriceTrend(rows)).toEqual({ days: ['2025-12-30', '2026-03-09', '2026-03-10'], prices: [14, 14.6, 15.2] })
})
