import { formatTime } from '@/common/time'

/** What wheels can choose: 2026-03-05, 2026-03, 09:05, 2026-03-05 09:05, or 2026-03-05 09:00 for the hour alone. */
export type DateKind = 'date' | 'month' | 'time' | 'dateTime' | 'dateHour'

export const formatDate = (date: Date, pattern = 'YYYY-MM-DD') => formatTime(date.getTime() / 1000, pattern)
