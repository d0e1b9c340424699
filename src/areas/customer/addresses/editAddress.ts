import { showConfirm } from '@/common/feedback'
import { $navTo } from '@/actions/navigate'
import { pageUrl } from '@/runtime'

/** Opens the address form, for a new address or for the one with this id. Signed out, one signs in first. */
export const editAddress = (id?: number) =>
  $navTo(pageUrl('pages/my/set/address/add_address', id ? { id } : { from: 1 }), true)

/** Leads to the address form from where one can't go on without an address. */
export async function wantAddress() {
  const question = { title: '请先设置收货地址', content: '您还没有设置收货地址，请点击这里设置！' }
  if (await showConfirm(question)) editAddress()
}
