import { ref, watch } from 'vue'
import { api } from '@/api'
import { openOrderPageForProduct } from '@/areas/merchants/goods/openOrderPageForProduct'
import type { MerchantProduct } from '@/records/merchantProduct'
import { isSoldOut, toastSoldOut } from './promotedProducts'

/**
 * Returns the days that the flash sale page shows: today and the next four. `name` is the label of the day's tab, and
 * `end` is the last second of the day as a Unix time.
 */
export function getFlashSaleDays(now = new Date()) {
  return Array.from({ length: 5 }, (_, daysFromNow) => {
    const endOfDay = new Date(now.getFullYear(), now.getMonth(), now.getDate() + daysFromNow, 23, 59, 59)
    const relativeName = ['今日', '明日'][daysFromNow]
    const name = relativeName ?? `${endOfDay.getMonth() + 1}月${endOfDay.getDate()}日`
    return { name, end: endOfDay.getTime() / 1000 }
  })
}

/** Loads one page of today's flash sale. For another day, pass its `end` from `getFlashSaleDays`. */
export function loadFlashSaleProducts(page: number, options: { end?: number; keywords?: string } = {}) {
  const { end = getFlashSaleDays()[0]!.end, ...otherParams } = options
  return api.user.get_kill_goodList({ page, now_time: end, ...otherParams })
}

/** Opens the order page for a flash sale product. Products whose sale hasn't started yet cost the regular price. */
export function orderFlashSaleProduct(product: MerchantProduct, hasSaleStarted: boolean) {
  if (isSoldOut(product)) return toastSoldOut()
  return openOrderPageForProduct(product, {
    quantity: 1,
    priceType: hasSaleStarted ? 'flash' : 'regular',
    allowGuests: true,
  })
}

export function getSecondsUntilMidnight(now = new Date()) {
  const midnight = new Date(now).setHours(24, 0, 0, 0)
  return Math.floor((midnight - now.getTime()) / 1000)
}

/**
 * Returns the number of seconds until today's flash sale ends, for a `CountDown`. The number is 0 until there are
 * products, and is calculated again each time the products change.
 */
export function useSecondsUntilMidnight(getProducts: () => unknown[]) {
  const seconds = ref(0)
  watch(getProducts, (products) => {
    if (products.length) seconds.value = getSecondsUntilMidnight()
  })
  return seconds
}
