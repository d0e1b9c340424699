import { toast } from '@/common/feedback'
import { toText } from '@/common/coerce'
import { openProduct } from '@/actions/products'
import type { MerchantProduct } from '@/records/merchantProduct'

/** Returns whether a product is sold out. Products with an empty stock field or the text 无限大 (unlimited) never are. */
export function isSoldOut({ good_stock }: MerchantProduct) {
  const hasStockField = toText(good_stock) !== ''
  return hasStockField && Number(good_stock) <= 0
}

export const toastSoldOut = () => toast('商品已售罄')

/** Opens the product page, or shows a message if the product is sold out. */
export const openPromotedProduct = (product: MerchantProduct) =>
  isSoldOut(product) ? toastSoldOut() : openProduct(product)
