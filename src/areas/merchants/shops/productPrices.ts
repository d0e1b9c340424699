import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { toCents, toYuan } from '@/common/money'
import type { MerchantProductVariant, MerchantProduct, ShopCartRow } from '@/records/merchantProduct'

/**
 * The price that a page shows for a shop's products: the regular price, the promotional price (`activity_price`), or
 * the flash sale price (`kill_price`). Pass the same type to the cart and the order, so that buyers pay the price that
 * they have seen.
 */
export type PriceType = 'regular' | 'activity' | 'flash'

/** Price types by their values in `seckill`, the URL parameter that tells the order page which price applies. */
const priceTypesBySeckill: Record<string, PriceType> = { 1: 'flash', 3: 'activity' }

/** Converts the URL parameter `seckill` to a price type. Any unknown value means the regular price. */
export const parsePriceType = (seckill?: Numeric | null): PriceType =>
  priceTypesBySeckill[String(seckill ?? '')] ?? 'regular'

/** Returns the URL parameter `seckill` for a price type, or undefined for the regular price. */
export const getSeckillParam = (priceType: PriceType) =>
  Object.keys(priceTypesBySeckill).find((seckill) => priceTypesBySeckill[seckill] === priceType)

/** Returns the variants of a product. Some API methods return them in `goodNorm`, others in `norm`. */
export const getProductVariants = ({ goodNorm, norm }: MerchantProduct): MerchantProductVariant[] =>
  arrayOrEmpty(goodNorm?.length ? goodNorm : norm)

/**
 * Returns the price of one unit in cents. Promotional prices only apply to products without variants, because each
 * variant has its own price. A flash sale price applies to all variants. If a variant has no price, the product's
 * regular price applies.
 */
export function getUnitPriceInCents(
  product: MerchantProduct,
  variant?: MerchantProductVariant,
  priceType: PriceType = 'regular',
) {
  if (priceType === 'flash') {
    const flashPriceInCents = toCents(product.kill_price)
    if (flashPriceInCents > 0) return flashPriceInCents
  }

  const variantPriceInCents = toCents(variant?.price)
  if (variantPriceInCents > 0) return variantPriceInCents

  const hasVariants = getProductVariants(product).length > 0
  if (priceType === 'activity' && !hasVariants) {
    const promotionalPriceInCents = toCents(product.activity_price)
    if (promotionalPriceInCents > 0) return promotionalPriceInCents
  }
  return toCents(product.good_price)
}

/** Returns how many cents a user earns if somebody buys a product that the user has shared. */
export const getCommissionInCents = (priceInYuan: Numeric | undefined, { share_scale }: MerchantProduct) => {
  const commissionPercent = Number(share_scale) || 0
  return Math.round((toCents(priceInYuan) * commissionPercent) / 100)
}

/** Returns the unit to show after a price, such as "/份" (per portion). Returns '' if the price is for one piece. */
export const formatProductPriceUnit = ({ good_price_unit: unit }: Pick<MerchantProduct, 'good_price_unit'>) =>
  unit && unit !== '元' ? `/${unit}` : ''

/** A product in the cart or in an order, with its price and quantity. */
export interface PricedOrderLine {
  /** Id of the product. */
  id?: Numeric
  /** Id of the cart row. */
  cart_id?: Numeric
  good_img?: string
  good_name?: string
  good_introduce?: string
  good_price_unit?: string
  /** Regular price in yuan. If the buyer has chosen a variant, this is the price of the variant. */
  good_price?: Numeric
  /** Price that the buyer pays for one unit, in cents. */
  cents: number
  /** Quantity. */
  num: number
  /** Id of the variant, or 0 if the product has none. */
  norm_id: Numeric
  norm_name: string
  /** Id of the user who shared the product with the buyer. */
  distribution_id?: Numeric
  activity_price?: Numeric
  kill_price?: Numeric
  /** End of the flash sale, in Unix seconds. */
  end_time?: Numeric
  /** Percentage of the price that platform members pay. */
  vip_scale?: Numeric
}

/**
 * Combines cart rows with the shop's products. The lines have the same order as `products`. Cart rows are left out if
 * the shop no longer sells the product or the variant.
 *
 *     const lines = createOrderLines(products, cartRows, 'activity')
 */
export const createOrderLines = (products: MerchantProduct[], cartRows: ShopCartRow[], priceType?: PriceType) =>
  products.flatMap((product) => {
    const rowsOfProduct = cartRows.filter((row) => isSameNumber(row.good_id, product.id))
    return rowsOfProduct.flatMap((row) => createOrderLine(product, row, priceType) ?? [])
  })

/** Returns undefined if the row's quantity is 0, or if the shop no longer sells the variant. */
function createOrderLine(
  product: MerchantProduct,
  row: ShopCartRow,
  priceType?: PriceType,
): PricedOrderLine | undefined {
  const quantity = Number(row.good_num) || 0
  if (quantity <= 0) return undefined
  const hasVariant = Number(row.norm_id) > 0
  const variant = hasVariant ? getProductVariants(product).find(({ id }) => isSameNumber(id, row.norm_id)) : undefined
  if (hasVariant && !variant) return undefined

  const { id, good_img, good_name, good_introduce, good_price_unit } = product
  const { activity_price, kill_price, end_time, vip_scale } = product
  return {
    id,
    good_img,
    good_name,
    good_introduce,
    good_price_unit,
    activity_price,
    kill_price,
    end_time,
    vip_scale,
    good_price: variant && toCents(variant.price) ? variant.price : product.good_price,
    cents: getUnitPriceInCents(product, variant, priceType),
    num: quantity,
    cart_id: row.id,
    norm_id: variant?.id ?? 0,
    norm_name: variant?.name ?? '',
    distribution_id: row.distribution_id,
  }
}

/** Returns the name of the chosen variant, if there is one, followed by the product's description. */
export const getOrderLineDescription = ({ norm_name, good_introduce }: PricedOrderLine) =>
  [norm_name, good_introduce].filter(Boolean).join('，')

/** Returns the total price of all lines in cents. */
export const getLinesTotalInCents = (lines: PricedOrderLine[]) =>
  lines.reduce((sum, { cents, num }) => sum + cents * num, 0)

/** Returns the total quantity of all lines. */
export const countUnitsInLines = (lines: PricedOrderLine[]) => lines.reduce((sum, { num }) => sum + num, 0)

/** Returns the total price of all lines in yuan, such as "26.80". */
export const getLinesTotalInYuan = (lines: PricedOrderLine[]) => toYuan(getLinesTotalInCents(lines))
