/** What an order, a payment or a bill is for: its `order_type`. The local server reads it, too. */
export const OrderKind = {
  goods: 1,
  /** Paid by the shop's code, by somebody without the app. */
  outsideTheApp: 2,
  coupon: 3,
  schoolCard: 4,
  withdrawal: 5,
  meal: 6,
  schoolFee: 7,
  smartOrder: 8,
  homestay: 9,
  takeaway: 10,
  errand: 11,
  scanToPay: 12,
  scanWithCard: 13,
  utilities: 14,
  ticket: 18,
  housekeeping: 20,
  jobOffer: 22,
  memberShop: 23,
  mall: 24,
  membership: 25,
  pickupCard: 26,
  groupLeader: 27,
  doorsOnCredit: 30,
  doorsReserved: 31,
  doorsBySalesman: 32,
  /** Goods of a shop that a carrier brings. */
  express: 50,
  storedCard: 51,
  beef: 100,
  doorRepair: 998,
} as const
export type OrderKind = (typeof OrderKind)[keyof typeof OrderKind]

/** What has a row in the order centre. */
export const orderCentreKinds = [
  OrderKind.goods,
  OrderKind.coupon,
  OrderKind.meal,
  OrderKind.homestay,
  OrderKind.mall,
  OrderKind.pickupCard,
  OrderKind.express,
] as const
/** What a shop sells line by line. */
export const lineItemKinds = [OrderKind.goods, OrderKind.meal, OrderKind.express] as const
/** A pickup card comes first, and money pays the rest. */
export const pickupCardKinds = [OrderKind.goods, OrderKind.scanWithCard] as const
