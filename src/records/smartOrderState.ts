/** How a smart order stands: its `order_status`. The local server reads it, too. */
export const SmartOrderState = { open: 1, taken: 2, priced: 3, paid: 4, done: 5 } as const
export type SmartOrderState = (typeof SmartOrderState)[keyof typeof SmartOrderState]
