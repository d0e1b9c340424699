import { hoursAgo, table } from '../tables.ts'

/** Visits to shop pages. The server saves the time of each visit, but not the visitor. */
export const visits = table('visits', () =>
  Array.from({ length: 208 }, (_, index) => ({ shopId: 11, time: hoursAgo(0.4 + index * 0.9) })),
)
