/*
 * Lists homestays and turns paid stays into orders. The `rural` handlers only read the homestay
 * data, while booking goes through two callbacks registered for `OrderKind.homestay`.
 * `getPriceOrError` calculates the price from the stored rate, and `onPaid` saves the order
 * without checking the fields again.
 */
import { toCents } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, paginate, refuse, type Area, type Fields } from '../../area.ts'
import { homestays, homestayTypes } from '../../data/homestays.ts'
import { addOrder } from '../../data/orders.ts'
import { registerOrderKind } from '../../pay.ts'
import { nowInSeconds } from '../../tables.ts'

/** Finds the homestay by merchant and room type, because a payment request doesn't contain the homestay's ID. */
const findBookedHomestay = ({ merchant_id: merchantId, garden_type_name: roomType }: Fields) =>
  homestays.find(({ merchant, type_name }) => merchant.id === Number(merchantId) && type_name === roomType)

const millisecondsPerDay = 86_400_000

/** Returns the number of nights between two dates such as "2027-01-01至2027-01-04", or NaN if a date is invalid. */
function countNightsInDateRange(dateRange: string) {
  const [arrivalDay, departureDay] = dateRange.split('至')
  // Both days are read as midnight UTC, which has no daylight saving, so the difference is a whole
  // number of days.
  const arrivalTime = Date.parse(`${arrivalDay}T00:00:00Z`)
  const departureTime = Date.parse(`${departureDay}T00:00:00Z`)
  // For "2027-01-01至2027-01-04" this is 259,200,000 / 86,400,000 = 3. Equal days give 0 and
  // reversed days a negative number, which the caller must refuse.
  return (departureTime - arrivalTime) / millisecondsPerDay
}

registerOrderKind(OrderKind.homestay, {
  getPriceOrError(fields) {
    const homestay = findBookedHomestay(fields)
    // The string starts with the day of arrival, so it can be compared with today's date.
    const stayDates = String(fields.garden_arrive_time)
    const nights = countNightsInDateRange(stayDates)
    // An arrival today passes: "2027-01-01至2027-01-04" sorts after its own prefix "2027-01-01".
    const startsInPast = stayDates < formatTime(nowInSeconds(), 'YYYY-MM-DD')
    // `!(nights > 0)` also catches NaN, which `nights <= 0` would let through.
    if (!homestay || !(nights > 0) || startsInPast) return '请重新选择入住时间'
    const cents = toCents(homestay.total_fee) * nights
    // A number is the price and a string is the error message. The submitted amount is only
    // compared, so a rate of 20,000 cents for 3 nights requires exactly 60,000.
    return cents === toCents(fields.money) ? cents : '房价已经变了，请重新预订'
  },
  onPaid(fields, me, cents) {
    const getField = (name: string) => fields[`garden_${name}`] ?? ''
    const booking = {
      name: getField('name'),
      mobile: getField('phone'),
      people_num: getField('people_num'),
      remarks: getField('remarks'),
      arrive_time: getField('arrive_time'),
      expect_time: getField('expect_time'),
    }
    return addOrder(me.id, {
      order_type: OrderKind.homestay,
      status: OrderState.sent,
      cents,
      shopId: Number(fields.merchant_id),
      address_id: 0,
      school_data: JSON.stringify(booking),
    })
  },
})

/** Request handlers for homestays in the villages. */
export const homestayArea: Area = {
  rural: {
    getTypeList: () => ok(homestayTypes),
    getGardenList({ page, type_id, name, order }) {
      // A missing or zero type ID is falsy and turns the type filter off.
      const typeId = Number(type_id)
      const matches = homestays.filter(
        (homestay) => (!typeId || homestay.type_id === typeId) && homestay.garden_title.includes(String(name ?? '')),
      )
      const sorted =
        order === 'total_fee asc'
          ? matches.toSorted((a, b) => a.total_fee - b.total_fee)
          : matches.toSorted((a, b) => b.id - a.id)
      return ok(paginate(sorted, page))
    },
    getGardenDetail({ garden_id }) {
      const homestay = homestays.find(({ id }) => id === Number(garden_id))
      return homestay ? ok([homestay]) : refuse('没有找到这家民宿')
    },
  },
}
