import { requireLogin } from '@/actions/requireLogin'
import { seckillOf, unitCents, type Offer } from '@/areas/merchants/shops/goods'
import type { BuyNowLine, GoodsNorm, MerchantGoodsRecord } from '@/records/merchantGoods'
import { toCents, toYuan } from '@/common/money'
import { push } from '@/runtime'
import { store } from '@/store'

interface Choice {
  /** The chosen variant; it can ask for more than one. */
  norm?: GoodsNorm
  num: number
  offer: Offer
  /** Who shared the goods with the buyer. */
  distribution_id?: string
  /** Signing in waits until the order is placed. */
  anybody?: boolean
}

/** Orders a merchant's goods without the cart, at the price that its page shows. */
export async function buyNow(goods: MerchantGoodsRecord, { norm, num, offer, distribution_id, anybody }: Choice) {
  if (!anybody && !(await requireLogin())) return undefined
  const { id, merchant_message_id, classify_two, activity_price } = goods
  const good_num = Math.max(num || 1, Number(norm?.start_num) || 1)
  const line: BuyNowLine = {
    id: 0,
    user_id: '',
    merchant_message_id,
    good_id: id,
    good_num,
    norm_id: norm?.id ?? 0,
    goods: null,
    kill_price: goods.kill_price,
    distribution_id,
  }
  store.seOneGood([line])
  const reduced = offer === 'flash' || (offer === 'activity' && !norm && toCents(activity_price) > 0)
  return push('pages/merchant/place_order/place_order', {
    oneId: merchant_message_id,
    totalMoney: toYuan(unitCents(goods, norm, offer) * good_num),
    classify_two: (typeof classify_two === 'object' ? classify_two?.id : classify_two) ?? '',
    distribution_id,
    seckill: reduced ? seckillOf(offer) : '',
    sp_good_id: id,
  })
}
