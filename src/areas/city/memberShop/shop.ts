import { getRoundedTotalInCents, toCents } from '@/common/money'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { DeliveryMethod, MemberType, SaleStatus } from './codes'

export interface ShopMember {
  /** See `MemberType`. */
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
  /** See `SaleStatus`. */
  safe_stock_status?: Numeric
  /** HTML description. */
  content?: string
  /** Quantity in the cart or in an order. */
  good_num?: Numeric
}

export interface MemberShopSettings {
  /** Address where members pick up their orders. */
  vtsc_address?: string
  /** Opening hour and closing hour, such as [9, 18]. */
  shopTime?: Numeric[]
  /** Delivery fee in yuan. */
  psMoney?: Numeric
}

export const isProductOnSale = ({ safe_stock_status: saleStatus }: MemberShopProduct) =>
  isSameNumber(saleStatus, SaleStatus.onSale)
export const isFullMember = (member?: ShopMember | null) => isSameNumber(member?.type, MemberType.full)

/** Returns the total price of the products, each multiplied by its quantity. */
export function sumProductPricesInCents(products: readonly MemberShopProduct[]) {
  // Round the price of each product first, so that the total matches the rounded prices on the screen.
  const prices = products.map(({ retailprice, good_num: quantity }) =>
    getRoundedTotalInCents([[retailprice, quantity]]),
  )
  return prices.reduce((total, price) => total + price, 0)
}

export const deliveryMethodLabels = { [DeliveryMethod.pickup]: '自提', [DeliveryMethod.delivery]: '配送' } as const

/** Returns the total price of an order, including the delivery fee. Only full members can have orders delivered. */
export function getOrderTotalInCents(
  products: readonly MemberShopProduct[],
  deliveryMethod: DeliveryMethod,
  member?: ShopMember | null,
  deliveryFeeInYuan?: Numeric,
) {
  const isDelivered = deliveryMethod === DeliveryMethod.delivery && isFullMember(member)
  const deliveryFee = isDelivered ? toCents(deliveryFeeInYuan) : 0
  return sumProductPricesInCents(products) + deliveryFee
}
