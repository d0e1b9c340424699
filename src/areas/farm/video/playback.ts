const two = (value: number) => String(value).padStart(2, '0')

/** Recordings are kept by the hour: "00:00" to "23:00". */
export const hours = Array.from({ length: 24 }, (_, hour) => `${two(hour)}:00`)

const dayAfter = (day: string) => {
  const [year, month, date] = day.split('-').map(Number)
  return new Date(year!, month! - 1, date! + 1)
}
/** The next day as plain numbers: 2026-3-1. */
export function nextDay(day: string) {
  const next = dayAfter(day)
  return [next.getFullYear(), next.getMonth() + 1, next.getDate()].join('-')
}

/** One hour of a day, whose last one ends with the next day. */
export function hourOf(day: string, hour: string) {
  const next = hours[hours.indexOf(hour) + 1]
  const lastDay = next ? day : nextDay(day).split('-').map(Number).map(two).join('-')
  return { stTime: `${day} ${hour}:00`, edTime: `${lastDay} ${next ?? hours[0]}:00` }
}

/** A minute of that hour. */
export const minuteOf = (day: string, hour: string, minute: number) => `${day} ${hour.slice(0, 3)}${two(minute)}:00`
