import type { PricedOrderLine } from '@/areas/merchants/shops/productPrices'
import { toCents } from '@/common/money'
import type { CouponEntry } from '@/components/pay/CouponSheet.vue'

/*
 * Discount rules for orders in shops. These rules only determine the price that the order page shows. The server
 * calculates the final price itself, based on the coupon ids in the order.
 */

/** The price of an order, which limits the coupons and cards that the user can apply. */
export interface OrderAmounts {
  /** Price of the order before all discounts. */
  totalInCents: number
  /** Discount for platform members, or 0 if the user isn't a member. */
  memberDiscountInCents: number
}

/** Returns the total value of the coupons or cards in cents. */
export const getCouponTotalInCents = (coupons: CouponEntry[]) =>
  coupons.reduce((sum, { money }) => sum + toCents(money), 0)

/**
 * Returns how many cents a platform member saves on an order line. The discount is calculated from the regular price,
 * so it can be larger than a flash sale price. Members then get no discount. They also get none for variants.
 */
export function getLineMemberDiscountInCents({ norm_id, good_price, vip_scale, num, cents }: PricedOrderLine) {
  const hasVariant = Boolean(Number(norm_id))
  const percentToPay = Number(vip_scale)
  const hasMemberPrice = percentToPay > 0 && percentToPay < 100
  if (hasVariant || !hasMemberPrice) return 0
  const discountPercent = 100 - percentToPay
  const discountInCents = Math.round((toCents(good_price) * discountPercent * num) / 100)
  return discountInCents < cents * num ? discountInCents : 0
}

/** The buyer can apply either pickup cards or coupons from a group leader to an order, but not both. */
export type CouponKind = 'pickupCards' | 'groupCoupons'
export type AppliedCoupons = Record<CouponKind, CouponEntry[]>

const couponRules = {
  pickupCards: {
    otherKind: 'groupCoupons',
    maxCount: 2,
    maxCountError: '只能选择两张券',
    totalReachedError: '订单金额需大于提货券金额',
  },
  groupCoupons: {
    otherKind: 'pickupCards',
    maxCount: 1,
    maxCountError: '只能选择一张团团券',
    totalReachedError: '订单金额需大于团团券金额',
  },
} as const

/** Returns an error message if the user can't apply the tapped coupon to the order. */
export function findApplyCouponError(
  kind: CouponKind,
  coupon: CouponEntry,
  applied: AppliedCoupons,
  amounts: OrderAmounts,
) {
  const { totalInCents, memberDiscountInCents } = amounts
  const { otherKind, maxCount, maxCountError, totalReachedError } = couponRules[kind]
  const appliedCoupons = applied[kind]

  if (applied[otherKind].length) return '不能同时选择两张类型券'
  // Tapping an applied coupon removes it from the order, which is always allowed.
  const isApplied = appliedCoupons.some(({ id }) => id === coupon.id)
  if (isApplied) return undefined

  if (getCouponTotalInCents(appliedCoupons) >= totalInCents) return totalReachedError
  if (appliedCoupons.length >= maxCount) return maxCountError
  const newCouponTotalInCents = getCouponTotalInCents([...appliedCoupons, coupon])
  const priceBeforeCouponsInCents = totalInCents - memberDiscountInCents
  return newCouponTotalInCents >= priceBeforeCouponsInCents ? '订单金额需大于提货券金额' : undefined
}

const maxStoredCardPaymentInCents = 1_000_000

/**
 * Returns an error message if the order is too expensive for stored-value cards, or if the user has applied coupons.
 * Stored-value cards have to cover the whole price, so they can't be combined with coupons.
 */
export function findStoredCardError({ pickupCards, groupCoupons }: AppliedCoupons, amounts: OrderAmounts) {
  if (groupCoupons.length) return '不能同时使用团团券和臻享卡支付'
  if (pickupCards.length) return '不能同时使用提货券和臻享卡支付'
  const amountDueInCents = amounts.totalInCents - amounts.memberDiscountInCents
  return amountDueInCents > maxStoredCardPaymentInCents ? '支付金额大于1万,请使用其他支付方式' : undefined
}

/** Returns an error message if no stored-value cards are chosen, or if the chosen cards don't cover the price. */
export function findCardBalanceError(cards: CouponEntry[], amounts: OrderAmounts) {
  if (!cards.length) return '请选择卡'
  const amountDueInCents = amounts.totalInCents - amounts.memberDiscountInCents
  return getCouponTotalInCents(cards) < amountDueInCents ? '卡余额不足' : undefined
}
