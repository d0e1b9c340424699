import { toast } from '@/common/feedback'
import { toText } from '@/common/coerce'
import { openProduct } from '@/actions/products'
import type { MerchantGoodsRecord } from '@/records/merchantGoods'

/** Returns whether a product is sold out. An empty stock field, or the text 无限大 (unlimited), means that it never is. */
export function isSoldOut({ good_stock }: MerchantGoodsRecord) {
  const hasStockField = toText(good_stock) !== ''
  return hasStockField && Number(good_stock) <= 0
}

/** Returns whether a product is in stock, and tells the user if it isn't. */
export function checkStock(product: MerchantGoodsRecord) {
  if (!isSoldOut(product)) return true
  toast('商品已售罄')
  return false
}

/** Opens the product page. If the product is sold out, only tells the user. */
export const openPromotedProduct = (product: MerchantGoodsRecord) =>
  checkStock(product) ? openProduct(product) : undefined
