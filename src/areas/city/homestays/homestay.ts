import { toCents, toYuan } from '@/common/money'
import { api } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { Homestay } from './replies'

const millisecondsPerDay = 86_400_000

/** Converts a date such as "2027-1-4" to a UTC timestamp, or to NaN if the date is missing. */
function toUtcTimestamp(date?: string) {
  const [year, month, day] = toText(date).split('-').map(Number)
  return Date.UTC(year!, month! - 1, day)
}

/** Returns the number of nights between two dates, or 0 if a date is missing or the dates are in the wrong order. */
export function countNightsBetween(firstDate?: string, lastDate?: string) {
  // Count in UTC, where every day has 24 hours. In local time, days are shorter or longer when the clocks change.
  const nights = (toUtcTimestamp(lastDate) - toUtcTimestamp(firstDate)) / millisecondsPerDay
  return Number.isNaN(nights) ? 0 : Math.max(0, nights)
}

/** Returns the price of the whole stay in yuan. */
export const getStayPriceInYuan = ({ total_fee: pricePerNight }: Homestay, nights: number) =>
  toYuan(toCents(pricePerNight) * nights)

export const getHomestayTags = ({ garden_tag }: Homestay) => toText(garden_tag).split('#').filter(Boolean)

/** Loads a homestay by its ID. The server sends a list that contains only this homestay. */
export const useHomestay = (homestayId?: string) =>
  useAsyncData(() => api.rural.getGardenDetail({ garden_id: homestayId }), {
    transform: (homestays) => arrayOrEmpty(homestays)[0],
    errorMessage: false,
  })
