import { arrayOrEmpty } from '@/common/coerce'
import { toCents, toYuan } from '@/common/money'
import type { MallProductDetails, MallCartLine, MallPrices, MallProductVariant } from '@/records/mall'
import type { MembershipRecord } from '@/records/user'

export const toNumberOrZero = (value: unknown) => Number(value) || 0

/**
 * Returns the price before any discount. Resellers pay a different price: the supplier's agreement price plus a margin,
 * which is a percentage of that price.
 */
export function getSalePriceInCents(prices: MallPrices, isResale: boolean, marginPercent: unknown) {
  if (!isResale) return Math.round(toNumberOrZero(prices.guide_price))
  const percentWithMargin = 100 + toNumberOrZero(marginPercent)
  return Math.round((toNumberOrZero(prices.agreement_price) * percentWithMargin) / 100)
}

/** Facts about the buyer that affect the price of a product. */
export interface MallBuyer {
  /** Resellers pay the resale price and get no discounts. */
  isReseller: boolean
  membership?: MembershipRecord | null
}

/** Whether a platform membership is active. An expired membership has level 0. */
export function isActiveMembership(membership?: MembershipRecord | null) {
  const level = membership?.lv
  return Boolean(level) && String(level) !== '0'
}

/** Returns the percentage of the price that members pay. It is 100 if there is no member discount. */
function getMemberPricePercent({ thirdGoods }: MallProductDetails, { isReseller }: MallBuyer) {
  const percent = toNumberOrZero(thirdGoods?.lv_discount)
  const hasMemberDiscount = !isReseller && percent > 0 && percent < 100
  return hasMemberDiscount ? percent : 100
}

const getMemberDiscountInCents = (priceInCents: number, memberPricePercent: number) =>
  Math.round((priceInCents * (100 - memberPricePercent)) / 100)

/** Calculates what a buyer pays for one unit of a product, and which discounts the buyer gets. */
export function calculatePriceForBuyer(product: MallProductDetails, buyer: MallBuyer) {
  const priceInCents = getSalePriceInCents(product, buyer.isReseller, product.thirdGoods?.profit)
  const isMember = isActiveMembership(buyer.membership)
  const memberDiscountInCents = getMemberDiscountInCents(priceInCents, getMemberPricePercent(product, buyer))
  const buyerDiscountInCents = isMember ? memberDiscountInCents : 0
  const couponLimitInCents = buyer.isReseller ? 0 : toCents(product.thirdGoods?.coupon_limit)
  return {
    /** Price before discounts. */
    priceInCents,
    isMember,
    /** Discount for members. Buyers without a membership see how much they would save with one. */
    memberDiscountInCents,
    /** The part of the price that can be paid with platform coupons. */
    couponLimitInCents,
    hasDiscount: buyerDiscountInCents > 0 || couponLimitInCents !== 0,
    /** Price after the member discount and the largest possible coupon. */
    discountedPriceInCents: Math.max(0, priceInCents - buyerDiscountInCents - couponLimitInCents),
  }
}

export const getProductVariants = ({ specs }: MallProductDetails) => arrayOrEmpty(specs?.options)

export const getVariantPriceInCents = (
  variant: MallProductVariant,
  product: MallProductDetails,
  { isReseller }: MallBuyer,
) => getSalePriceInCents(variant, isReseller, product.thirdGoods?.profit)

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

/** Creates the cart line for a product. Orders use the same format. */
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
  const memberPricePercent = getMemberPricePercent(product, buyer)
  if (isMember && memberPricePercent < 100) {
    // Despite its name, `member_price` is the discount.
    line.member_price = toYuan(getMemberDiscountInCents(priceInCents, memberPricePercent))
    line.member_discount = memberPricePercent
  }
  if (couponLimitInCents) line.coupon = couponLimitInCents / 100
  if (coupon && !buyer.isReseller) {
    line.single_coupon = coupon.id
    line.single_coupon_money = coupon.money
  }
  if (buyer.isReseller) line.is_sell = 1
  return line
}

/** Adds up the prices, discounts and shipping fees of all products in an order. */
export function sumCartLines(lines: MallCartLine[]) {
  const sums = { productsInCents: 0, memberDiscountInCents: 0, shippingInCents: 0, couponLimitInCents: 0 }
  for (const line of lines) {
    const quantity = toNumberOrZero(line.num)
    const priceInCents = toCents(line.price) * quantity
    sums.productsInCents += priceInCents
    if (line.member_price) {
      sums.memberDiscountInCents += getMemberDiscountInCents(priceInCents, toNumberOrZero(line.member_discount))
    }
    // Only the platform's own products have this fee. The suppliers' fees depend on the address.
    sums.shippingInCents += toCents(line.transport || 0) * quantity
    sums.couponLimitInCents += toCents(line.coupon ?? 0) * quantity
  }
  return sums
}
