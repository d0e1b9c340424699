import { store } from '@/store'

/** Whether the merchant's shop accepts city vouchers as a big supermarket (大商超). */
export function isBigSupermarket() {
  const { consume_status, consume_type } = store.merchantInfo
  return Number(consume_status) === 1 && Number(consume_type) === 1
}
