const padTwoDigits = (value: number) => String(value).padStart(2, '0')

/** Parses a date and time in the phone's time zone, such as "2026-03-05 11:30". */
export function parseLocalTime(dateAndTime: string) {
  // iPhones can't parse a date with "-" if the string also contains a time.
  return new Date(dateAndTime.replaceAll('-', '/'))
}

/**
 * Formats how long ago something happened, such as 5分钟前 (5 minutes ago). After ten days, returns the date instead.
 * Accepts milliseconds or a date string. Templates use this function without an import, so its name is fixed.
 */
export function accurateTime(time: number | string) {
  const date = typeof time === 'string' ? parseLocalTime(time) : new Date(time)
  const secondsAgo = (Date.now() - date.getTime()) / 1000
  const minute = 60
  const hour = 60 * minute
  const day = 24 * hour
  if (Number.isNaN(secondsAgo)) return ''
  if (secondsAgo < minute) return '刚刚'
  if (secondsAgo < hour / 2) return `${Math.floor(secondsAgo / minute)}分钟前`
  if (secondsAgo < hour) return '半小时前'
  if (secondsAgo < day) return `${Math.floor(secondsAgo / hour)}小时前`
  if (secondsAgo < 10 * day) return `${Math.floor(secondsAgo / day)}天前`
  return `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`
}

/** Converts a server time in Unix seconds to text such as 5分钟前 (5 minutes ago), or `''` if the time is missing. */
export const formatTimeAgo = (seconds?: number | string | null) =>
  Number(seconds) ? accurateTime(Number(seconds) * 1000) : ''

/**
 * Formats a server time in Unix seconds. The pattern can contain `YYYY`, `M`, `D`, `h`, `m` and `s`. Double letters
 * such as `MM` add a leading zero. Returns an empty string if the time is missing or invalid.
 */
export function formatTime(seconds: number | string | null | undefined, pattern = 'YYYY-MM-DD hh:mm') {
  const date = new Date(Number(seconds) * 1000)
  // The server may send "0" if there is no time.
  if (!Number(seconds) || Number.isNaN(date.getTime())) return ''
  const month = date.getMonth() + 1
  const fields: Record<string, string | number> = {
    YYYY: date.getFullYear(),
    MM: padTwoDigits(month),
    M: month,
    DD: padTwoDigits(date.getDate()),
    D: date.getDate(),
    hh: padTwoDigits(date.getHours()),
    h: date.getHours(),
    mm: padTwoDigits(date.getMinutes()),
    m: date.getMinutes(),
    ss: padTwoDigits(date.getSeconds()),
    s: date.getSeconds(),
  }
  return pattern.replace(/YYYY|MM?|DD?|hh?|mm?|ss?/g, (field) => String(fields[field]))
}

/** Converts a date string or Unix seconds from the server. Returns undefined if the time is missing or invalid. */
function parseServerTime(time: number | string | null | undefined): Date | undefined {
  const seconds = Number(time || 0)
  // The server sends 0 or an empty string instead of a missing time.
  if (seconds === 0) return undefined
  const isDateString = Number.isNaN(seconds)
  const date = isDateString ? parseLocalTime(String(time)) : new Date(seconds * 1000)
  return Number.isNaN(date.getTime()) ? undefined : date
}

/** Returns midnight at the beginning of the day, in milliseconds. */
const getStartOfDay = (date: Date) => new Date(date).setHours(0, 0, 0, 0)

/**
 * Formats a time as briefly as possible: 今天 10:04 (today), 昨天 16:20 (yesterday), 12月20日, or 2025年12月20日 for
 * another year. Accepts Unix seconds or a date string from the server.
 */
export function formatRelativeDate(time: number | string | null | undefined) {
  const date = parseServerTime(time)
  if (!date) return ''

  const now = new Date()
  const millisecondsPerDay = 86_400_000
  const daysAgo = Math.round((getStartOfDay(now) - getStartOfDay(date)) / millisecondsPerDay)
  const timeOfDay = `${date.getHours()}:${padTwoDigits(date.getMinutes())}`
  if (daysAgo === 0) return `今天 ${timeOfDay}`
  if (daysAgo === 1) return `昨天 ${timeOfDay}`

  const monthAndDay = `${date.getMonth() + 1}月${date.getDate()}日`
  return date.getFullYear() === now.getFullYear() ? monthAndDay : `${date.getFullYear()}年${monthAndDay}`
}

/** Formats a server time in Unix seconds as a date: 2024年3月5日. The name is fixed, because templates use it. */
export const timeFMD = (seconds: number | string | null | undefined) => formatTime(seconds, 'YYYY年M月D日')

/** Formats a deadline as a label followed by the date: 有效期至2024年3月5日. Returns '' if there is no deadline. */
export function formatDeadline(label: string, seconds: number | string | null | undefined) {
  const date = timeFMD(seconds)
  return date && `${label}${date}`
}

/** Formats a server time in Unix seconds: 2024-03-05 09:05:07. The name is fixed, because templates use it. */
export const timeP = (seconds: number | string | null | undefined) => formatTime(seconds, 'YYYY-MM-DD hh:mm:ss')

/** Formatting functions that templates can use through `$filters`. Their order and names are fixed. */
export const filters = [
  { name: 'accurateTime', fun: accurateTime },
  { name: 'timeFMD', fun: timeFMD },
  { name: 'timeP', fun: timeP },
] as const
