/** How far a takeaway or an errand has come: its `takefood_status`. The local server reads it, too. */
export const DeliveryState = {
  /** Without a rider. */
  waiting: 1,
  taken: 2,
  /** To be fetched from the shop. */
  ready: 3,
  onItsWay: 4,
  arrived: 5,
} as const
export type DeliveryState = (typeof DeliveryState)[keyof typeof DeliveryState]
