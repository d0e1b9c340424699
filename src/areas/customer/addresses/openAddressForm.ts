import { showConfirm } from '@/common/feedback'
import { $navTo } from '@/actions/navigate'
import { pageUrl } from '@/runtime'

/** Opens the address form. Without an ID, the form creates a new address. Guests have to log in first. */
export function openAddressForm(id?: number) {
  // `from: 1` requests an address with a province, city and district.
  const query = id ? { id } : { from: 1 }
  const requiresLogin = true
  return $navTo(pageUrl('pages/my/set/address/add_address', query), requiresLogin)
}

/** Tells the user to add a delivery address, and opens the address form if the user agrees. */
export async function askToAddAddress() {
  const question = { title: '请先设置收货地址', content: '您还没有设置收货地址，请点击这里设置！' }
  if (await showConfirm(question)) openAddressForm()
}
