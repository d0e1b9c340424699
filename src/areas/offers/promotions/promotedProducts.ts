import { openProduct } from '@/actions/products'
import { toText } from '@/common/coerce'
import { toast } from '@/common/feedback'
import type { MerchantProduct } from '@/records/merchantProduct'

/** Returns whether a product is sold out. A product with an unknown or unlimited stock always counts as available. */
export function isSoldOut({ good_stock }: MerchantProduct) {
  const isStockKnown = toText(good_stock) !== ''
  if (!isStockKnown) return false
  // The server sends 无限大 for an unlimited stock. `Number` turns this into NaN, so the comparison is false.
  return Number(good_stock) <= 0
}

export const showSoldOutMessage = () => toast('商品已售罄')

/** Opens the product page, or shows a message if the product is sold out. */
export function openProductIfInStock(product: MerchantProduct) {
  if (isSoldOut(product)) return showSoldOutMessage()
  return openProduct(product)
}
