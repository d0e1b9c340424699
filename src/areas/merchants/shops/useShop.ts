import { reactive } from 'vue'
import { api, moveMsgToData } from '@/api'
import type { Numeric } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import { callPhone } from '@/platform/phone'
import type { ShopRecord } from '@/records/merchant'

/** Loads a shop's public data and its product categories. */
export function useShop(id: Numeric) {
  const record = useAsyncData(() => moveMsgToData(api.merchant.getMerchantOne({ merchant_id: id })), {
    errorMessage: false,
  })
  const categories = useAsyncData(() => moveMsgToData(api.user.index_getClassify({ merchant_message_id: id })), {
    errorMessage: false,
    acceptAnySuccessCode: true,
    optional: true,
  })

  /** Retries the requests that got no response. */
  function reloadFailedData() {
    if (record.failed) void record.reload()
    if (categories.failed) void categories.reload()
  }
  return reactive({ id, record, categories, reloadFailedData })
}

export type Shop = ReturnType<typeof useShop>

/** Returns the shop's name. Some shops only have a `merchant_name`. */
export const getShopName = ({ shop_name, merchant_name }: ShopRecord) => shop_name || merchant_name || ''

/** Returns the shop's location in the format that `PlaceLink` needs to open the phone's map app. */
export const getShopMapLocation = (shop: ShopRecord) => ({
  // `shop` also contains the coordinates.
  ...shop,
  name: getShopName(shop),
  address: shop.merchant_address,
})

/** Returns the shop's phone number for customers. If there is none, returns the merchant's own number. */
export const getShopPhoneNumber = ({ customer_phone, merchant_phone }: ShopRecord) =>
  String(customer_phone || merchant_phone || '')

/** Calls the shop. If it has no phone number, shows a message instead. */
export const callShop = (shop: ShopRecord) => callPhone(getShopPhoneNumber(shop), '商家未预留电话')
