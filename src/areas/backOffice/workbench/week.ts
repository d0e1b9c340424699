import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'

/** What a shop took in on one day. */
export interface DayTotal {
  /** The day, in a word. */
  week?: string
  /** In yuan. */
  num?: Numeric
}

const days = ['周一', '周二', '周三', '周四', '周五', '周六', '周末']

/** How high a yuan is, in rpx, where every day stays below an amount. */
const scales: [below: number, scale: number][] = [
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

/** The bars of a week; days to come are empty. */
export function barsOf(given: DayTotal[] | null | undefined) {
  const past = arrayOrEmpty(given).map(({ week = '', num }) => ({ week, num: Number(num) || 0 }))
  const all = [...past, ...days.slice(past.length).map((week) => ({ week, num: 0 }))]
  const most = Math.max(...all.map(({ num }) => num))
  const [, scale] = scales.find(([below]) => most < below)!
  return all.map((day) => ({ ...day, high: day.num && Math.min(300, Math.max(5, day.num * scale)) }))
}
