import { ref, watch } from 'vue'
import { api } from '@/api'
import { openOrderPageForProduct } from '@/areas/merchants/goods/openOrderPageForProduct'
import type { MerchantProduct } from '@/records/merchantProduct'
import { isSoldOut, showSoldOutMessage } from './promotedProducts'

/**
 * Returns the days that the flash sale page shows: today and the next four. `name` is the label of the day's tab, and
 * `lastSecond` is 23:59:59 on that day as a Unix time.
 */
export function getFlashSaleDays(now = new Date()) {
  return Array.from({ length: 5 }, (_, daysFromNow) => {
    const endOfDay = new Date(now.getFullYear(), now.getMonth(), now.getDate() + daysFromNow, 23, 59, 59)
    const monthAndDay = `${endOfDay.getMonth() + 1}月${endOfDay.getDate()}日`
    const relativeNames = ['今日', '明日']
    return { name: relativeNames[daysFromNow] ?? monthAndDay, lastSecond: endOfDay.getTime() / 1000 }
  })
}

/** Loads one page of today's flash sale products. For another day, pass its `lastSecond` from `getFlashSaleDays`. */
export function loadFlashSaleProducts(page: number, options: { lastSecond?: number; keywords?: string } = {}) {
  const [today] = getFlashSaleDays()
  const { lastSecond = today!.lastSecond, ...otherParams } = options
  // Despite its name, `now_time` is the last second of the day whose products to load.
  return api.user.get_kill_goodList({ page, now_time: lastSecond, ...otherParams })
}

/** Opens the order page for a flash sale product. Before the sale starts, users pay the regular price. */
export function openFlashSaleOrderPage(product: MerchantProduct, hasSaleStarted: boolean) {
  if (isSoldOut(product)) return showSoldOutMessage()
  return openOrderPageForProduct(product, {
    quantity: 1,
    priceType: hasSaleStarted ? 'flash' : 'regular',
    allowGuests: true,
  })
}

export function getSecondsUntilMidnight(now = new Date()) {
  const nextMidnight = new Date(now).setHours(24, 0, 0, 0)
  return Math.floor((nextMidnight - now.getTime()) / 1000)
}

/**
 * Returns the seconds left in today's flash sale, which ends at midnight. Updates the number each time the products
 * load, so that a `CountDown` can start from it. Returns 0 until the first products have loaded.
 */
export function useFlashSaleSecondsLeft(getProducts: () => unknown[]) {
  const secondsLeft = ref(0)
  watch(getProducts, (products) => {
    if (products.length > 0) secondsLeft.value = getSecondsUntilMidnight()
  })
  return secondsLeft
}
