import { submit } from '@/actions/submit'
import { api } from '@/api'
import type { Numeric } from '@/common/numeric'

interface CartLineIds {
  id?: Numeric
  good_id?: Numeric
  norm_id?: Numeric
}

/** Values of the API parameter `type`, which says how to change the quantity of a cart line. */
const changeTypes = { addOneUnit: 1, removeOneUnit: 2, setQuantity: 3 }

/**
 * Saves the new quantity of a cart line on the server. `isTyped` is true if the user typed the number, and false if the
 * user tapped plus or minus.
 */
export function sendCartQuantity(
  { id, good_id, norm_id }: CartLineIds,
  currentQuantity: number,
  newQuantity: number,
  isTyped: boolean,
) {
  const stepType = newQuantity > currentQuantity ? changeTypes.addOneUnit : changeTypes.removeOneUnit
  const change = isTyped ? { type: changeTypes.setQuantity, good_num: newQuantity } : { type: stepType }
  return submit({
    call: () => api.door.changeNum({ id, good_id, norm_id, ...change }),
    partial: true,
    loading: true,
    successMessage: true,
  })
}
