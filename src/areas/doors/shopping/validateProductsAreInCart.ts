import { api, withErrorToast } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import type { SupplierParams } from '../suppliers'

const getVariantKey = ({ good_id, norm_id }: { good_id?: Numeric; norm_id?: Numeric }) => `${good_id} ${norm_id}`

/**
 * Returns whether the user's cart still contains the products of an order, and shows a message if not. The user may
 * have ordered them on another phone in the meantime. If the cart doesn't load, the user has to try again.
 */
export async function validateProductsAreInCart(
  lines: readonly { good_id?: Numeric; norm_id?: Numeric }[],
  cartParams: SupplierParams,
) {
  const reply = await withErrorToast(() => api.door.myCar(cartParams), { loading: true })
  if (!reply) return false
  const keysInCart = arrayOrEmpty(reply.data?.list).map(getVariantKey)
  const areInCart = lines.every((line) => keysInCart.includes(getVariantKey(line)))
  if (!areInCart) toast('商品已不在购物车中，请先查看订单')
  return areInCart
}
