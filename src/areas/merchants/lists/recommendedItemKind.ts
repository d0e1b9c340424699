/** Values of `status` in the products and coupons that a shop recommends. The local server uses the same values. */
export const RecommendedItemKind = { product: 1, coupon: 2 } as const
