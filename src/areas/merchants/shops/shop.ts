import { reactive } from 'vue'
import { api, msgToData } from '@/api'
import { $navTo } from '@/actions/navigate'
import type { Numeric } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import { callPhone } from '@/platform/phone'
import type { ShopRecord } from '@/records/merchant'
import type { MerchantGoodsRecord } from '@/records/merchantGoods'
import { pageUrl } from '@/runtime'
import type { PagePath } from '@/runtime/pages'

/** A merchant's shop as his customers see it: his record, and the classes of his goods in their order. */
export function useShop(id: Numeric) {
  const record = useAsyncData(() => msgToData(api.merchant.getMerchantOne({ merchant_id: id })), { errorMessage: '' })
  const classes = useAsyncData(() => msgToData(api.user.index_getClassify({ merchant_message_id: id })), {
    errorMessage: '',
    ignoreCode: true,
    optional: true,
  })

  /** Asks again for what got lost. */
  const again = () => [record, classes].forEach((one) => one.failed && one.reload())
  return reactive({ id, record, classes, again })
}

export type Shop = ReturnType<typeof useShop>

export const nameOf = ({ shop_name, merchant_name }: ShopRecord) => shop_name || merchant_name || ''
export const placeOf = (shop: ShopRecord) => ({ ...shop, name: nameOf(shop), address: shop.merchant_address })
/** Where customers call; the shop's own number where it has none for them. */
export const phoneOf = ({ customer_phone, merchant_phone }: ShopRecord) =>
  String(customer_phone || merchant_phone || '')
export const callShop = (shop: ShopRecord) => callPhone(phoneOf(shop), '商家未预留电话')

/** Opens a goods on its page; people who aren't signed in sign in first. */
const opener = (path: PagePath) => (goods: MerchantGoodsRecord) => $navTo(pageUrl(path, { id: goods.id }), true)
export const openGoods = opener('pages/merchant/commodity/commodity')
/** The same with the operator's fixed explanations. */
export const openExplained = opener('pages/merchant/commodity/commodity2')
export const openFestive = opener('pages/merchant/necessities/commodity')
