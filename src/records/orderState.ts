/** Status of a takeaway or of an order in the order centre. The local server uses the same values. */
export const OrderState = {
  unpaid: 1,
  paid: 2,
  sent: 3,
  /** The customer can review the order. Coupons, canteen meals and homestays reach this status once they are used. */
  received: 4,
  done: 5,
  /** The customer has asked to return the order. */
  returning: 6,
  cancelled: 7,
  refunded: 8,
  /** The shop has refused the return. */
  refused: 9,
} as const
export type OrderState = (typeof OrderState)[keyof typeof OrderState]
