import { toCents } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import {
  cancelled,
  done,
  paid,
  sent,
  unpaid,
  type BeefLine,
  type BeefOrder,
} from '../../../src/areas/farm/beefOrders/beefOrder.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { hoursAgo, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'
import { beefOrderKind, registerOrderKind, getPaymentMethodName } from '../../pay.ts'
import { getPicturePath } from '../../pictures/paths.ts'
import { animals } from '../../data/farm.ts'
import type { Person } from '../../data/people.ts'

interface Beef extends BeefOrder {
  id: number
  user_id: number
  status: number
  /** When it is sent, in Unix seconds. */
  sent_at?: number
  review?: { stars: number; content: string }
}

const farm = 13
/** How long the farm takes to send it, in seconds. */
const packing = 5

const cut = (good_name: string, picture: string, price: string, good_num: number, more: BeefLine = {}): BeefLine => ({
  good_name,
  good_img: getPicturePath(picture, 'red'),
  price,
  good_num,
  specification_id: '',
  ...more,
})
const shank = cut('牛腱子 500克', 'cut-of-meat', '46.00', 2)
const brisket = cut('牛腩 1公斤', 'meat-on-bone', '72.00', 1)
const steak = cut('雪花牛排', 'cut-of-meat', '128.00', 3, { specification_id: { price: '128.00' } })
const half = cut('半头牛，分割好', 'cow', '5000.00', 1)

const sending = (id: number) => ({
  wuliu_num: `SF26${String(id).padStart(8, '0')}`,
  xinpian_num: animals.find(({ toInfo }) => toInfo)?.xinpian_num ?? '',
})

function beef(id: number, status: number, hours: number, order_price: string, lines: BeefLine[], more = {}): Beef {
  const isPaid = [paid, sent, done].some((one) => one === status)
  return {
    id,
    status,
    order_price,
    user_id: 101,
    order_type: OrderKind.beef,
    order_detail: lines,
    order_number: `NR2612${id}`,
    create_at: formatHoursAgo(hours),
    merinfo: { merchant_abbreviation_name: '吴家牛场' },
    third_coupon_info: null,
    pay_time: isPaid ? formatHoursAgo(hours - 0.2) : '',
    order_pay_way: isPaid ? '微信' : '',
    ...(status === sent || status === done ? sending(id) : { wuliu_num: '', xinpian_num: '' }),
    ...more,
  }
}

const orders = table('beefOrders', (): Beef[] => [
  beef(880101, unpaid, 2, '164.00', [shank, brisket]),
  beef(880102, unpaid, 5, '5000.00', [half]),
  beef(880103, paid, 20, '384.00', [steak], { sent_at: hoursAgo(-48) }),
  beef(880104, sent, 50, '92.00', [shank], { third_coupon_info: { id: 66120418, coupon_money: '50.00' } }),
  beef(880105, done, 300, '72.00', [brisket]),
  beef(880106, cancelled, 420, '128.00', [{ ...steak, good_num: 1 }]),
])

const inTab = [[], [unpaid], [paid, sent], [done], [cancelled]] as number[][]

/** As they stand now: what is paid is sent soon. */
function upToDate() {
  for (const one of orders) {
    if (one.status === paid && (one.sent_at ?? 0) <= nowInSeconds())
      Object.assign(one, { status: sent, ...sending(one.id) })
  }
  return orders
}
const ownOrder = (id: unknown, me: Person) => upToDate().find((one) => one.id === Number(id) && one.user_id === me.id)
const seen = ({ user_id, sent_at, review, ...told }: Beef): BeefOrder => told

registerOrderKind(beefOrderKind, {
  price({ orderid }, me) {
    const order = ownOrder(orderid, me)
    return order?.status === unpaid ? toCents(order.order_price) : '订单不用付款'
  },
  paid(fields, me) {
    const order = ownOrder(fields.orderid, me)!
    const payment = { pay_time: formatTime(nowInSeconds()), order_pay_way: getPaymentMethodName({ fields }) }
    Object.assign(order, { status: paid, sent_at: nowInSeconds() + packing, ...payment })
    return order.id
  },
  shop: () => farm,
})

const missing = '没有找到订单'

/** Beef that people have ordered from the farm. */
export const beefOrderArea: Area = {
  cattel: {
    niuRouOrder: requireLogin(({ page, type }, { me }) => {
      const states = inTab[Number(type)] ?? []
      const own = upToDate().filter((one) => one.user_id === me.id && (!Number(type) || states.includes(one.status)))
      return ok(paginate(own, page).map(seen))
    }),
    orderDetail: requireLogin(({ id }, { me }) => {
      const order = ownOrder(id, me)
      return order ? ok(seen(order)) : refuse(missing)
    }),
    changeStatus: requireLogin((fields, { me }) => {
      const order = ownOrder(fields.id, me)
      const status = Number(fields.status)
      if (!order) return refuse(missing)
      const before = { [cancelled]: unpaid, [done]: sent }[status]
      if (order.status !== before) return refuse('订单状态已经变了，请刷新')
      order.status = status
      return ok()
    }),
    discuss: requireLogin(({ id, content, discuss_start }, { me }) => {
      const order = ownOrder(id, me)
      const stars = Number(discuss_start)
      if (order?.status !== done) return refuse('这个订单不能评价')
      if (order.review) return refuse('已经评价过了')
      if (!(stars >= 1 && stars <= 5) || !content) return refuse('请写下评价')
      order.review = { stars, content: String(content) }
      return ok(null, '评价成功')
    }),
  },
}
