const padTwoDigits = (value: number) => String(value).padStart(2, '0')

/** The hours of a day, "00:00" to "23:00". The cameras save one recording per hour. */
export const recordingHours = Array.from({ length: 24 }, (_, hour) => `${padTwoDigits(hour)}:00`)

/** Returns the year, month and day of the next day. `Date` takes care of the end of a month. */
function getNextDayParts(day: string) {
  const [year, month, date] = day.split('-').map(Number)
  const nextDay = new Date(year!, month! - 1, date! + 1)
  return [nextDay.getFullYear(), nextDay.getMonth() + 1, nextDay.getDate()]
}

/** Returns the next day without leading zeros: 2026-3-1. */
export const getNextDay = (day: string) => getNextDayParts(day).join('-')

/** Returns when a recording starts and ends. The last recording of a day ends at 00:00 on the next day. */
export function getRecordingPeriod(day: string, hour: string) {
  const nextHour = recordingHours[recordingHours.indexOf(hour) + 1]
  const endDay = nextHour ? day : getNextDayParts(day).map(padTwoDigits).join('-')
  return { stTime: `${day} ${hour}:00`, edTime: `${endDay} ${nextHour ?? '00:00'}:00` }
}

/** Returns a time within a recording: 2026-03-05 09:05:00. */
export function getRecordingTime(day: string, hour: string, minute: number) {
  const [hourDigits] = hour.split(':')
  return `${day} ${hourDigits}:${padTwoDigits(minute)}:00`
}
