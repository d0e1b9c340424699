/**
 * Status of an order for doors. The local server uses the same values. The status after `depositPaid` depends on the
 * supplier:
 *
 *     reserved doors, paid before shipping:   depositPaid → restDue → reservedSent → finished
 *     all other doors, paid after delivery:   depositPaid → sent → restDue → finished
 */
export const DoorState = {
  /** The supplier has to review the order request. */
  toReview: 0,
  depositDue: 1,
  depositPaid: 2,
  sent: 3,
  /** The dealer has to pay the rest of the price. */
  restDue: 4,
  /**
   * Reserved doors: on their way to the dealer. If other doors have this status, they are delivered, but not fully
   * paid.
   */
  reservedSent: 5,
  finished: 6,
  /** The buyer has requested a refund. */
  returning: 7,
  refunded: 8,
  /** The supplier has refused the refund. */
  refused: 9,
} as const
export type DoorState = (typeof DoorState)[keyof typeof DoorState]

/** Status of a repair job for doors. The `repair_status` field of an order uses different values. */
export const RepairState = { booked: 0, accepted: 1, repaired: 2, paid: 3, turnedDown: 4 } as const
export type RepairState = (typeof RepairState)[keyof typeof RepairState]
