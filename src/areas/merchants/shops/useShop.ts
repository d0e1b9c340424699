import { reactive } from 'vue'
import { api, moveMsgToData } from '@/api'
import type { Numeric } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import { callPhone } from '@/platform/phone'
import type { ShopRecord } from '@/records/merchant'

/** Loads a shop's public data, and the categories that the merchant has created for the shop's products. */
export function useShop(id: Numeric) {
  const record = useAsyncData(() => moveMsgToData(api.merchant.getMerchantOne({ merchant_id: id })), {
    errorMessage: false,
  })
  const categories = useAsyncData(() => moveMsgToData(api.user.index_getClassify({ merchant_message_id: id })), {
    errorMessage: false,
    acceptAnySuccessCode: true,
    optional: true,
  })

  /** Loads the shop's data and the categories again if there was no response to the first request. */
  function reloadFailedData() {
    if (record.failed) void record.reload()
    if (categories.failed) void categories.reload()
  }
  return reactive({ id, record, categories, reloadFailedData })
}

export type Shop = ReturnType<typeof useShop>

export const getShopName = ({ shop_name, merchant_name }: ShopRecord) => shop_name || merchant_name || ''

/** Returns the shop's location for a link to the phone's map app. */
export const getShopLocation = (shop: ShopRecord) => ({
  ...shop,
  name: getShopName(shop),
  address: shop.merchant_address,
})

/** Returns the phone number for customers. Some shops only have the merchant's own number. */
export const getShopPhoneNumber = ({ customer_phone, merchant_phone }: ShopRecord) =>
  String(customer_phone || merchant_phone || '')

export const callShop = (shop: ShopRecord) => callPhone(getShopPhoneNumber(shop), '商家未预留电话')
