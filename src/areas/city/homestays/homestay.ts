import { api } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { toCents, toYuan } from '@/common/money'
import { useAsyncData, type LoadOptions } from '@/components/show/useAsyncData'
import type { Homestay } from './replies'

const millisecondsPerDay = 86_400_000

/** Converts a date such as "2027-1-4" to the timestamp of midnight in UTC, or to NaN if the date is missing. */
function toUtcTimestamp(date?: string) {
  const [year = NaN, month = NaN, day = NaN] = toText(date).split('-').map(Number)
  const monthIndex = month - 1
  return Date.UTC(year, monthIndex, day)
}

/** Returns the number of nights between two dates, or 0 if a date is missing or the dates are in the wrong order. */
export function countNightsBetween(firstDate?: string, lastDate?: string) {
  // Count in UTC, because local days can have 23 or 25 hours when the clocks change.
  const nights = (toUtcTimestamp(lastDate) - toUtcTimestamp(firstDate)) / millisecondsPerDay
  return Number.isNaN(nights) ? 0 : Math.max(0, nights)
}

/** Returns the price of the whole stay in yuan. */
export function getStayPriceInYuan({ total_fee: pricePerNight }: Homestay, nights: number) {
  const totalInCents = toCents(pricePerNight) * nights
  return toYuan(totalInCents)
}

/** Returns a homestay's tags, which the server sends as one string such as "quiet#parking". */
export const getHomestayTags = ({ garden_tag }: Homestay) => toText(garden_tag).split('#').filter(Boolean)

/** Loads a homestay by its ID. The server returns a list that contains only this homestay. */
export const useHomestay = (homestayId?: string, options?: LoadOptions & { reloadBeforePayment?: boolean }) =>
  useAsyncData(() => api.rural.getGardenDetail({ garden_id: homestayId }), {
    transform: (homestays) => arrayOrEmpty(homestays)[0],
    ...options,
  })
