import type { Numeric } from '@/common/numeric'
import { formatTime } from '@/common/time'

/** Formats the payment time of a settlement order, such as "2024-03-7 9:5:0". Only the month has a leading zero. */
export const formatSettlementTime = (seconds: Numeric | undefined) => formatTime(seconds, 'YYYY-MM-D h:m:s')
