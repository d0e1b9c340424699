/** Values of `order_type`, which tells what an order, payment or bill is for. The local server uses the same values. */
export const OrderKind = {
  /** Products from a shop. */
  goods: 1,
  /** Payment by a customer who scanned the shop's QR code with WeChat or Alipay instead of this app. */
  outsideTheApp: 2,
  coupon: 3,
  /** Top-up of a campus card. */
  schoolCard: 4,
  withdrawal: 5,
  /** Meal from a canteen for the elderly. */
  meal: 6,
  schoolFee: 7,
  smartOrder: 8,
  homestay: 9,
  takeaway: 10,
  errand: 11,
  /** Payment by a user who scanned the shop's QR code with this app. */
  scanToPay: 12,
  /** Like `scanToPay`, but a pickup card covers part of the amount. */
  scanWithCard: 13,
  /** Water or gas bill. */
  utilities: 14,
  ticket: 18,
  housekeeping: 20,
  /** Package that allows a company to publish job offers. */
  jobOffer: 22,
  memberShop: 23,
  mall: 24,
  /** Membership of the platform. */
  membership: 25,
  pickupCard: 26,
  /** Fee for becoming a group leader. */
  groupLeader: 27,
  doorsOnCredit: 30,
  doorsReserved: 31,
  /** Doors that a salesman orders for a consumer. */
  doorsBySalesman: 32,
  /** Products from a shop, delivered by an express carrier. */
  express: 50,
  /** Stored-value card. */
  storedCard: 51,
  beef: 100,
  doorRepair: 998,
} as const
export type OrderKind = (typeof OrderKind)[keyof typeof OrderKind]

/** Order types that the order centre lists. */
export const orderCentreKinds = [
  OrderKind.goods,
  OrderKind.coupon,
  OrderKind.meal,
  OrderKind.homestay,
  OrderKind.mall,
  OrderKind.pickupCard,
  OrderKind.express,
] as const
/** Order types whose orders contain a list of products from a shop. */
export const lineItemKinds = [OrderKind.goods, OrderKind.meal, OrderKind.express] as const
/**
 * Order types that customers can pay with a pickup card. If the card doesn't cover the price, they pay the rest with
 * money.
 */
export const pickupCardKinds = [OrderKind.goods, OrderKind.scanWithCard] as const
