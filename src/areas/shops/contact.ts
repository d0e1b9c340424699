import { toast } from '@/common/feedback'
import { openPlace } from '@/platform/location'
import { callPhone } from '@/platform/phone'
import type { ShopRecord } from '@/records/merchant'
import { nameOf, phoneOf } from './shop'

export function callShop(shop: ShopRecord) {
  const phone = phoneOf(shop)
  return phone ? callPhone(phone) : toast('商家未预留电话')
}

/** Shows the shop on the phone's map. */
export function showShop(shop: ShopRecord) {
  const [latitude, longitude] = [Number(shop.latitude), Number(shop.longitude)]
  if (!latitude || !longitude) return toast('商家没有预留位置信息')
  return openPlace({ name: nameOf(shop), address: shop.merchant_address ?? '', latitude, longitude })
}
