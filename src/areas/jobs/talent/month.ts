/** A month as bills are asked for: from its first moment to the beginning of its last day. */
export function monthWindow(month: string) {
  const [year, number] = month.split('-').map(Number) as [number, number]
  const seconds = (date: Date) => String(Math.floor(date.getTime() / 1000))
  return { start_time: seconds(new Date(year, number - 1, 1)), end_time: seconds(new Date(year, number, 0)) }
}
