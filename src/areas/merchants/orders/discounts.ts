import type { ConfirmGoodsLine } from '@/areas/merchants/shops/goods'
import { toCents } from '@/common/money'
import type { CouponEntry } from '@/components/pay/CouponSheet.vue'

/**
 * What can be taken off an order at a merchant. All of it is an estimate for the buyer: the order
 * names his coupons, and the server works out the charge.
 */
export interface Bill {
  /** The goods, in cents. */
  amount: number
  /** What this buyer saves as a member: nothing for others. */
  saving: number
}

export const worth = (entries: CouponEntry[]) => entries.reduce((sum, { money }) => sum + toCents(money), 0)

/** What a member saves on a line, in cents: nothing where goods have sizes. */
export function lineSaving({ norm_id, good_price, vip_scale, num }: ConfirmGoodsLine) {
  const percent = Number(vip_scale)
  if (Number(norm_id) || !(percent > 0 && percent < 100)) return 0
  return Math.round((toCents(good_price) * (100 - percent) * num) / 100)
}

/** Pickup vouchers, and the coupons of group buying; an order takes one of these kinds. */
export type CouponKind = 'voucher' | 'group'
export type Applied = Record<CouponKind, CouponEntry[]>

const rules = {
  voucher: { other: 'group', most: 2, enough: '只能选择两张券', covered: '订单金额需大于提货券金额' },
  group: { other: 'voucher', most: 1, enough: '只能选择一张团团券', covered: '订单金额需大于团团券金额' },
} as const

/** Why a coupon can't be applied, or no longer; nothing when it can. */
export function refuseCoupon(kind: CouponKind, one: CouponEntry, applied: Applied, { amount, saving }: Bill) {
  const { other, most, enough, covered } = rules[kind]
  const own = applied[kind]
  if (applied[other].length) return '不能同时选择两张类型券'
  if (own.some(({ id }) => id === one.id)) return undefined
  if (worth(own) >= amount) return covered
  if (own.length >= most) return enough
  return worth([...own, one]) >= amount - saving ? '订单金额需大于提货券金额' : undefined
}

/** Why an order can't be paid by stored-value cards. They pay all of it, without coupons. */
export function refuseCards({ voucher, group }: Applied, { amount, saving }: Bill) {
  if (group.length) return '不能同时使用团团券和臻享卡支付'
  if (voucher.length) return '不能同时使用提货券和臻享卡支付'
  return amount - saving > 1_000_000 ? '支付金额大于1万,请使用其他支付方式' : undefined
}

/** Why these cards don't pay it. */
export function refuseBalance(cards: CouponEntry[], { amount, saving }: Bill) {
  if (!cards.length) return '请选择卡'
  return worth(cards) < amount - saving ? '卡余额不足' : undefined
}
