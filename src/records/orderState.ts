/** How an order in the order centre stands, or a takeaway: its `status`. The local server reads it, too. */
export const OrderState = {
  unpaid: 1,
  paid: 2,
  sent: 3,
  /** Waits to be rated. A coupon, a meal or a stay has been used then. */
  received: 4,
  done: 5,
  returning: 6,
  cancelled: 7,
  refunded: 8,
  /** A return that the shop didn't take. */
  refused: 9,
} as const
export type OrderState = (typeof OrderState)[keyof typeof OrderState]
