/** Status of a smart order: a job that customers post for service providers. The local server uses the same values. */
export const SmartOrderState = { open: 1, taken: 2, priced: 3, paid: 4, done: 5 } as const
export type SmartOrderState = (typeof SmartOrderState)[keyof typeof SmartOrderState]
