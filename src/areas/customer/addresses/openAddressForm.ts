import { $navTo } from '@/actions/navigate'
import { showConfirm } from '@/common/feedback'
import { pageUrl } from '@/runtime'

/** Opens the form for editing an address, or for adding one if there is no ID. Guests have to log in first. */
export function openAddressForm(id?: number) {
  // For a new address, `from: 1` asks for a province, city and district instead of a place on the map.
  const query = id ? { id } : { from: 1 }
  const requiresLogin = true
  return $navTo(pageUrl('pages/my/set/address/add_address', query), requiresLogin)
}

/** Tells the user that a delivery address is missing, and opens the address form if the user wants to add one. */
export async function askToAddAddress() {
  const question = { title: '请先设置收货地址', content: '您还没有设置收货地址，请点击这里设置！' }
  if (await showConfirm(question)) openAddressForm()
}
