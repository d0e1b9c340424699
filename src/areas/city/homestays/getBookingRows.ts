import { toText } from '@/common/coerce'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { Order } from '@/records/order'

/** Returns rows with the dates of a stay. Adds the day of arrival if the guest arrives after the first day. */
export function getStayRows({ school_data: booking }: Order): KeyValueRow[] {
  const [firstDay, lastDay] = toText(booking?.arrive_time).split('至')
  const arrivalDay = toText(booking?.expect_time)
  return [
    ['入住日期', firstDay],
    ['离店日期', lastDay],
    ['到店时间', arrivalDay === firstDay ? '' : arrivalDay],
  ]
}

/**
 * Returns rows with the number of guests, and the name and phone number of the person who booked. Pass `call` to add a
 * call button.
 */
export function getGuestRows({ school_data: booking }: Order, phoneAction?: 'call'): KeyValueRow[] {
  const guestCount = toText(booking?.people_num)
  return [
    ['入住人数', guestCount && `${guestCount}人`],
    ['预约人员姓名', toText(booking?.name)],
    ['联系电话', toText(booking?.mobile), phoneAction],
  ]
}

/** Returns rows that tell a host who arrives when. The server stores the booking in the order's `school_data`. */
export const getBookingRows = (order: Order): KeyValueRow[] => [
  ...getStayRows(order),
  ...getGuestRows(order, 'call'),
  ['备注', toText(order.school_data?.remarks)],
]
