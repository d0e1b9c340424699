import { toCents } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, paginate, refuse, type Area, type Fields } from '../../area.ts'
import { nowInSeconds } from '../../tables.ts'
import { registerOrderKind } from '../../pay.ts'
import { homestays, homestayTypes } from '../../data/homestays.ts'
import { addOrder } from '../../data/orders.ts'

/** A booking names its merchant and the kind of room. */
const bookedHome = ({ merchant_id, garden_type_name }: Fields) =>
  homestays.find((one) => one.merchant.id === Number(merchant_id) && one.type_name === garden_type_name)

function nightsOf({ garden_arrive_time }: Fields) {
  const [first, last] = String(garden_arrive_time)
    .split('至')
    .map((day) => Date.parse(`${day}T00:00:00Z`))
  return (last! - first!) / 86_400_000
}

registerOrderKind(OrderKind.homestay, {
  price(fields) {
    const home = bookedHome(fields)
    const nights = nightsOf(fields)
    const isPast = String(fields.garden_arrive_time) < formatTime(nowInSeconds(), 'YYYY-MM-DD')
    if (!home || !(nights > 0) || isPast) return '请重新选择入住时间'
    const cents = toCents(home.total_fee) * nights
    return cents === toCents(fields.money) ? cents : '房价已经变了，请重新预订'
  },
  paid(fields, me, cents) {
    const of = (name: string) => fields[`garden_${name}`] ?? ''
    const school_data = JSON.stringify({
      name: of('name'),
      mobile: of('phone'),
      people_num: of('people_num'),
      remarks: of('remarks'),
      arrive_time: of('arrive_time'),
      expect_time: of('expect_time'),
    })
    // The host's page of an order shows no more of a stay than this.
    const order_message = [`${of('arrive_time')}，${of('people_num')}人`, of('name'), of('phone'), of('remarks')]
      .filter(Boolean)
      .join('，')
    return addOrder(me.id, {
      order_type: OrderKind.homestay,
      status: OrderState.sent,
      cents,
      shopId: Number(fields.merchant_id),
      address_id: 0,
      school_data,
      order_message,
    })
  },
})

/** Homestays in the villages. */
export const homestayArea: Area = {
  rural: {
    getTypeList: () => ok(homestayTypes),
    getGardenList({ page, type_id, name, order }) {
      const found = homestays.filter(
        (one) => (!Number(type_id) || one.type_id === Number(type_id)) && one.garden_title.includes(String(name ?? '')),
      )
      const cheapest = order === 'total_fee asc'
      return ok(
        paginate(
          found.toSorted((one, other) => (cheapest ? one.total_fee - other.total_fee : other.id - one.id)),
          page,
        ),
      )
    },
    getGardenDetail({ garden_id }) {
      const one = homestays.find(({ id }) => id === Number(garden_id))
      return one ? ok([one]) : refuse('没有找到这家民宿')
    },
  },
}
