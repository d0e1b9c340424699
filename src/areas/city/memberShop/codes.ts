// The codes that the API of the members' shop uses. The local server uses the same values.

/** Values of a member's `type`. Only full members have points and can have orders delivered. */
export const MemberType = { full: 1, regular: 2 } as const

/** Values of a product's `safe_stock_status`. */
export const SaleStatus = { onSale: 1, offSale: 2 } as const

/** Values of an order's `type`. */
export const DeliveryMethod = { pickup: 1, delivery: 2 } as const
export type DeliveryMethod = (typeof DeliveryMethod)[keyof typeof DeliveryMethod]

/** Whether the products of a new order come from the cart or directly from a product page. */
export const OrderSource = { cart: 1, productPage: 2 } as const

/** The queues in which staff process orders. */
export const QueueType = { picking: 1, pickup: 2, delivery: 3 } as const
export type QueueType = (typeof QueueType)[keyof typeof QueueType]

/** Tells the server to add or remove one unit of a product in the cart. */
export const QuantityChange = { oneMore: 1, oneFewer: 2 } as const
export type QuantityChange = (typeof QuantityChange)[keyof typeof QuantityChange]
