/*
 * Prices and settles payments at a shop's counter, and lets logged-in users list, use and obtain
 * coupons and cards. The three payment callbacks share no stored state: each one looks up the
 * chosen discounts again from the request fields. That lookup only sees unused rows, so the price
 * and the subsidy must be worked out before `onPaid` marks those rows as used.
 */
import { toCents } from '../../../src/common/money.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { exchangeCodes, pickupCards, markCardsUsedForOrder } from '../../data/coupons.ts'
import { addPaidOrder } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { findShopById } from '../../data/shops.ts'
import { userCoupons, redeemCoupon, cityVouchers, couponStatus } from '../../data/valueBuy.ts'
import { registerOrderKind } from '../../pay.ts'
import { nextId } from '../../tables.ts'

/** Returns the user's unused rows in a table of coupons, vouchers or pickup cards. */
const getUnusedCoupons = <Row extends { user_id: number; status: number }>(table: Row[], user: Person) =>
  table.filter((row) => row.user_id === user.id && row.status === couponStatus.unused)

/**
 * Returns the coupon or city voucher and the pickup card that a customer has chosen for a payment, with their total
 * discount.
 */
function getPaymentDiscounts(fields: Fields, user: Person) {
  // `user_coupon_id` contains the id of either a coupon or a city voucher.
  const { user_coupon_id: couponOrVoucherId, user_third_coupon_id: cardId } = fields
  const coupon = getUnusedCoupons(userCoupons, user).find(({ id }) => id === Number(couponOrVoucherId))
  // The same id is searched in both tables, so their ids must not overlap. If both matched, the
  // coupon's amounts would win below, but `onPaid` would use up both rows.
  const voucher = getUnusedCoupons(cityVouchers, user).find(({ id }) => id === Number(couponOrVoucherId))
  const card = getUnusedCoupons(pickupCards, user).find(({ id }) => id === Number(cardId))
  // Choosing nothing is fine. An id that matches none of the user's unused rows is an error, so
  // the customer isn't silently charged the full price.
  const isCouponInvalid = Boolean(couponOrVoucherId) && !coupon && !voucher
  const isCardInvalid = Boolean(cardId) && !card
  // Only coupons and vouchers set a minimum purchase. A pickup card adds to the discount without
  // one.
  const minimumPurchase = coupon?.full_money ?? voucher?.consume_full_money
  const couponDiscount = coupon?.discount ?? voucher?.consume_money
  return {
    coupon,
    voucher,
    card,
    hasInvalidDiscount: isCouponInvalid || isCardInvalid,
    minimumPurchaseInCents: toCents(minimumPurchase),
    discountInCents: toCents(couponDiscount) + toCents(card?.coupon_money),
  }
}

// Payments at a shop's counter: the customer scans the shop's QR code and enters the amount.
registerOrderKind(OrderKind.scanToPay, {
  getPriceOrError(fields, me) {
    const amountInCents = toCents(fields.money)
    const { hasInvalidDiscount, minimumPurchaseInCents, discountInCents } = getPaymentDiscounts(fields, me)
    if (!findShopById(fields.merchant_id)) return '没有找到这家店'
    if (amountInCents <= 0) return '请输入金额'
    if (hasInvalidDiscount) return '优惠券已经用过了'
    // The minimum applies to the amount before discounts, and an amount equal to it is enough.
    if (amountInCents < minimumPurchaseInCents) return '未达到优惠条件'
    // A discount can exceed the amount, but no change is given. Paying 60.00 with a 20.00 voucher
    // and a 50.00 card gives 6000 - 7000 = -1000, which becomes 0.
    return Math.max(0, amountInCents - discountInCents)
  },
  onPaid(fields, me, cents) {
    const { coupon, voucher, card } = getPaymentDiscounts(fields, me)
    // The `!` relies on `getPriceOrError` having refused unknown shops before payment.
    const shop = findShopById(fields.merchant_id)!
    const orderId = addPaidOrder(me.id, OrderKind.scanToPay, shop.id, cents)
    if (coupon) redeemCoupon(coupon, orderId)
    if (voucher) voucher.status = couponStatus.used
    return markCardsUsedForOrder(card ? [card] : [], orderId)
  },
  // Only the city voucher counts here. Coupons and pickup cards add nothing to the subsidy.
  getSubsidy: (fields, me) => toCents(getPaymentDiscounts(fields, me).voucher?.consume_money),
})

export const couponArea: Area = {
  coupon: {
    scanList: requireLogin(({ merchant_id }, { me }) =>
      ok({
        // Leave out coupons without a type. The shop redeems these, and customers can't pay with them in the app.
        list: getUnusedCoupons(userCoupons, me).filter(
          (coupon) => coupon.red_packet_type && coupon.merchant_id === Number(merchant_id),
        ),
        list_zf: getUnusedCoupons(cityVouchers, me),
      }),
    ),
    couponThird: requireLogin(({ merchant_id }, { me }) =>
      ok({ list: getUnusedCoupons(pickupCards, me).filter((card) => card.merchant_id === Number(merchant_id)) }),
    ),
    useCoupon: requireLogin(({ card_id }, { me }) => {
      // Searching only the user's own unused coupons means that a repeated request, or another
      // user's coupon id, gets the refusal below.
      const coupon = getUnusedCoupons(userCoupons, me).find(({ id }) => id === Number(card_id))
      if (!coupon) return refuse('优惠券已经用过了')
      redeemCoupon(coupon)
      return ok(null, '使用成功')
    }),
    userList: requireLogin(({ type, status }, { me }) =>
      ok({
        list: userCoupons.filter(
          (coupon) =>
            coupon.user_id === me.id && coupon.red_packet_type === Number(type) && coupon.status === Number(status),
        ),
      }),
    ),
    userList_zf: requireLogin(({ status }, { me }) =>
      ok({ list: cityVouchers.filter((voucher) => voucher.user_id === me.id && voucher.status === Number(status)) }),
    ),
    duihuancode: requireLogin(({ use_code }, { me }) => {
      const exchangeCode = exchangeCodes.find(({ code }) => code === use_code)
      if (!exchangeCode) return refuse('兑换码不对')
      // A code works once across all users, not once per user.
      if (exchangeCode.usedBy) return refuse('兑换码已经用过了')
      exchangeCode.usedBy = me.id
      const { coupon_money } = exchangeCode
      // `couponThird` filters by shop, so it lists this card only for `merchant_id` 11.
      pickupCards.push({ id: nextId(), user_id: me.id, merchant_id: 11, coupon_money, status: 0 })
      return ok({ coupon_money })
    }),
  },
}
