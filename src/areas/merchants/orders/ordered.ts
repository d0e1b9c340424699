import { listOf } from '@/common/given'
import { same, type Numeric } from '@/common/same'
import { api } from '@/api'
import { orderLines, type ConfirmGoodsLine, type Offer } from '@/areas/merchants/shops/goods'
import type { ShopCartRow } from '@/records/merchantGoods'
import type { CouponRecord } from '@/records/coupon'

/** What an order is about: lines of goods, or one coupon. */
export interface Ordered {
  lines: ConfirmGoodsLine[]
  coupon?: CouponRecord
  /** What is said about it, as HTML. */
  details?: string
}

/** The coupon that a shop sells under this id. */
export async function orderedCoupon(merchant_id: Numeric, id: Numeric) {
  const reply = await api.coupon.MerchantList({ merchant_id })
  const coupon = listOf(reply.data?.list).find((one) => same(one.id, id))
  const data: Ordered | undefined = coupon && { lines: [], coupon, details: coupon.detail }
  return { ...reply, data }
}

/** Goods that were chosen on their own page, or else those in the user's cart at this merchant. */
export async function orderedGoods(merchant: Numeric, offer: Offer, chosen?: ShopCartRow[]) {
  const [goods, rows] = await Promise.all([api.user.goodsList({ merchant_id: merchant }), chosen ?? cartRows(merchant)])
  const records = listOf(goods.data)
  const lines = orderLines(records, rows, offer)
  const last = lines.findLast(({ norm_id }) => !Number(norm_id))
  const details = records.find(({ id }) => last && same(id, last.id))?.good_details
  const data: Ordered | undefined = lines.length ? { lines, details } : undefined
  return { ...goods, data }
}

async function cartRows(merchant_message_id: Numeric) {
  const { data } = await api.user.getShopCartList({ merchant_message_id })
  return listOf(data)
}
