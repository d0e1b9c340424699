import { arrayOrEmpty } from '@/common/coerce'
import { toCents, toYuan } from '@/common/money'
import type { MallProductDetails, MallCartLine, MallPrices, MallProductVariant } from '@/records/mall'
import type { MembershipRecord } from '@/records/user'

export const toNumberOrZero = (value: unknown) => Number(value) || 0

/** Returns the price before discounts. Resellers pay the supplier's agreement price plus a margin. */
export function getBasePriceInCents(prices: MallPrices, isResale: boolean, marginPercent: unknown) {
  if (!isResale) return Math.round(toNumberOrZero(prices.guide_price))
  const agreementPriceInCents = toNumberOrZero(prices.agreement_price)
  const percentWithMargin = 100 + toNumberOrZero(marginPercent)
  return Math.round((agreementPriceInCents * percentWithMargin) / 100)
}

/** Details about the buyer that affect the price of a mall product. */
export interface MallBuyer {
  /** Resellers pay the resale price and get no discounts. */
  isReseller: boolean
  membership?: MembershipRecord | null
}

/** Whether a platform membership is active. */
export function isActiveMembership(membership?: MembershipRecord | null) {
  const level = membership?.lv
  if (!level) return false
  // Expired memberships have level 0, which the server may send as a string.
  return String(level) !== '0'
}

/** Returns the percentage of the price that platform members pay, or 100 if there is no member discount. */
function getPercentPaidByMembers({ thirdGoods }: MallProductDetails, { isReseller }: MallBuyer) {
  if (isReseller) return 100
  // Despite its name, `lv_discount` is the percentage to pay: 90 means 10 % off.
  const percentToPay = toNumberOrZero(thirdGoods?.lv_discount)
  const hasMemberDiscount = percentToPay > 0 && percentToPay < 100
  return hasMemberDiscount ? percentToPay : 100
}

const getMemberDiscountInCents = (priceInCents: number, percentPaidByMembers: number) =>
  Math.round((priceInCents * (100 - percentPaidByMembers)) / 100)

/** Calculates the price and discounts of one unit of a product for a buyer. */
export function calculatePriceForBuyer(product: MallProductDetails, buyer: MallBuyer) {
  const priceInCents = getBasePriceInCents(product, buyer.isReseller, product.thirdGoods?.profit)
  const isMember = isActiveMembership(buyer.membership)
  const memberDiscountInCents = getMemberDiscountInCents(priceInCents, getPercentPaidByMembers(product, buyer))
  const buyerDiscountInCents = isMember ? memberDiscountInCents : 0
  const couponLimitInCents = buyer.isReseller ? 0 : toCents(product.thirdGoods?.coupon_limit)
  return {
    /** Price before discounts. */
    priceInCents,
    isMember,
    /** Discount for platform members. Other buyers see how much a membership would save them. */
    memberDiscountInCents,
    /** Maximum amount that the buyer can pay with platform coupons. */
    couponLimitInCents,
    hasDiscount: buyerDiscountInCents > 0 || couponLimitInCents !== 0,
    /** Price after the member discount and the largest possible coupon. */
    discountedPriceInCents: Math.max(0, priceInCents - buyerDiscountInCents - couponLimitInCents),
  }
}

export const getProductVariants = ({ specs }: MallProductDetails) => arrayOrEmpty(specs?.options)

/** Returns the price of a variant before discounts. */
export function getVariantPriceInCents(
  variant: MallProductVariant,
  product: MallProductDetails,
  { isReseller }: MallBuyer,
) {
  const resaleMarginPercent = product.thirdGoods?.profit
  return getBasePriceInCents(variant, isReseller, resaleMarginPercent)
}

interface Purchase {
  /** The ID that the product page was opened with. */
  id: string | number
  /** 1 for a supplier's product, 2 for the platform's own product. */
  type: string | number
  quantity: number
  /** The chosen variant. Some products have no variants. */
  variant?: MallProductVariant
  /** The user's coupon for this product, if the coupon is still valid. */
  coupon?: { id: number | string; money: number | string }
}

/** Creates a line for the cart or for an order. Both use the same format. */
export function createCartLine(product: MallProductDetails, buyer: MallBuyer, purchase: Purchase): MallCartLine {
  const { id, type, quantity, variant, coupon } = purchase
  const { priceInCents: productPriceInCents, isMember, couponLimitInCents } = calculatePriceForBuyer(product, buyer)
  const priceInCents = variant ? getVariantPriceInCents(variant, product, buyer) : productPriceInCents
  const isPlatformProduct = toNumberOrZero(type) === 2
  const line: MallCartLine = {
    sku: variant?.id ?? '',
    num: quantity,
    cover: variant ? (variant.image ?? '') : product.cover,
    sku_name: variant ? variant.spec_value_names : product.title,
    title: product.title,
    max: variant ? variant.stock : product.stock,
    price: toYuan(priceInCents),
    goods_id: id,
    type,
    transport: isPlatformProduct ? (product.transport ?? '') : '',
    merchant_id: product.thirdGoods?.merchant_id || null,
  }
  const percentPaidByMembers = getPercentPaidByMembers(product, buyer)
  if (isMember && percentPaidByMembers < 100) {
    // The field names are misleading: `member_price` is the discount, `member_discount` the percentage to pay.
    line.member_price = toYuan(getMemberDiscountInCents(priceInCents, percentPaidByMembers))
    line.member_discount = percentPaidByMembers
  }
  if (couponLimitInCents) line.coupon = couponLimitInCents / 100
  if (coupon && !buyer.isReseller) {
    line.single_coupon = coupon.id
    line.single_coupon_money = coupon.money
  }
  if (buyer.isReseller) line.is_sell = 1
  return line
}

/** Adds up the prices, member discounts, shipping fees and coupon limits of all cart or order lines. */
export function calculateCartTotals(lines: MallCartLine[]) {
  const totals = { productsInCents: 0, memberDiscountInCents: 0, shippingInCents: 0, couponLimitInCents: 0 }
  for (const line of lines) {
    const quantity = toNumberOrZero(line.num)
    const priceInCents = toCents(line.price) * quantity
    totals.productsInCents += priceInCents
    const hasMemberDiscount = Boolean(line.member_price)
    if (hasMemberDiscount) {
      // Despite its name, `member_discount` is the percentage that members pay.
      const percentPaidByMembers = toNumberOrZero(line.member_discount)
      totals.memberDiscountInCents += getMemberDiscountInCents(priceInCents, percentPaidByMembers)
    }
    // Suppliers charge by address, so their products have no `transport` fee.
    totals.shippingInCents += toCents(line.transport || 0) * quantity
    totals.couponLimitInCents += toCents(line.coupon ?? 0) * quantity
  }
  return totals
}
