import { showConfirm } from '@/common/feedback'
import { $navTo } from '@/actions/navigate'
import { pageUrl } from '@/runtime'

/** Opens the form for a new address, or for the address with this ID. Guests have to log in first. */
export const editAddress = (id?: number) =>
  $navTo(pageUrl('pages/my/set/address/add_address', id ? { id } : { from: 1 }), true)

/** Tells the user that a delivery address is needed, and opens the address form if the user agrees. */
export async function wantAddress() {
  const question = { title: '请先设置收货地址', content: '您还没有设置收货地址，请点击这里设置！' }
  if (await showConfirm(question)) editAddress()
}
