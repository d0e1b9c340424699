import type { Numeric } from '@/common/numeric'
import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { useAsyncData } from '@/components/show/useAsyncData'

/** Loads one page of a product's reviews, and the sum of the stars in these reviews. */
export async function loadProductReviews(productId: Numeric, page = 1) {
  const reply = await api.user.GoodDiscuss({ page, good_id: productId })
  const [reviews, starSum] = Array.isArray(reply.data) ? reply.data : []
  return { ...reply, data: { list: arrayOrEmpty(reviews), stars: Number(starSum) || 0 } }
}

/**
 * Loads the reviews that `ProductReviews` shows. Call this in the page, so that the reviews load together with the
 * product. `ProductReviews` itself isn't created until the product has loaded.
 */
export const useProductReviews = (productId: Numeric) =>
  useAsyncData(() => loadProductReviews(productId), { errorMessage: false, optional: true })
