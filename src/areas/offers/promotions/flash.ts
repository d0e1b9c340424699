import { ref, watch } from 'vue'
import { api } from '@/api'
import { buyNow } from '@/areas/merchants/goods/buyNow'
import type { MerchantGoodsRecord } from '@/records/merchantGoods'
import { unlessSoldOut } from './offers'

/** Today and the next four days, as the tabs of the flash sale name them; `end` is their last second. */
export function saleDays(now = new Date()) {
  return Array.from({ length: 5 }, (_, later) => {
    const day = new Date(now.getFullYear(), now.getMonth(), now.getDate() + later, 23, 59, 59)
    const name = ['今日', '明日'][later] ?? `${day.getMonth() + 1}月${day.getDate()}日`
    return { name, end: day.getTime() / 1000 }
  })
}

/** The goods in the flash sale of a day, today's unless another `end` is named. */
export const flashGoods = (
  page: number,
  { end = saleDays()[0]!.end, ...more }: { end?: number; keywords?: string } = {},
) => api.user.get_kill_goodList({ page, now_time: end, ...more })

/** Takes a goods of the flash sale to the order page. The goods of a later day cost today what they always do. */
export const orderFlash = (goods: MerchantGoodsRecord, today = true) =>
  unlessSoldOut(goods, () => buyNow(goods, { num: 1, offer: today ? 'flash' : 'regular', anybody: true }))

export const secondsToMidnight = (now = new Date()) =>
  Math.floor((new Date(now).setHours(24, 0, 0, 0) - now.getTime()) / 1000)

/** The seconds until today's flash sale ends, for `CountDown`; they run once there are goods. */
export function useMidnight(goods: () => unknown[]) {
  const left = ref(0)
  watch(goods, (rows) => rows.length && (left.value = secondsToMidnight()))
  return left
}
