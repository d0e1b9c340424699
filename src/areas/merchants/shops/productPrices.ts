import { arrayOrEmpty, toText } from '@/common/coerce'
import { isNumericPrice, toCents, toYuan } from '@/common/money'
import { isSameNumber, type Numeric } from '@/common/numeric'
import type { MerchantProductVariant, MerchantProduct, ShopCartRow } from '@/records/merchantProduct'

/**
 * Type of price that applies to a product: the regular price, the promotional price (`activity_price`) or the flash
 * sale price (`kill_price`). A shop's page passes its price type on to the cart and the order page, so that buyers pay
 * the price that they have seen.
 */
export type PriceType = 'regular' | 'activity' | 'flash'

/** The order page's URL parameter `seckill` contains the price type as a number, or nothing for the regular price. */
const priceTypesBySeckill: Record<string, PriceType> = { 1: 'flash', 3: 'activity' }

/** Returns the price type for the URL parameter `seckill`. A missing or unknown value means the regular price. */
export const parsePriceType = (seckill?: Numeric | null): PriceType =>
  priceTypesBySeckill[String(seckill ?? '')] ?? 'regular'

/** Returns the URL parameter `seckill` for a price type. Returns undefined for the regular price. */
export const getSeckillParam = (priceType: PriceType) =>
  Object.keys(priceTypesBySeckill).find((seckill) => priceTypesBySeckill[seckill] === priceType)

/** Returns the variants of a product. Some API methods return them in `goodNorm`, others in `norm`. */
export const getProductVariants = ({ goodNorm, norm }: MerchantProduct): MerchantProductVariant[] =>
  arrayOrEmpty(goodNorm?.length ? goodNorm : norm)

/**
 * Returns the price of one unit in cents. A flash sale price applies to all variants of a product. A promotional price
 * only applies to products without variants, because each variant has its own price. If the requested price is missing,
 * the regular price applies.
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

  // A variant can be free, such as a sample.
  if (isNumericPrice(variant?.price)) return toCents(variant?.price)

  const hasVariants = getProductVariants(product).length > 0
  if (priceType === 'activity' && !hasVariants) {
    const promotionalPriceInCents = toCents(product.activity_price)
    if (promotionalPriceInCents > 0) return promotionalPriceInCents
  }
  return toCents(product.good_price)
}

/** Returns how many cents a user earns if somebody buys the product from the user's shared link. */
export const getCommissionInCents = (priceInYuan: Numeric | undefined, { share_scale }: MerchantProduct) => {
  const commissionPercent = Number(share_scale) || 0
  return Math.round((toCents(priceInYuan) * commissionPercent) / 100)
}

/** Returns the unit to show after a price, such as "/份" (per portion). Returns '' if the price is for one piece. */
export function formatProductPriceUnit({
  good_price_unit,
  norm_name: variantName,
}: Pick<MerchantProduct, 'good_price_unit' | 'norm_name'>) {
  // Some merchants enter 元/瓶 instead of 瓶 (bottle). For products sold by the piece, the server sends 元 (yuan).
  const unit = toText(good_price_unit).replace(/^元(\/|$)/, '')
  // A variant's name can contain its own unit. A bag of 10 kg (10公斤/袋) is sold by the bag, even if the product itself
  // is sold by the kilogram (公斤).
  const isPricePerPiece = !unit || toText(variantName).includes(unit)
  return isPricePerPiece ? '' : `/${unit}`
}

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
  /** Regular price of the product or of the chosen variant, in yuan. */
  good_price?: Numeric
  /** Price in cents that the buyer pays for one unit. */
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
 * Creates an order line for each cart row, in the same order as `products`. Leaves out products and variants that the
 * shop no longer sells, and products that have got variants since the buyer added them to the cart:
 *
 *     const lines = createOrderLines(products, cartRows, 'activity')
 */
export function createOrderLines(products: MerchantProduct[], cartRows: ShopCartRow[], priceType?: PriceType) {
  const lines = products.flatMap((product) => {
    const rowsOfProduct = cartRows.filter((row) => isSameNumber(row.good_id, product.id))
    return rowsOfProduct.map((row) => createOrderLineIfAvailable(product, row, priceType))
  })
  return lines.filter((line) => line !== undefined)
}

/**
 * Returns undefined if the cart row's quantity is 0, if the shop no longer sells the chosen variant, or if the product
 * has got variants and the user hasn't chosen one.
 */
function createOrderLineIfAvailable(
  product: MerchantProduct,
  row: ShopCartRow,
  priceType?: PriceType,
): PricedOrderLine | undefined {
  const quantity = Number(row.good_num) || 0
  if (quantity <= 0) return undefined
  const hasVariant = Number(row.norm_id) > 0
  const variants = getProductVariants(product)
  const variant = hasVariant ? variants.find(({ id }) => isSameNumber(id, row.norm_id)) : undefined
  if (hasVariant && !variant) return undefined
  // If the product has variants, leave out cart rows that name no variant. Keep rows that don't come from the cart. In
  // a flash sale or with a product card, users order a product directly, without choosing a variant.
  const isInCart = Number(row.id) > 0
  if (isInCart && !hasVariant && variants.length) return undefined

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
    good_price: isNumericPrice(variant?.price) ? variant?.price : product.good_price,
    cents: getUnitPriceInCents(product, variant, priceType),
    num: quantity,
    cart_id: row.id,
    norm_id: variant?.id ?? 0,
    norm_name: variant?.name ?? '',
    distribution_id: row.distribution_id,
  }
}

/** Returns the name of the chosen variant (if any) and the short description of the product. */
export const getOrderLineDescription = ({ norm_name, good_introduce }: PricedOrderLine) =>
  [norm_name, good_introduce].filter(Boolean).join('，')

/** Returns the total price of the order lines in cents. */
export const getOrderLinesTotalInCents = (lines: PricedOrderLine[]) =>
  lines.reduce((sum, { cents, num }) => sum + cents * num, 0)

/** Returns the total quantity of the order lines. */
export const countOrderedUnits = (lines: PricedOrderLine[]) => lines.reduce((sum, { num }) => sum + num, 0)

/** Returns the total price of the order lines in yuan, such as "26.80". */
export const getOrderLinesTotalInYuan = (lines: PricedOrderLine[]) => toYuan(getOrderLinesTotalInCents(lines))
