const padTwoDigits = (value: number) => String(value).padStart(2, '0')

/** Start times of a day's recordings, "00:00" to "23:00". Each recording is an hour long. */
export const recordingHours = Array.from({ length: 24 }, (_, hour) => `${padTwoDigits(hour)}:00`)

/** Returns the year, month and day of the next day. */
function getNextDayParts(day: string) {
  const [year, month, date] = day.split('-').map(Number)
  // After the last day of a month, `Date` continues with the next month.
  const nextDay = new Date(year!, month! - 1, date! + 1)
  return [nextDay.getFullYear(), nextDay.getMonth() + 1, nextDay.getDate()]
}

/** Returns the next day in the format of the ear tag server, which has no leading zeros: "2026-3-1". */
export const getNextDay = (day: string) => getNextDayParts(day).join('-')

/** Returns the start and end time of a recording, as request parameters. */
export function getRecordingPeriod(day: string, hour: string) {
  const stTime = `${day} ${hour}:00`
  const nextHour = recordingHours[recordingHours.indexOf(hour) + 1]
  if (nextHour) return { stTime, edTime: `${day} ${nextHour}:00` }
  // The last recording of a day ends at midnight.
  const nextDay = getNextDayParts(day).map(padTwoDigits).join('-')
  return { stTime, edTime: `${nextDay} 00:00:00` }
}

/** Returns the time of a minute within a recording: "2026-03-05 09:05:00". */
export function getRecordingTime(day: string, hour: string, minute: number) {
  const [hourDigits] = hour.split(':')
  return `${day} ${hourDigits}:${padTwoDigits(minute)}:00`
}
