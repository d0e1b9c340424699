import { arrayOrEmpty } from '@/common/coerce'
import { toCents, toYuan } from '@/common/money'
import type { ListedProduct } from '@/records/listedProduct'
import type { MerchantProduct } from '@/records/merchantProduct'
import { push } from '@/runtime'

/**
 * Returns a product's member price and how much members save, both in yuan. Returns undefined if the product has no
 * member price. Products with variants never have a member price.
 */
export function getMemberPrice({ good_price, vip_scale, goodNorm, norm }: MerchantProduct) {
  const hasVariants = arrayOrEmpty(goodNorm).length > 0 || arrayOrEmpty(norm).length > 0
  if (hasVariants) return undefined
  const priceInCents = toCents(good_price)
  // The server sends the share of the price that members pay, not their discount: 90 means 10% off.
  const percentToPay = Number(vip_scale)
  const hasDiscount = percentToPay > 0 && percentToPay < 100
  if (!hasDiscount || !priceInCents) return undefined
  const savingInCents = Math.round((priceInCents * (100 - percentToPay)) / 100)
  return { price: toYuan(priceInCents - savingInCents), saving: toYuan(savingInCents) }
}

/**
 * Returns how many yuan members save on a product, for advertising memberships. Rounds the percentage first, so the
 * amount can differ slightly from the saving that `getMemberPrice` returns.
 */
export function getMemberSaving(product: ListedProduct) {
  const roundedPercent = Math.round(Number(product.vip_scale))
  return getMemberPrice({ ...product, vip_scale: roundedPercent })?.saving
}

/** Formats the number of units sold, for product cards. Numbers above 99 become "99+". */
export function formatSoldCount(soldCount?: string | number) {
  const count = Number(soldCount) || 0
  return count > 99 ? '99+' : count
}

export const openProduct = ({ id }: ListedProduct) => push('pages/merchant/commodity/commodity', { id })
