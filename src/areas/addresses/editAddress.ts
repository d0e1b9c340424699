import { $navTo } from '@/common/navigate'
import { pageUrl } from '@/runtime'

/** Opens the address form, for a new address or for the one with this id. Signed out, one signs in first. */
export const editAddress = (id?: number) =>
  $navTo(pageUrl('pages/my/set/address/add_address', id ? { id } : { from: 1 }), true)
