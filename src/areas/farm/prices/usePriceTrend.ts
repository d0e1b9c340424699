import { shallowRef } from 'vue'
import { api, withErrorToast } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'

/** A published reference price for cattle, in yuan per jin (500 g). */
export interface ReferencePrice {
  id?: number
  create_at?: string
  price?: Numeric
  pinzhong?: string
}

export interface PriceFilter {
  province: string
  city: string
  start_time: string
  end_time: string
  pinzhong?: string
}

/** Returns one price per day, in chronological order. If a day has several prices, uses the last one in the list. */
export function toPriceTrend(referencePrices: readonly ReferencePrice[]) {
  const priceByDay = new Map<string, number>()
  for (const { create_at, price } of referencePrices) {
    // `create_at` contains a date and a time.
    const [day = ''] = toText(create_at).split(' ')
    priceByDay.set(day, Number(price))
  }
  const days = [...priceByDay.keys()].toSorted()
  return { days, prices: days.map((day) => priceByDay.get(day)!) }
}

/** Loads reference prices for a chart. If no prices match a new filter, the chart keeps showing the previous prices. */
export function usePriceTrend() {
  const trend = shallowRef<ReturnType<typeof toPriceTrend>>()
  let latestRequestId = 0

  async function loadTrend(filter: PriceFilter) {
    latestRequestId++
    const requestId = latestRequestId
    const reply = await withErrorToast(api.cattel.jiageList({ page: 1, ...filter }), { loading: true })
    const isOutdated = requestId !== latestRequestId
    if (!reply || isOutdated) return
    const referencePrices = arrayOrEmpty(reply.data)
    if (referencePrices.length) trend.value = toPriceTrend(referencePrices)
    else toast('暂无数据')
  }
  return { trend, loadTrend }
}

/** Colours for the first, second and third line of a chart. */
export const chartColors = ['#1890FF', '#91CB74', '#FAC858']
