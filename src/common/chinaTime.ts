import { isLocalServer } from './settings'
import { formatTime, parseLocalTime } from './time'

/*
 * Shops, canteens, hospitals and schools use China Standard Time, even if the user's phone is abroad. Use these
 * functions for their opening hours, bookings and sales. `formatTime` shows other server times in the phone's time
 * zone.
 */

/** Returns how far China Standard Time is ahead of the phone's time, in milliseconds. Negative if it's behind. */
function getOffsetToChinaTimeInMs(date: Date) {
  // The local server uses the time zone of its machine, which is usually the same as the browser's.
  if (isLocalServer) return 0
  const chinaMinutesAheadOfUtc = 8 * 60
  const phoneMinutesBehindUtc = date.getTimezoneOffset()
  return (chinaMinutesAheadOfUtc + phoneMinutesBehindUtc) * 60_000
}

/** Shifts a time, so that the `Date`'s local getters, such as `getHours()`, return the date and time in China. */
const shiftToChinaTime = (date: Date) => new Date(date.getTime() + getOffsetToChinaTimeInMs(date))

/** Returns a `Date` whose local getters, such as `getHours()`, return the current date and time in China. */
export const getCurrentTimeInChina = () => shiftToChinaTime(new Date())

/** Converts a date and time in China, such as "2026-03-05 11:30", to Unix seconds. Returns `NaN` if it's invalid. */
export function parseChinaTimeToSeconds(dateAndTime: string) {
  const date = parseLocalTime(dateAndTime)
  return (date.getTime() - getOffsetToChinaTimeInMs(date)) / 1000
}

/** Formats a server time in Unix seconds as a date and time in China, such as "2026-03-05 11:30". */
export function formatChinaTime(seconds: number | string | null | undefined) {
  if (!Number(seconds)) return ''
  // `formatTime` uses the phone's time zone, so shift the time first.
  const shiftedDate = shiftToChinaTime(new Date(Number(seconds) * 1000))
  return formatTime(shiftedDate.getTime() / 1000)
}
