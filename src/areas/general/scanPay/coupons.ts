import { toCents, toYuan } from '@/common/money'
import type { CityVoucher, UserCoupon } from '@/records/coupon'
import type { ShopRecord } from '@/records/merchant'

/** A discount on a payment to a merchant: either a merchant's coupon or a city voucher from the government. */
export type PayCoupon = UserCoupon & CityVoucher

/** A pickup card, which pays a fixed amount at one merchant. */
export interface PickupCard {
  id?: number
  coupon_money?: string | number
}

/** Value of `consume_type` for vouchers that the user has won in the city's lottery. */
const lotteryType = 2

/**
 * Returns the type of a city voucher: `lotteryType`, or the id of the only merchant category that accepts the voucher.
 * Coupons from merchants have type 0.
 */
const getVoucherType = (coupon: PayCoupon) => Number(coupon.consume_type) || 0

/** Whether a coupon is a city lottery voucher, which is only valid in that city and on the phone that won it. */
export const isLotteryVoucher = (coupon: PayCoupon) => getVoucherType(coupon) === lotteryType

/** Whether a city voucher is only valid for merchants of one category. */
const isCategoryVoucher = (coupon: PayCoupon) => getVoucherType(coupon) > lotteryType

const isCityVoucher = (coupon: PayCoupon) => isLotteryVoucher(coupon) || isCategoryVoucher(coupon)

/** Whether a merchant's coupon pays for a complete set meal, instead of reducing the price. */
export function isSetMealCoupon(coupon: PayCoupon | undefined) {
  if (!coupon) return false
  const isMerchantCoupon = getVoucherType(coupon) === 0
  const isForSetMeal = Number(coupon.red_packet_type) === 2
  return isMerchantCoupon && isForSetMeal
}

/** Returns a unique key for a coupon or voucher. Its id isn't enough, because coupons and vouchers can share an id. */
export function getCouponKey(coupon: PayCoupon) {
  const kind = getVoucherType(coupon) > 0 ? 'voucher' : 'coupon'
  return `${kind} ${coupon.id}`
}

export function isSameCoupon(coupon: PayCoupon, otherCoupon: PayCoupon | undefined) {
  return otherCoupon !== undefined && getCouponKey(coupon) === getCouponKey(otherCoupon)
}

/** Whether the shop is an ordinary shop (2). Big supermarkets (1) don't accept lottery vouchers. */
const isOrdinaryVoucherShop = (shop: ShopRecord) => Number(shop.consume_type) === 2

/** Whether a category voucher is for the category of the shop. */
function isForShopCategory(voucher: PayCoupon, shop: ShopRecord) {
  const shopCategoryId = Number(shop.classify_one)
  return getVoucherType(voucher) === shopCategoryId
}

function doesShopAcceptVoucher(shop: ShopRecord, voucher: PayCoupon) {
  if (isLotteryVoucher(voucher)) return isOrdinaryVoucherShop(shop)
  return isCategoryVoucher(voucher) && isForShopCategory(voucher, shop)
}

/** Returns the user's coupons, followed by the city vouchers that the shop accepts. */
export function getUsableCoupons(coupons: PayCoupon[], vouchers: PayCoupon[], shop: ShopRecord) {
  const acceptedVouchers = vouchers.filter((voucher) => doesShopAcceptVoucher(shop, voucher))
  return [...coupons, ...acceptedVouchers]
}

/** Whether the user can pay with lottery vouchers in this shop. */
export function canUseLotteryVouchers(shop: ShopRecord) {
  const acceptsCityVouchers = Number(shop.consume_status) === 1
  return acceptsCityVouchers && isOrdinaryVoucherShop(shop)
}

/** Returns the lottery vouchers that the payment page suggests to the user. */
export function getSuggestedLotteryVouchers(coupons: PayCoupon[], shop: ShopRecord) {
  return canUseLotteryVouchers(shop) ? coupons.filter(isLotteryVoucher) : []
}

/** Subtracts a discount from an amount, both in yuan. The result is never negative. */
function subtractDiscount(amount: string, discount: string | number | undefined) {
  const remainingCents = toCents(amount) - toCents(discount)
  return remainingCents < 0 ? '0' : toYuan(remainingCents)
}

/** Returns a label and a description of a coupon, its discount, and the amount that the user still has to pay. */
export function describeCoupon(coupon: PayCoupon, amount: string) {
  if (isCityVoucher(coupon)) {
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

/** Returns the amount in yuan that is left to pay after the coupon and the pickup card. */
export function getAmountDue(amount: string, coupon?: PayCoupon, card?: PickupCard) {
  const amountAfterCoupon = coupon ? describeCoupon(coupon, amount).amountDue : amount
  return card ? subtractDiscount(amountAfterCoupon, card.coupon_money) : amountAfterCoupon
}

interface Payment {
  /** Amount in yuan before all discounts, as typed by the user. */
  amount: string
  card?: PickupCard
  coupon?: PayCoupon
  shop: ShopRecord
  /** City where the phone is. Empty if the location is unknown. */
  city: string
  /** Whether the user has won the lottery voucher on this phone. */
  isWinningPhone: boolean
}

/** Checks a payment with its coupon and pickup card. Returns an error message, or undefined if the payment is valid. */
export function findPaymentError({ amount, card, coupon, shop, city, isWinningPhone }: Payment): string | undefined {
  const amountInCents = toCents(amount)
  const cardInCents = toCents(card?.coupon_money)
  if (card && amountInCents < cardInCents) return '超过优惠券金额'
  // The user pays nothing for a set meal, so the amount doesn't matter.
  if (isSetMealCoupon(coupon)) return undefined
  if (amountInCents <= 0) return '请输入金额'
  if (card && amountInCents === cardInCents) return '订单金额需大于优惠券金额'
  if (!coupon) return undefined
  if (isLotteryVoucher(coupon)) {
    if (!city) return '请检查定位设置,重新扫码!'
    if (city !== '重庆市') return '请在重庆市内使用优惠券!'
    if (!isWinningPhone) return '开奖手机与消费手机不一致'
  } else if (isCategoryVoucher(coupon) && !isForShopCategory(coupon, shop)) {
    return '商家类型与优惠券不匹配'
  }
  const minimumAmount = isCityVoucher(coupon) ? coupon.consume_full_money : coupon.full_money
  if (amountInCents < toCents(minimumAmount)) return '未达到优惠条件'
  // A pickup card gives no change, so it must be worth less than the amount after the coupon.
  const amountAfterCouponInCents = toCents(getAmountDue(amount, coupon))
  return card && cardInCents >= amountAfterCouponInCents ? '用券后的金额需大于卡的金额' : undefined
}
