import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'

/** A shop's income on one day of the week. */
export interface DailyIncome {
  /** Name of the day, such as 周一 (Monday). */
  week?: string
  /** Income in yuan. */
  num?: Numeric
}

const weekdays = ['周一', '周二', '周三', '周四', '周五', '周六', '周末']

/** Scales of the chart. The chart uses the first one whose `incomeLimit` is above the highest daily income. */
const scales: [incomeLimit: number, rpxPerYuan: number][] = [
  [1, 100],
  [5, 50],
  [10, 30],
  [30, 10],
  [50, 5],
  [100, 3],
  [500, 0.5],
  [1000, 0.2],
  [2000, 0.15],
  [5000, 0.05],
  [Infinity, 0.01],
]

/** Minimum height of a bar in rpx, so that small amounts stay visible. */
const minBarHeight = 5
/** Maximum height of a bar in rpx. */
const maxBarHeight = 300

/**
 * Returns the bars for a chart of the shop's daily income this week, with their heights in rpx. The server only sends
 * the days until today, so this function adds the remaining days with a height of 0.
 */
export function getWeeklyIncomeBars(incomeUntilToday: DailyIncome[] | null | undefined) {
  const pastDays = arrayOrEmpty(incomeUntilToday).map(({ week = '', num }) => ({ week, num: Number(num) || 0 }))
  const futureDays = weekdays.slice(pastDays.length).map((week) => ({ week, num: 0 }))
  const days = [...pastDays, ...futureDays]
  const highestIncome = Math.max(...days.map(({ num }) => num))
  // The last scale has no limit, so there is always a scale that fits.
  const [, rpxPerYuan] = scales.find(([incomeLimit]) => highestIncome < incomeLimit)!
  function getBarHeight(income: number) {
    if (income === 0) return 0
    return Math.min(maxBarHeight, Math.max(minBarHeight, income * rpxPerYuan))
  }
  return days.map((day) => ({ ...day, height: getBarHeight(day.num) }))
}
