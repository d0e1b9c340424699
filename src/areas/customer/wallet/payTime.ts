import type { Numeric } from '@/common/numeric'
import { formatTime } from '@/common/time'

/** Settlement orders write only their month in two digits: 2024-03-7 9:5:0. Takes Unix seconds. */
export function payTime(seconds: Numeric | undefined) {
  const [month = '', ...rest] = formatTime(seconds, 'YYYY-MM D hh mm ss').split(' ')
  const [day, ...time] = rest.map(Number)
  return month && `${month}-${day} ${time.join(':')}`
}
