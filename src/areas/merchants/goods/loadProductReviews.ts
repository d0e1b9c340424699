import type { Numeric } from '@/common/numeric'
import { api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { useAsyncData } from '@/components/show/useAsyncData'

/** Loads one page of a product's reviews. `stars` is the sum of the star ratings on this page. */
export async function loadProductReviews(productId: Numeric, page = 1) {
  const reply = await api.user.GoodDiscuss({ page, good_id: productId })
  const [reviews, starSum] = Array.isArray(reply.data) ? reply.data : []
  return { ...reply, data: { list: arrayOrEmpty(reviews), stars: Number(starSum) || 0 } }
}

/**
 * Loads the reviews for the `ProductReviews` component. The component isn't created until the product has loaded, so
 * call this function in the page. Then the reviews and the product load at the same time.
 */
export const useProductReviews = (productId: Numeric) =>
  useAsyncData(() => loadProductReviews(productId), {
    errorMessage: false,
    // Users can order the product before its reviews have loaded.
    optional: true,
  })
