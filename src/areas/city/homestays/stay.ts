import { toCents, toYuan } from '@/common/money'
import { api } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { Homestay } from './replies'

const calendarDay = (day?: string) => {
  const [year, month, date] = toText(day).split('-').map(Number)
  return Date.UTC(year!, month! - 1, date)
}

/** How many nights lie between two days, as the calendar counts them: an hour more or less in spring or autumn is none. */
export const nightsBetween = (first?: string, last?: string) =>
  Math.max(0, (calendarDay(last) - calendarDay(first)) / 86_400_000 || 0)

/** Yuan for the whole stay. */
export const feeOf = ({ total_fee }: Homestay, nights: number) => toYuan(toCents(total_fee) * nights)

export const tagsOf = ({ garden_tag }: Homestay) => toText(garden_tag).split('#').filter(Boolean)

/** One homestay by its id; the server sends a list of one. */
export const useHomestay = (garden_id?: string) =>
  useAsyncData(() => api.rural.getGardenDetail({ garden_id }), {
    transform: (data) => arrayOrEmpty(data)[0],
    errorMessage: '',
  })
