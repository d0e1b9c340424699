import { toCents, toYuan } from '@/common/money'
import type { CityVoucher, UserCoupon } from '@/records/coupon'
import type { ShopRecord } from '@/records/merchant'

/** A discount for a payment to a merchant: a coupon from the merchant, or a city voucher from the government. */
export type PayCoupon = UserCoupon & CityVoucher

/** A pickup card, which pays a fixed amount at one merchant. */
export interface PickupCard {
  id?: number
  coupon_money?: string | number
}

/**
 * Returns 0 for a merchant's coupon, or 2 for a voucher from the city's lottery. For any other city voucher, returns
 * the id of the merchant category that accepts it.
 */
const getVoucherType = (coupon: PayCoupon) => Number(coupon.consume_type) || 0

/** Whether a voucher was won in the city's lottery. It's only valid in that city, and on the phone that won it. */
export const isLotteryVoucher = (coupon: PayCoupon) => getVoucherType(coupon) === 2

/** Whether a coupon pays for a complete set meal. */
export const isSetMealCoupon = (coupon: PayCoupon | undefined) =>
  coupon !== undefined && getVoucherType(coupon) === 0 && Number(coupon.red_packet_type) === 2

/** Returns a unique key. The id isn't unique, because a coupon and a voucher can have the same one. */
export const getCouponKey = (coupon: PayCoupon) => `${getVoucherType(coupon) > 0 ? 'voucher' : 'coupon'} ${coupon.id}`

export const isSameCoupon = (coupon: PayCoupon, otherCoupon: PayCoupon | undefined) =>
  otherCoupon !== undefined && getCouponKey(coupon) === getCouponKey(otherCoupon)

const acceptsLotteryVouchers = (shop: ShopRecord) => Number(shop.consume_type) === 2

function acceptsVoucher(shop: ShopRecord, voucher: PayCoupon) {
  if (isLotteryVoucher(voucher)) return acceptsLotteryVouchers(shop)
  const merchantCategory = getVoucherType(voucher)
  return merchantCategory > 2 && merchantCategory === Number(shop.classify_one)
}

/** Returns the user's coupons, followed by the city vouchers that the shop accepts. */
export const getUsableCoupons = (coupons: PayCoupon[], vouchers: PayCoupon[], shop: ShopRecord) => [
  ...coupons,
  ...vouchers.filter((voucher) => acceptsVoucher(shop, voucher)),
]

/** Whether the shop accepts lottery vouchers at the moment. */
export const canUseLotteryVouchers = (shop: ShopRecord) =>
  Number(shop.consume_status) === 1 && acceptsLotteryVouchers(shop)

/** Returns the lottery vouchers that the payment page suggests to the user. */
export const getSuggestedVouchers = (coupons: PayCoupon[], shop: ShopRecord) =>
  canUseLotteryVouchers(shop) ? coupons.filter(isLotteryVoucher) : []

/** Subtracts a discount from an amount. Both are in yuan. */
function subtractDiscount(amount: string, discount: string | number | undefined) {
  const cents = toCents(amount) - toCents(discount)
  return cents < 0 ? '0' : toYuan(cents)
}

/** Returns the texts that describe a coupon, its discount, and the amount that the user still has to pay. */
export function describeCoupon(coupon: PayCoupon, amount: string) {
  if (getVoucherType(coupon) >= 2) {
    const { consume_full_money: minimumAmount, consume_money: discount } = coupon
    return {
      label: '生活消费券',
      text: `消费满${minimumAmount ?? 0}抵${discount ?? 0}`,
      discount: discount ?? 0,
      amountDue: subtractDiscount(amount, discount),
    }
  }
  return {
    label: isSetMealCoupon(coupon) ? '套餐券' : '代金券',
    text: coupon.coupon_title ?? '',
    discount: coupon.discount ?? 0,
    amountDue: isSetMealCoupon(coupon) ? '0.00' : subtractDiscount(amount, coupon.discount),
  }
}

interface Payment {
  /** The full amount in yuan, as the user has typed it. */
  amount: string
  card?: PickupCard
  coupon?: PayCoupon
  shop: ShopRecord
  /** The city where the phone is. Empty if the location is unknown. */
  city: string
  /** Whether the user has won the lottery voucher on this phone. */
  isWinningPhone: boolean
}

/** Returns an error message if the payment isn't possible, or undefined if it is. */
export function findPaymentError({ amount, card, coupon, shop, city, isWinningPhone }: Payment): string | undefined {
  const amountInCents = toCents(amount)
  const cardInCents = toCents(card?.coupon_money)
  if (card && amountInCents < cardInCents) return '超过优惠券金额'
  // The user pays nothing for a set meal, so the amount doesn't matter.
  if (isSetMealCoupon(coupon)) return undefined
  if (amountInCents <= 0) return '请输入金额'
  if (card && amountInCents === cardInCents) return '订单金额需大于优惠券金额'
  if (!coupon) return undefined
  const voucherType = getVoucherType(coupon)
  if (isLotteryVoucher(coupon)) {
    if (!city) return '请检查定位设置,重新扫码!'
    if (city !== '重庆市') return '请在重庆市内使用优惠券!'
    if (!isWinningPhone) return '开奖手机与消费手机不一致'
  } else if (voucherType > 2 && voucherType !== Number(shop.classify_one)) {
    return '商家类型与优惠券不匹配'
  }
  const minimumAmount = voucherType >= 2 ? coupon.consume_full_money : coupon.full_money
  return amountInCents < toCents(minimumAmount) ? '未达到优惠条件' : undefined
}
