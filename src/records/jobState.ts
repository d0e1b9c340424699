/** How a smart order stands: its `order_status`. The local server reads it, too. */
export const JobState = { open: 1, taken: 2, priced: 3, paid: 4, done: 5 } as const
export type JobState = (typeof JobState)[keyof typeof JobState]
