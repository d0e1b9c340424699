/**
 * How an order for doors stands: its `status`. Reserved doors are paid for before they are sent (`restDue`, `reservedSent`),
 * all others once they have come (`sent`, `restDue`). The local server reads it, too.
 */
export const DoorState = {
  toReview: 0,
  depositDue: 1,
  depositPaid: 2,
  sent: 3,
  restDue: 4,
  /** Where it wasn't reserved, it has come, and is still owed. */
  reservedSent: 5,
  finished: 6,
  returning: 7,
  refunded: 8,
  refused: 9,
} as const
export type DoorState = (typeof DoorState)[keyof typeof DoorState]

/** How a repair of doors stands. The `repair_status` of the order is another scale. */
export const RepairState = { booked: 0, accepted: 1, repaired: 2, paid: 3, turnedDown: 4 } as const
export type RepairState = (typeof RepairState)[keyof typeof RepairState]
