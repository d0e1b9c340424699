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

/** Scales of the chart. Each one is for weeks whose highest daily income is below `incomeLimit` yuan. */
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

/** Limits the height of a bar, so that small amounts are visible and large ones fit into the chart. */
const limitBarHeight = (height: number) => Math.min(300, Math.max(5, height))

/**
 * Returns the bars of a chart that shows the shop's income on each day of this week, with their heights in rpx. The
 * server only sends the days until today. The other days get bars without a height.
 */
export function getWeekBars(incomeUntilToday: DailyIncome[] | null | undefined) {
  const pastDays = arrayOrEmpty(incomeUntilToday).map(({ week = '', num }) => ({ week, num: Number(num) || 0 }))
  const futureDays = weekdays.slice(pastDays.length).map((week) => ({ week, num: 0 }))
  const days = [...pastDays, ...futureDays]
  const highestIncome = Math.max(...days.map(({ num }) => num))
  const [, rpxPerYuan] = scales.find(([incomeLimit]) => highestIncome < incomeLimit)!
  const getBarHeight = (income: number) => (income === 0 ? 0 : limitBarHeight(income * rpxPerYuan))
  return days.map((day) => ({ ...day, height: getBarHeight(day.num) }))
}
