import { toCents } from '../../../src/common/money.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nextId } from '../../tables.ts'
import { registerOrderKind } from '../../pay.ts'
import { exchangeCodes, pickupCards, redeemCards } from '../../data/coupons.ts'
import { addPaidOrder } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { findShopById } from '../../data/shops.ts'
import { coupons, redeemCoupon, vouchers } from '../../data/valueBuy.ts'

const unused = (me: Person) => (one: { user_id: number; status: number }) => one.user_id === me.id && one.status === 0

/** What a payer has laid on the table of a shop, and what it takes off, in cents. */
function applied({ user_coupon_id, user_third_coupon_id }: Fields, me: Person) {
  const own = unused(me)
  const coupon = coupons.find((one) => one.id === Number(user_coupon_id) && own(one))
  const voucher = vouchers.find((one) => one.id === Number(user_coupon_id) && own(one))
  const card = pickupCards.find((one) => one.id === Number(user_third_coupon_id) && own(one))
  return {
    coupon,
    voucher,
    card,
    missing: Boolean((user_coupon_id && !coupon && !voucher) || (user_third_coupon_id && !card)),
    from: toCents(coupon?.full_money ?? voucher?.consume_full_money),
    off: toCents(coupon?.discount ?? voucher?.consume_money) + toCents(card?.coupon_money),
  }
}

/** Money for a shop, by the code on its counter. */
registerOrderKind(OrderKind.scanToPay, {
  price(fields, me) {
    const cents = toCents(fields.money)
    const { missing, from, off } = applied(fields, me)
    if (!findShopById(fields.merchant_id)) return '没有找到这家店'
    if (cents <= 0) return '请输入金额'
    if (missing) return '优惠券已经用过了'
    return cents < from ? '未达到优惠条件' : Math.max(0, cents - off)
  },
  paid(fields, me, cents) {
    const { coupon, voucher, card } = applied(fields, me)
    const shop = findShopById(fields.merchant_id)!
    const order = addPaidOrder(me.id, OrderKind.scanToPay, shop.id, cents)
    if (coupon) redeemCoupon(coupon, order)
    if (voucher) voucher.status = 1
    return redeemCards(card ? [card] : [], order)
  },
  subsidy: (fields, me) => toCents(applied(fields, me).voucher?.consume_money),
})

export const couponArea: Area = {
  coupon: {
    scanList: requireLogin(({ merchant_id }, { me }) =>
      ok({
        // Those without a kind are handed in by their code alone.
        list: coupons.filter(
          (one) => unused(me)(one) && one.red_packet_type && one.merchant_id === Number(merchant_id),
        ),
        list_zf: vouchers.filter(unused(me)),
      }),
    ),
    couponThird: requireLogin(({ merchant_id }, { me }) =>
      ok({ list: pickupCards.filter((one) => unused(me)(one) && one.merchant_id === Number(merchant_id)) }),
    ),
    useCoupon: requireLogin(({ card_id }, { me }) => {
      const coupon = coupons.find((one) => one.id === Number(card_id) && unused(me)(one))
      if (!coupon) return refuse('优惠券已经用过了')
      redeemCoupon(coupon)
      return ok(null, '使用成功')
    }),
    userList: requireLogin(({ type, status }, { me }) =>
      ok({
        list: coupons.filter(
          (one) => one.user_id === me.id && one.red_packet_type === Number(type) && one.status === Number(status),
        ),
      }),
    ),
    userList_zf: requireLogin(({ status }, { me }) =>
      ok({ list: vouchers.filter((one) => one.user_id === me.id && one.status === Number(status)) }),
    ),
    duihuancode: requireLogin(({ use_code }, { me }) => {
      const found = exchangeCodes.find(({ code }) => code === use_code)
      if (!found) return refuse('兑换码不对')
      if (found.usedBy) return refuse('兑换码已经用过了')
      found.usedBy = me.id
      const { coupon_money } = found
      pickupCards.push({ id: nextId(pickupCards), user_id: me.id, merchant_id: 11, coupon_money, status: 0 })
      return ok({ coupon_money })
    }),
  },
}
