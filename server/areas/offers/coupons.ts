import { toCents } from '../../../src/common/money.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nextId } from '../../tables.ts'
import { registerOrderKind } from '../../pay.ts'
import { exchangeCodes, pickupCards, markCardsUsedForOrder } from '../../data/coupons.ts'
import { addPaidOrder } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { findShopById } from '../../data/shops.ts'
import { userCoupons, redeemCoupon, cityVouchers } from '../../data/valueBuy.ts'

/** Returns the user's unused rows of a table that contains coupons, vouchers or cards. */
const getUnusedRows = <Row extends { user_id: number; status: number }>(rows: Row[], user: Person) =>
  rows.filter((row) => row.user_id === user.id && row.status === 0)

/** Finds the coupon, city voucher and pickup card that a customer uses for a payment, and adds up their discounts. */
function findDiscounts({ user_coupon_id, user_third_coupon_id }: Fields, user: Person) {
  // The app sends coupons and city vouchers in the same field.
  const coupon = getUnusedRows(userCoupons, user).find(({ id }) => id === Number(user_coupon_id))
  const voucher = getUnusedRows(cityVouchers, user).find(({ id }) => id === Number(user_coupon_id))
  const card = getUnusedRows(pickupCards, user).find(({ id }) => id === Number(user_third_coupon_id))
  const isCouponInvalid = Boolean(user_coupon_id) && !coupon && !voucher
  const isCardInvalid = Boolean(user_third_coupon_id) && !card
  return {
    coupon,
    voucher,
    card,
    hasInvalidDiscount: isCouponInvalid || isCardInvalid,
    minimumInCents: toCents(coupon?.full_money ?? voucher?.consume_full_money),
    discountInCents: toCents(coupon?.discount ?? voucher?.consume_money) + toCents(card?.coupon_money),
  }
}

// Payments in a shop, where the customer scans the shop's QR code and enters the amount.
registerOrderKind(OrderKind.scanToPay, {
  getPriceOrError(fields, me) {
    const amountInCents = toCents(fields.money)
    const { hasInvalidDiscount, minimumInCents, discountInCents } = findDiscounts(fields, me)
    if (!findShopById(fields.merchant_id)) return '没有找到这家店'
    if (amountInCents <= 0) return '请输入金额'
    if (hasInvalidDiscount) return '优惠券已经用过了'
    if (amountInCents < minimumInCents) return '未达到优惠条件'
    return Math.max(0, amountInCents - discountInCents)
  },
  onPaid(fields, me, cents) {
    const { coupon, voucher, card } = findDiscounts(fields, me)
    const shop = findShopById(fields.merchant_id)!
    const orderId = addPaidOrder(me.id, OrderKind.scanToPay, shop.id, cents)
    if (coupon) redeemCoupon(coupon, orderId)
    if (voucher) voucher.status = 1
    return markCardsUsedForOrder(card ? [card] : [], orderId)
  },
  getSubsidy: (fields, me) => toCents(findDiscounts(fields, me).voucher?.consume_money),
})

export const couponArea: Area = {
  coupon: {
    scanList: requireLogin(({ merchant_id }, { me }) =>
      ok({
        // Coupons without a type can't pay for anything in the app. Shops redeem them by their code.
        list: getUnusedRows(userCoupons, me).filter(
          (coupon) => coupon.red_packet_type && coupon.merchant_id === Number(merchant_id),
        ),
        list_zf: getUnusedRows(cityVouchers, me),
      }),
    ),
    couponThird: requireLogin(({ merchant_id }, { me }) =>
      ok({ list: getUnusedRows(pickupCards, me).filter((card) => card.merchant_id === Number(merchant_id)) }),
    ),
    useCoupon: requireLogin(({ card_id }, { me }) => {
      const coupon = getUnusedRows(userCoupons, me).find(({ id }) => id === Number(card_id))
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
      if (exchangeCode.usedBy) return refuse('兑换码已经用过了')
      exchangeCode.usedBy = me.id
      const { coupon_money } = exchangeCode
      pickupCards.push({ id: nextId(pickupCards), user_id: me.id, merchant_id: 11, coupon_money, status: 0 })
      return ok({ coupon_money })
    }),
  },
}
