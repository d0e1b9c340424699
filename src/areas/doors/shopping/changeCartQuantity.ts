import { submit } from '@/actions/submit'
import { api } from '@/api'
import type { Numeric } from '@/common/numeric'

interface CartLineIds {
  id?: Numeric
  good_id?: Numeric
  norm_id?: Numeric
}

/** Changes the quantity of a cart line on the server, after the user has typed a number or tapped plus or minus. */
export function changeCartQuantity(
  { id, good_id, norm_id }: CartLineIds,
  currentQuantity: number,
  newQuantity: number,
  isTyped: boolean,
) {
  // `type` tells the server to add one unit (1), to remove one unit (2) or to set the exact quantity (3).
  const stepType = newQuantity > currentQuantity ? 1 : 2
  const change = isTyped ? { type: 3, good_num: newQuantity } : { type: stepType }
  return submit({
    call: () => api.door.changeNum({ id, good_id, norm_id, ...change }),
    loading: true,
    successMessage: true,
  })
}
