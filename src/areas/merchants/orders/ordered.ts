import { arrayOrEmpty } from '@/common/coerce'
import { toCents } from '@/common/money'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { api, toSuccessReply, hasReplyData, type Reply } from '@/api'
import { orderLines, sumOf, type ConfirmGoodsLine, type Offer } from '@/areas/merchants/shops/goods'
import type { ShopCartRow } from '@/records/merchantGoods'
import type { CouponRecord } from '@/records/coupon'

/** What an order is about: lines of goods, or one coupon. */
export interface Ordered {
  lines: ConfirmGoodsLine[]
  coupon?: CouponRecord
  /** What is said about it, as HTML. */
  details?: string
}

/** What it comes to before anything is taken off, in cents. */
export const amountOf = ({ lines, coupon }: Ordered) => (coupon ? toCents(coupon.price) : sumOf(lines))

/** The coupon that a shop sells under this id. */
export async function orderedCoupon(merchant_id: Numeric, id: Numeric) {
  const reply = await api.coupon.MerchantList({ merchant_id })
  const coupon = arrayOrEmpty(reply.data?.list).find((one) => isSameNumber(one.id, id))
  const data: Ordered | undefined = coupon && { lines: [], coupon, details: coupon.detail }
  return { ...reply, data }
}

/** Goods that were chosen on their own page, or else those in the user's cart at this merchant. */
export async function orderedGoods(merchant: Numeric, offer: Offer, chosen?: ShopCartRow[]) {
  const [goods, rows] = await Promise.all([
    api.user.goodsList({ merchant_id: merchant }),
    chosen ? toSuccessReply(chosen) : api.user.getShopCartList({ merchant_message_id: merchant }),
  ])
  // A cart that isn't known isn't empty.
  const refused = [goods, rows].find((reply: Reply) => !hasReplyData(reply))
  if (refused) return { ...refused, data: undefined }
  const records = arrayOrEmpty(goods.data)
  const lines = orderLines(records, arrayOrEmpty(rows.data), offer)
  const last = lines.findLast(({ norm_id }) => !Number(norm_id))
  const details = records.find(({ id }) => last && isSameNumber(id, last.id))?.good_details
  const data: Ordered | undefined = lines.length ? { lines, details } : undefined
  return toSuccessReply(data)
}
