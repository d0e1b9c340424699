import { acceptAnySuccessCode, api, combineReplies, getErrorMessage, needsLogin, toSuccessReply } from '@/api'
import { getProductVariants } from '@/areas/mall/home/mallPrices'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { MallCartLine } from '@/records/mall'

/** Loads the product of a cart line, and finds the chosen variant. Returns an error if either is no longer sold. */
async function loadProductAndVariant({ goods_id, type, sku, title }: MallCartLine) {
  const reply = await acceptAnySuccessCode(api.third_goods.doGetGoodsDetail({ id: goods_id, type: String(type) }))
  if (needsLogin(reply)) return { ...reply, data: undefined }
  // Name the product in the error message, because the order may contain several.
  const createError = (reason: string) => ({
    code: 0,
    msg: [title, reason].filter(Boolean).join('：'),
    data: undefined,
  })
  if (reply.code !== 1) return createError(getErrorMessage(reply))

  const product = reply.data?.data ?? undefined
  const variant = product && getProductVariants(product).find(({ id }) => String(id) === String(sku))
  const isVariantMissing = Boolean(sku) && !variant
  if (!product || isVariantMissing) return createError('商品已下架')
  return toSuccessReply({ product, variant })
}

/**
 * Loads the products for the lines of a mall order, in the same sequence. The cart keeps the prices from the day when
 * the user added the products, but the server refuses orders with old prices.
 */
export const useProductsWithCurrentPrices = (lines: MallCartLine[]) =>
  useAsyncData(() => combineReplies(lines.map(loadProductAndVariant)), { reloadOnShow: true })
