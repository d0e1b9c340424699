import { acceptAnySuccessCode, api, withErrorToast } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { toast } from '@/common/feedback'
import type { MallCartLine } from '@/records/mall'
import { getCartVariantKey, groupCartRows } from './groupCartRows'

/**
 * Returns whether the cart still contains the products of an order, and shows a message if not. The user may have
 * ordered them on another phone in the meantime. If the cart doesn't load, the user has to try again. `isResaleCart`
 * selects the cart of the resale mall.
 */
export async function validateLinesAreInCart(lines: MallCartLine[], { isResaleCart }: { isResaleCart: boolean }) {
  const loadCart = () => acceptAnySuccessCode(api.user.getShopCartList({ merchant_message_id: 0 }))
  const reply = await withErrorToast(loadCart, { loading: true })
  if (!reply) return false
  const cartItems = groupCartRows(arrayOrEmpty(reply.data), { isResaleCart })
  const keysInCart = cartItems.map(({ line }) => getCartVariantKey(line))
  const isInCart = lines.every((line) => keysInCart.includes(getCartVariantKey(line)))
  if (!isInCart) toast('商品已不在购物车中，请先查看订单')
  return isInCart
}
