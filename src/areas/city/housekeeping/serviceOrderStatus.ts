export const ServiceOrderStatus = {
  cancelled: 0,
  unpaid: 1,
  paid: 2,
  inProgress: 3,
  /** The merchant has finished the service, but the customer hasn't confirmed it yet. */
  finished: 4,
  confirmed: 5,
  reviewed: 6,
  refundRequested: 7,
  refunded: 8,
} as const
