import { toCents, toYuan } from '@/common/money'
import type { CityVoucher, UserCoupon } from '@/records/coupon'
import type { ShopRecord } from '@/records/merchant'

/** What a user can apply when he pays a merchant: a coupon he holds, or a voucher of the government. */
export type PayCoupon = UserCoupon & CityVoucher

/** A card with an amount for one merchant. */
export interface PickupCard {
  id?: number
  coupon_money?: string | number
}

const kind = (coupon: PayCoupon) => Number(coupon.consume_type) || 0
/** From the draw of the city: only the phone that drew it pays with it, and only there. */
export const isDrawn = (coupon: PayCoupon) => kind(coupon) === 2
export const isSetMeal = (coupon: PayCoupon | undefined) =>
  coupon !== undefined && !kind(coupon) && Number(coupon.red_packet_type) === 2

/** A coupon and a voucher can have one id. */
export const couponKey = (coupon: PayCoupon) => `${kind(coupon) > 0 ? 'voucher' : 'coupon'} ${coupon.id}`
export const isSameCoupon = (one: PayCoupon, other: PayCoupon | undefined) =>
  other !== undefined && couponKey(one) === couponKey(other)

const takesCityVouchers = (shop: ShopRecord) => Number(shop.consume_type) === 2

/** The user's coupons, then those vouchers that this shop accepts. */
export const usableCoupons = (coupons: PayCoupon[], vouchers: PayCoupon[], shop: ShopRecord) => [
  ...coupons,
  ...vouchers.filter((voucher) =>
    isDrawn(voucher) ? takesCityVouchers(shop) : kind(voucher) > 2 && kind(voucher) === Number(shop.classify_one),
  ),
]

/** Whether vouchers can be used there today. */
export const vouchersOpen = (shop: ShopRecord) => Number(shop.consume_status) === 1 && takesCityVouchers(shop)

/** City vouchers that the page offers by itself. */
export const offeredVouchers = (coupons: PayCoupon[], shop: ShopRecord) =>
  vouchersOpen(shop) ? coupons.filter(isDrawn) : []

/** How an applied coupon is described, and what remains to pay after it. */
export function describeCoupon(coupon: PayCoupon, amount: string) {
  const less = (off: string | number | undefined) => {
    const left = toCents(amount) - toCents(off)
    return left < 0 ? '0' : toYuan(left)
  }
  if (kind(coupon) >= 2) {
    const { consume_full_money, consume_money } = coupon
    return {
      label: '生活消费券',
      text: `消费满${consume_full_money ?? 0}抵${consume_money ?? 0}`,
      most: consume_money ?? 0,
      rest: less(consume_money),
    }
  }
  return {
    label: isSetMeal(coupon) ? '套餐券' : '代金券',
    text: coupon.coupon_title ?? '',
    most: coupon.discount ?? 0,
    rest: isSetMeal(coupon) ? '0.00' : less(coupon.discount),
  }
}

interface Payment {
  amount: string
  card?: PickupCard
  coupon?: PayCoupon
  shop: ShopRecord
  /** Where the phone is. */
  city: string
  /** Whether a drawn voucher was won on this phone. */
  isWinningPhone: boolean
}

/** Why this payment can't be made, or nothing when it can. */
export function refuse({ amount, card, coupon, shop, city, isWinningPhone }: Payment): string | undefined {
  const cents = toCents(amount)
  const cardCents = toCents(card?.coupon_money)
  if (card && cents < cardCents) return '超过优惠券金额'
  // Nothing is paid for a set meal, so the amount doesn't matter.
  if (isSetMeal(coupon)) return undefined
  if (cents <= 0) return '请输入金额'
  if (card && cents === cardCents) return '订单金额需大于优惠券金额'
  if (!coupon) return undefined
  if (isDrawn(coupon)) {
    if (!city) return '请检查定位设置,重新扫码!'
    if (city !== '重庆市') return '请在重庆市内使用优惠券!'
    if (!isWinningPhone) return '开奖手机与消费手机不一致'
  } else if (kind(coupon) > 2 && kind(coupon) !== Number(shop.classify_one)) return '商家类型与优惠券不匹配'
  const threshold = kind(coupon) >= 2 ? coupon.consume_full_money : coupon.full_money
  return cents < toCents(threshold) ? '未达到优惠条件' : undefined
}
