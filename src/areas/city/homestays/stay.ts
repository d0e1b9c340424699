import { toCents, toYuan } from '@/common/money'
import { api } from '@/api'
import { listOf, textOf } from '@/common/given'
import { useLoaded } from '@/components/show/loaded'
import type { Homestay } from './replies'

const calendarDay = (day?: string) => {
  const [year, month, date] = textOf(day).split('-').map(Number)
  return Date.UTC(year!, month! - 1, date)
}

/** How many nights lie between two days, as the calendar counts them: an hour more or less in spring or autumn is none. */
export const nightsBetween = (first?: string, last?: string) =>
  Math.max(0, (calendarDay(last) - calendarDay(first)) / 86_400_000 || 0)

/** Yuan for the whole stay. */
export const feeOf = ({ total_fee }: Homestay, nights: number) => toYuan(toCents(total_fee) * nights)

export const tagsOf = ({ garden_tag }: Homestay) => textOf(garden_tag).split('#').filter(Boolean)

/** One homestay by its id; the server sends a list of one. */
export const useHomestay = (garden_id?: string) =>
  useLoaded(() => api.rural.getGardenDetail({ garden_id }), { of: (data) => listOf(data)[0], refused: '' })
