import { toast } from '@/common/feedback'
import { toText } from '@/common/coerce'
import { openProduct } from '@/actions/products'
import type { MerchantProduct } from '@/records/merchantProduct'

/** Returns whether a product is sold out. Products whose stock is empty or unlimited never are. */
export function isSoldOut({ good_stock }: MerchantProduct) {
  const isStockKnown = toText(good_stock) !== ''
  if (!isStockKnown) return false
  // An unlimited stock is sent as 无限大. This isn't a number, so the comparison is false.
  return Number(good_stock) <= 0
}

export const showSoldOutMessage = () => toast('商品已售罄')

/** Opens the product page, or shows a message if the product is sold out. */
export function openProductIfInStock(product: MerchantProduct) {
  if (isSoldOut(product)) return showSoldOutMessage()
  return openProduct(product)
}
