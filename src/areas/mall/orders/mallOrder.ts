import type { PaymentParams } from '@/api/replies'
import { calculateCartTotals } from '@/areas/mall/home/mallPrices'
import { toText } from '@/common/coerce'
import { toCents, toYuan } from '@/common/money'
import type { PlatformCoupon } from '@/records/coupon'
import type { CartCoupon, MallCartLine } from '@/records/mall'
import { OrderKind } from '@/records/orderKind'
import type { AddressRecord } from '@/records/place'
import { getSupplierItems, isShippedBySupplier } from './supplierShipping'

export interface MallOrder {
  lines: MallCartLine[]
  /** Shipping fee of the suppliers. The lines contain the platform's own shipping fees. */
  supplierShippingInCents: number
  platformCoupon?: PlatformCoupon
  pickupCard?: PlatformCoupon
  /** The user's coupons for single products. Only used if the order comes from the cart. */
  cartCoupons?: CartCoupon[]
}

const sumYuanInCents = (amounts: (number | string | undefined)[]) =>
  amounts.reduce<number>((sum, amount) => sum + toCents(amount), 0)

/** Calculates the amounts that the order page shows. The server calculates the final price itself. */
export function calculateOrderAmounts(order: MallOrder) {
  const { lines, supplierShippingInCents, platformCoupon, pickupCard, cartCoupons = [] } = order
  const cartTotals = calculateCartTotals(lines)
  const { productsInCents, memberDiscountInCents, couponLimitInCents } = cartTotals
  const shippingInCents = cartTotals.shippingInCents + supplierShippingInCents

  // If the user orders from the product page instead of the cart, the line contains the product's coupon.
  const linesWithCoupon = lines.filter((line) => line.single_coupon)
  const lineCouponsInCents = sumYuanInCents(linesWithCoupon.map((line) => line.single_coupon_money))
  const cartCouponsInCents = sumYuanInCents(cartCoupons.map((coupon) => coupon.coupon_money))
  const productCouponsInCents = lineCouponsInCents || cartCouponsInCents

  // A pickup card gives no change, so it mustn't be worth more than the price after all other discounts.
  const discountsInCents = memberDiscountInCents + toCents(platformCoupon?.coupon_money) + productCouponsInCents
  const pickupCardLimitInCents = productsInCents + shippingInCents - discountsInCents
  const amountDueInCents = pickupCardLimitInCents - toCents(pickupCard?.coupon_money)
  return {
    productsInCents,
    shippingInCents,
    memberDiscountInCents,
    /** Maximum value of the platform coupon for this order. */
    couponLimitInCents,
    productCouponsInCents,
    /** Maximum value of the pickup card for this order. */
    pickupCardLimitInCents,
    amountDueInCents: Math.max(0, amountDueInCents),
  }
}

interface OrderBuyer {
  /** The buyer's user ID. */
  id?: number
  address: AddressRecord
  /** ID of the user who shared the product with the buyer and earns a commission. */
  sharerId?: string
  isReseller: boolean
}

/** Returns the request parameters for paying a mall order. */
export function createPaymentParams(order: MallOrder, { id, address, sharerId, isReseller }: OrderBuyer) {
  const { lines, platformCoupon, pickupCard, cartCoupons = [] } = order
  const { productsInCents, shippingInCents, productCouponsInCents } = calculateOrderAmounts(order)
  // Send the price without discounts, because the server subtracts these itself.
  const fullPriceInYuan = toYuan(productsInCents + shippingInCents)
  const [province, city, county] = toText(address.address).split('/')
  const params: PaymentParams['mallOrder'] = {
    total_money: fullPriceInYuan,
    money: fullPriceInYuan,
    user_id: id,
    address_id: address.id,
    order_type: OrderKind.mall,
    third_address: {
      consignee: address.nickname,
      phone: address.phone,
      province: address.province ?? province,
      city: address.city ?? city,
      area: address.county ?? county,
      // Despite its name, `street` contains the complete region.
      street: address.address,
      description: address.detailed_address,
    },
    goods: lines,
    spu: getSupplierItems(lines),
    transport: shippingInCents / 100,
    // 1 if suppliers ship any of the products, 2 if the platform ships all of them.
    goods_type: lines.some(isShippedBySupplier) ? 1 : 2,
    pay_mode: 'app',
  }
  if (sharerId) params.share_user_id = sharerId
  if (platformCoupon) params.user_coupon_id = platformCoupon.id
  if (pickupCard) params.user_third_coupon_id = pickupCard.id
  if (isReseller) params.is_sell = 1
  if (productCouponsInCents) {
    const lineCouponId = lines.find((line) => line.single_coupon)?.single_coupon
    params.single_coupon = lineCouponId ? [lineCouponId] : cartCoupons.map((coupon) => coupon.id)
  }
  const merchantIds = lines.map((line) => line.merchant_id).filter(Boolean)
  if (merchantIds.length) params.merchant_id = merchantIds.join(',')
  return params
}
