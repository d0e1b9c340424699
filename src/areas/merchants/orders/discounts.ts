import type { PricedOrderLine } from '@/areas/merchants/shops/productPrices'
import { toCents } from '@/common/money'
import type { CouponEntry } from '@/components/pay/CouponSheet.vue'

/*
 * Discounts for an order in a shop. The amounts are only an estimate for the buyer. The order contains the ids of the
 * coupons, and the server calculates the final price.
 */

/** The amounts that limit which coupons and cards the user can apply to an order. */
export interface OrderAmounts {
  /** Price of the order before all discounts. */
  totalInCents: number
  /** Discount for platform members, or 0 if the user isn't a member. */
  memberDiscountInCents: number
}

export const sumCouponsInCents = (coupons: CouponEntry[]) => coupons.reduce((sum, { money }) => sum + toCents(money), 0)

/** Returns how many cents platform members save on an order line. There is no member price for variants. */
export function getLineMemberDiscountInCents({ norm_id, good_price, vip_scale, num }: PricedOrderLine) {
  const hasVariant = Boolean(Number(norm_id))
  const percentToPay = Number(vip_scale)
  const hasMemberPrice = percentToPay > 0 && percentToPay < 100
  if (hasVariant || !hasMemberPrice) return 0
  return Math.round((toCents(good_price) * (100 - percentToPay) * num) / 100)
}

/** Pickup cards, and coupons from group leaders. An order can't contain both kinds. */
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

/** Returns an error message if the user can't apply a coupon to the order, or can't remove an applied one. */
export function findCouponError(kind: CouponKind, coupon: CouponEntry, applied: AppliedCoupons, amounts: OrderAmounts) {
  const { totalInCents, memberDiscountInCents } = amounts
  const { otherKind, maxCount, maxCountError, totalReachedError } = couponRules[kind]
  const appliedCoupons = applied[kind]

  if (applied[otherKind].length) return '不能同时选择两张类型券'
  const isApplied = appliedCoupons.some(({ id }) => id === coupon.id)
  if (isApplied) return undefined
  if (sumCouponsInCents(appliedCoupons) >= totalInCents) return totalReachedError
  if (appliedCoupons.length >= maxCount) return maxCountError
  const newSumInCents = sumCouponsInCents([...appliedCoupons, coupon])
  return newSumInCents >= totalInCents - memberDiscountInCents ? '订单金额需大于提货券金额' : undefined
}

const maxStoredCardPaymentInCents = 1_000_000

/**
 * Returns an error message if the user can't pay an order with stored-value cards. Cards have to pay the whole price,
 * so they can't be combined with coupons.
 */
export function findStoredCardError({ pickupCards, groupCoupons }: AppliedCoupons, amounts: OrderAmounts) {
  if (groupCoupons.length) return '不能同时使用团团券和臻享卡支付'
  if (pickupCards.length) return '不能同时使用提货券和臻享卡支付'
  const amountDueInCents = amounts.totalInCents - amounts.memberDiscountInCents
  return amountDueInCents > maxStoredCardPaymentInCents ? '支付金额大于1万,请使用其他支付方式' : undefined
}

/** Returns an error message if the balance of the chosen stored-value cards is too low for the order. */
export function findCardBalanceError(cards: CouponEntry[], amounts: OrderAmounts) {
  if (!cards.length) return '请选择卡'
  const amountDueInCents = amounts.totalInCents - amounts.memberDiscountInCents
  return sumCouponsInCents(cards) < amountDueInCents ? '卡余额不足' : undefined
}
