/** Values of `takefood_status`, the delivery status of takeaways and errands. The local server uses them, too. */
export const DeliveryState = {
  /** No rider has accepted the order yet. */
  waiting: 1,
  /** A rider has accepted the order. */
  taken: 2,
  /** Takeaways only: the rider can pick up the food at the restaurant. */
  ready: 3,
  /** The rider is on the way to the customer. */
  onItsWay: 4,
  arrived: 5,
} as const
export type DeliveryState = (typeof DeliveryState)[keyof typeof DeliveryState]
