import type { Numeric } from '@/common/numeric'
import { formatTime } from '@/common/time'

/** Formats the payment time of an order that was paid for with a pickup card, such as "2024-03-7 9:5:0". */
export const formatSettlementTime = (seconds: Numeric | undefined) => formatTime(seconds, 'YYYY-MM-D h:m:s')
