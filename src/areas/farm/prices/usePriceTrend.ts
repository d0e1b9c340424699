import { shallowRef } from 'vue'
import { api, withErrorToast } from '@/api'
import { toast } from '@/common/feedback'
import { arrayOrEmpty, toText } from '@/common/coerce'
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

/** Returns one price per day in chronological order. If a day has several prices, the last one in the list counts. */
export function toPriceTrend(referencePrices: readonly ReferencePrice[]) {
  const priceByDay = new Map<string, number>()
  for (const { create_at, price } of referencePrices) {
    const [day = ''] = toText(create_at).split(' ')
    priceByDay.set(day, Number(price))
  }
  const days = [...priceByDay.keys()].toSorted()
  return { days, prices: days.map((day) => priceByDay.get(day)!) }
}

/** Loads the reference prices for a chart. If there are none for a new filter, the chart keeps the previous prices. */
export function usePriceTrend() {
  const trend = shallowRef<ReturnType<typeof toPriceTrend>>()
  let latestRequest = 0

  async function loadTrend(filter: PriceFilter) {
    const request = ++latestRequest
    const reply = await withErrorToast(api.cattel.jiageList({ page: 1, ...filter }), { loading: true })
    if (!reply || request !== latestRequest) return
    const referencePrices = arrayOrEmpty(reply.data)
    if (referencePrices.length) trend.value = toPriceTrend(referencePrices)
    else toast('暂无数据')
  }
  return { trend, loadTrend }
}

/** Line colours of the operator's charts, from the first line to the last. */
export const chartColors = ['#1890FF', '#91CB74', '#FAC858']
