import { hoursAgo, table } from '../tables.ts'

/** Who looked at a shop is not kept, only when somebody did. */
export const visits = table('visits', () =>
  Array.from({ length: 208 }, (_, index) => ({ shopId: 11, time: hoursAgo(0.4 + index * 0.9) })),
)
