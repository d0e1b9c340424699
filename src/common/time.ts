const padTwoDigits = (value: number) => String(value).padStart(2, '0')

/** How long ago a time was (ms or a date text); after ten days, its date. */
export function accurateTime(time: number | string) {
  // iPhones don't read texts with "-" and a time.
  const date = new Date(typeof time === 'string' ? time.replaceAll('-', '/') : time)
  const age = (Date.now() - date.getTime()) / 1000
  if (Number.isNaN(age)) return ''
  if (age < 60) return '刚刚'
  if (age < 1800) return `${Math.floor(age / 60)}分钟前`
  if (age < 3600) return '半小时前'
  if (age < 86_400) return `${Math.floor(age / 3600)}小时前`
  if (age < 864_000) return `${Math.floor(age / 86_400)}天前`
  return `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`
}

/** How long ago a server time (Unix seconds) was; nothing without one. */
export const formatTimeAgo = (seconds?: number | string | null) =>
  Number(seconds) ? accurateTime(Number(seconds) * 1000) : ''

/** Writes a server time (Unix seconds) by a pattern of `YYYY M MM D DD h hh m mm s ss`. */
export function formatTime(seconds: number | string | null | undefined, pattern = 'YYYY-MM-DD hh:mm') {
  const date = new Date(Number(seconds) * 1000)
  if (!seconds || Number.isNaN(date.getTime())) return ''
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

/**
 * A time as people say it: 今天 10:04, 昨天 16:20, 12月20日, and 2025年12月20日 in another year. Takes Unix seconds
 * or a date text of the server.
 */
export function formatRelativeDate(time: number | string | null | undefined) {
  const seconds = Number(time ?? NaN)
  const date = new Date(Number.isNaN(seconds) ? String(time).replaceAll('-', '/') : seconds * 1000)
  if (seconds === 0 || Number.isNaN(date.getTime())) return ''
  const [now, day] = [new Date(), `${date.getMonth() + 1}月${date.getDate()}日`]
  const daysAgo = Math.round((new Date(now).setHours(0, 0, 0, 0) - new Date(date).setHours(0, 0, 0, 0)) / 86_400_000)
  if (daysAgo === 0 || daysAgo === 1)
    return `${daysAgo ? '昨天' : '今天'} ${date.getHours()}:${padTwoDigits(date.getMinutes())}`
  return date.getFullYear() === now.getFullYear() ? day : `${date.getFullYear()}年${day}`
}

/** 2024年3月5日 */
export const timeFMD = (seconds: number | string) => formatTime(seconds, 'YYYY年M月D日')
/** 2024-03-05 09:05:07 */
export const timeP = (seconds: number | string | null | undefined) => formatTime(seconds, 'YYYY-MM-DD hh:mm:ss')

/** The filters in their fixed order, with the names under which templates know them. */
export const filters = [
  { name: 'accurateTime', fun: accurateTime },
  { name: 'timeFMD', fun: timeFMD },
  { name: 'timeP', fun: timeP },
] as const
