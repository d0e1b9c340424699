import { hoursAgo, table } from '../tables.ts'

/** Visits to the pages of shops. Only the time is saved, not the visitor. */
export const visits = table('visits', () =>
  Array.from({ length: 208 }, (_, index) => ({ shopId: 11, time: hoursAgo(0.4 + index * 0.9) })),
)
