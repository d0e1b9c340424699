import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { toCents, toYuan } from '@/common/money'
import type { GoodsNorm, MerchantGoodsRecord, ShopCartRow } from '@/records/merchantGoods'

/**
 * What the goods of merchants cost: the price that the page showed to the buyer. The page names its
 * offer, and the same offer goes with the goods to the cart's total, the confirmation and the order.
 */
export type Offer = 'regular' | 'activity' | 'flash'

/** The offer as page addresses carry it, in `seckill`. */
const offers: Record<string, Offer> = { 1: 'flash', 3: 'activity' }
export const offerOf = (seckill?: Numeric | null): Offer => offers[String(seckill ?? '')] ?? 'regular'
export const seckillOf = (offer: Offer) => Object.keys(offers).find((key) => offers[key] === offer)

/** The variants of a goods; none for most. */
export const normsOf = ({ goodNorm, norm }: MerchantGoodsRecord): GoodsNorm[] =>
  arrayOrEmpty(goodNorm?.length ? goodNorm : norm)

/**
 * Cents for one unit. A variant has a price of its own, which promotions leave alone, so none is
 * promised before one is chosen; only a flash sale has one price for all. Without a price it costs
 * what the goods costs.
 */
export function unitCents(goods: MerchantGoodsRecord, norm?: GoodsNorm, offer: Offer = 'regular') {
  const flash = offer === 'flash' ? toCents(goods.kill_price) : 0
  if (flash > 0) return flash
  const own = toCents(norm?.price)
  if (own > 0) return own
  const activity = offer === 'activity' && !normsOf(goods).length ? toCents(goods.activity_price) : 0
  return activity > 0 ? activity : toCents(goods.good_price)
}

/** What the sharer of a goods gets when it is sold at this price, in cents. */
export const shareCents = (price: Numeric | undefined, { share_scale }: MerchantGoodsRecord) =>
  Math.round((toCents(price) * (Number(share_scale) || 0)) / 100)

/** What the price is for, behind it: "/份"; nothing for goods by the piece. */
export const perUnit = ({ good_price_unit: unit }: Pick<MerchantGoodsRecord, 'good_price_unit'>) =>
  unit && unit !== '元' ? `/${unit}` : ''

/** One line of an order, of its confirmation and of the sheet that shows the cart. */
export interface ConfirmGoodsLine {
  /** The goods, and the row of the cart that it comes from. */
  id?: Numeric
  cart_id?: Numeric
  good_img?: string
  good_name?: string
  good_introduce?: string
  good_price_unit?: string
  /** The regular price, of the variant where there is one. */
  good_price?: Numeric
  /** What one unit costs this buyer, in cents. */
  cents: number
  num: number
  norm_id: Numeric
  norm_name: string
  distribution_id?: Numeric
  activity_price?: Numeric
  kill_price?: Numeric
  end_time?: Numeric
  vip_scale?: Numeric
}

/**
 * The lines of an order from the rows of a cart, in the order of the merchant's goods. A row whose
 * goods or variant is no longer sold gives none:
 *
 *     const lines = orderLines(goods, rows, offerOf(seckill))
 */
export function orderLines(goods: MerchantGoodsRecord[], rows: ShopCartRow[], offer: Offer = 'regular') {
  return goods.flatMap((one) =>
    rows.flatMap((row): ConfirmGoodsLine[] => {
      const num = Number(row.good_num) || 0
      if (!isSameNumber(row.good_id, one.id) || num <= 0) return []
      const norm = Number(row.norm_id) > 0 ? normsOf(one).find(({ id }) => isSameNumber(id, row.norm_id)) : undefined
      if (Number(row.norm_id) > 0 && !norm) return []
      const { id, good_img, good_name, good_introduce, good_price_unit } = one
      const { activity_price, kill_price, end_time, vip_scale } = one
      return [
        {
          id,
          good_img,
          good_name,
          good_introduce,
          good_price_unit,
          activity_price,
          kill_price,
          end_time,
          vip_scale,
          good_price: toCents(norm?.price) ? norm!.price : one.good_price,
          cents: unitCents(one, norm, offer),
          num,
          cart_id: row.id,
          norm_id: norm?.id ?? 0,
          norm_name: norm?.name ?? '',
          distribution_id: row.distribution_id,
        },
      ]
    }),
  )
}

/** Which variant it is, and what the goods is. */
export const aboutLine = ({ norm_name, good_introduce }: ConfirmGoodsLine) =>
  [norm_name, good_introduce].filter(Boolean).join('，')

export const sumOf = (lines: ConfirmGoodsLine[]) => lines.reduce((sum, { cents, num }) => sum + cents * num, 0)

/** "2 件商品" of a cart: the units in all its lines. */
export const unitsOf = (lines: ConfirmGoodsLine[]) => lines.reduce((sum, { num }) => sum + num, 0)

/** The amount as the next page takes it, in yuan. */
export const totalOf = (lines: ConfirmGoodsLine[]) => toYuan(sumOf(lines))
