import type { ListedProduct } from '@/records/listedProduct'
import type { MerchantGoodsRecord } from '@/records/merchantGoods'
import { push } from '@/runtime'
import { arrayOrEmpty } from '@/common/coerce'
import { toCents, toYuan } from '@/common/money'

/** What a member pays for a goods and saves by it; nothing when it has no member price, as goods with sizes. */
export function getMemberPrice({ good_price, vip_scale, goodNorm, norm }: MerchantGoodsRecord) {
  if (arrayOrEmpty(goodNorm).length || arrayOrEmpty(norm).length) return undefined
  const percent = Number(vip_scale)
  const cents = toCents(good_price)
  if (!(percent > 0 && percent < 100) || !cents) return undefined
  const saved = Math.round((cents * (100 - percent)) / 100)
  return { price: toYuan(cents - saved), saving: toYuan(saved) }
}

/** What a membership saves, where it is advertised: there a member's share counts in whole percent. */
export const getMemberSaving = (row: ListedProduct) =>
  getMemberPrice({ ...row, vip_scale: Math.round(Number(row.vip_scale)) })?.saving

/** How many were sold, as cards say it. */
export const formatSoldCount = (sold?: string | number) => (Number(sold) > 99 ? '99+' : Number(sold) || 0)

export const openProduct = ({ id }: ListedProduct) => push('pages/merchant/commodity/commodity', { id })
