import { shallowRef } from 'vue'
import { api, withErrorToast } from '@/api'
import { toast } from '@/common/feedback'
import { arrayOrEmpty, toText } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'

/** A reference price in yuan for a jin, as somebody has published it. */
export interface PriceRow {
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

/** One price a day, the earliest first: of several, the one that the server names last. */
export function priceLine(rows: readonly PriceRow[]) {
  const byDay = new Map(rows.map(({ create_at, price }) => [toText(create_at).split(' ')[0]!, Number(price)]))
  const days = [...byDay.keys()].toSorted()
  return { days, prices: days.map((day) => byDay.get(day)!) }
}

/** The line of prices that was asked for last. What brings nothing leaves the one before it. */
export function usePriceLine() {
  const line = shallowRef<ReturnType<typeof priceLine>>()
  let latest = 0

  async function load(filter: PriceFilter) {
    const current = ++latest
    const reply = await withErrorToast(api.cattel.jiageList({ page: 1, ...filter }), { loading: true })
    if (!reply || current !== latest) return
    const rows = arrayOrEmpty(reply.data)
    if (rows.length) line.value = priceLine(rows)
    else toast('暂无数据')
  }
  return { line, load }
}

/** The colours of the operator's charts, in the order of their lines. */
export const chartColours = ['#1890FF', '#91CB74', '#FAC858']
