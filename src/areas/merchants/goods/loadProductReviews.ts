import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'

/** Loads one page of a product's reviews. `stars` is the sum of the loaded reviews' star ratings. */
export async function loadProductReviews(productId: Numeric, page = 1) {
  const reply = await api.user.GoodDiscuss({ page, good_id: productId })
  const [reviews, starSum] = Array.isArray(reply.data) ? reply.data : []
  return { ...reply, data: { list: arrayOrEmpty(reviews), stars: Number(starSum) || 0 } }
}

/**
 * Loads the reviews for the `ProductReviews` component. Call this function in the page, so that the reviews load at the
 * same time as the product. The component itself is only created after the product has loaded.
 */
export const useProductReviews = (productId: Numeric) =>
  useAsyncData(() => loadProductReviews(productId), {
    errorMessage: false,
    // Users can order the product before its reviews have loaded.
    optional: true,
  })
