import { store } from '@/store'

/** Whether the merchant's shop takes part in the city voucher programme as a big supermarket (大商超). */
export function isMerchantBigSupermarket() {
  const { consume_status, consume_type } = store.merchantInfo
  const acceptsCityVouchers = Number(consume_status) === 1
  const isRegisteredAsSupermarket = Number(consume_type) === 1
  return acceptsCityVouchers && isRegisteredAsSupermarket
}
