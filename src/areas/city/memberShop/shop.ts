import { roundSumToCents, toCents } from '@/common/money'
import { isSameNumber, type Numeric } from '@/common/numeric'

export interface ShopMember {
  /** 1 for full members, who have points and can order deliveries. All others pick up their orders. */
  type?: Numeric
  name?: string
  phone?: string
  address?: string
  /** The member's points. */
  integral?: Numeric
  /** The member's department. Only staff can see it. */
  dname?: string
}

export interface MemberShopProduct {
  id?: Numeric
  FullName?: string
  thumb?: string | null
  retailprice?: Numeric
  UnitName?: string
  /** 1 on sale, 2 no longer on sale. */
  safe_stock_status?: Numeric
  /** HTML description. */
  content?: string
  /** Quantity in the cart or in an order. */
  good_num?: Numeric
}

export interface MemberShopSettings {
  /** Address where members pick up their orders. */
  vtsc_address?: string
  /** Opening hour and closing hour. */
  shopTime?: Numeric[]
  /** Delivery fee in yuan. */
  psMoney?: Numeric
}

export const isOnSale = ({ safe_stock_status }: MemberShopProduct) => isSameNumber(safe_stock_status, 1)
export const isFullMember = (member?: ShopMember | null) => isSameNumber(member?.type, 1)

/** Returns the total price of products. Each line is rounded first, so that the total matches the shown prices. */
export const sumProductPricesInCents = (products: readonly MemberShopProduct[]) =>
  products.reduce((total, { retailprice, good_num }) => total + roundSumToCents([[retailprice, good_num]]), 0)

export const deliveryMethods = { 1: '自提', 2: '配送' } as const
export type DeliveryMethod = keyof typeof deliveryMethods

/** Returns the total price of an order. Only full members can have orders delivered, for a fee. */
export function getOrderTotalInCents(
  products: readonly MemberShopProduct[],
  deliveryMethod: DeliveryMethod,
  member?: ShopMember,
  deliveryFeeInYuan?: Numeric,
) {
  const isDelivered = deliveryMethod === 2 && isFullMember(member)
  const deliveryFee = isDelivered ? toCents(deliveryFeeInYuan) : 0
  return sumProductPricesInCents(products) + deliveryFee
}
