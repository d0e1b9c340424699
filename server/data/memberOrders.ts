import type { MemberOrder } from '../../src/areas/city/memberShop/orders.ts'
import { toCents, toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import { hoursAgo, nowInSeconds, table } from '../tables.ts'
import { goodsById, shopMembers, site, type Member } from './memberShop.ts'

export const [placed, picked, underWay, finished, returned, unpaid] = [1, 2, 3, 4, 5, 6]
export interface Order extends MemberOrder {
  id: number
  person: number
  status: number
  type: number
  /** What its points didn't cover, in cents, and what they did. */
  short: number
  points: number
  placedAt: number
  speed: { title: string; time: string; content: string }[]
}

export const step = (title: string, content: string, time = nowInSeconds()) => ({
  title,
  content,
  time: formatTime(time),
})
const linesOf = (wanted: readonly { id?: unknown; num?: unknown }[]) =>
  wanted.map(({ id, num }) => {
    const one = goodsById(id)!
    const cents = toCents(one.retailprice) * Number(num)
    return {
      cents,
      good_thumb: one.thumb ?? '',
      good_FullName: one.FullName,
      good_retailprice: one.retailprice,
      UnitName: one.UnitName,
      good_num: Number(num),
      good_allMoney: toYuan(cents),
    }
  })

export function newOrder(
  me: Member,
  id: number,
  type: number,
  wanted: { id: number; num: number }[],
  placedAt: number,
): Order {
  const lines = linesOf(wanted)
  const fee = type === 2 ? toCents(site.psMoney) : 0
  const cents = lines.reduce((sum, line) => sum + line.cents, fee)
  return {
    id,
    type,
    placedAt,
    person: me.person,
    status: placed,
    short: 0,
    points: cents,
    order_no: `GH20261223${String(id).slice(-4)}`,
    pick_up_code: `${(id * 7919) % 900_000}`.padStart(6, '1'),
    price: toYuan(cents),
    send_money: toYuan(fee),
    psMoney: toYuan(fee),
    goods: lines.map(({ cents: _cents, ...line }) => line),
    speed: [step('已下单', '等待拣货', placedAt)],
    user_address: me.address,
    create_time: formatTime(placedAt),
  }
}

const steps = [
  ['已下单', '等待拣货'],
  ['拣货成功', '货已备好'],
  ['配送中', '配送员已出发'],
] as const

/** Beyond the numbers of all other orders, which are paid by the same road. */
const firstId = 8_400_001
export const memberOrders = table('memberOrders', (): Order[] => {
  const [xiaoman, dehai] = shopMembers as [Member, Member]
  const past = (
    me: Member,
    type: number,
    status: number,
    hours: number,
    wanted: [id: number, num: number][],
    at: number,
  ): Order => ({
    ...newOrder(
      me,
      firstId + at,
      type,
      wanted.map(([id, num]) => ({ id, num })),
      hoursAgo(hours),
    ),
    status,
    speed: steps
      .slice(0, { [placed]: 1, [picked]: 2, [underWay]: 3 }[status] ?? 2)
      .map(([title, words], index) => step(title, words, hoursAgo(hours - index))),
  })
  return [
    past(xiaoman, 2, picked, 3, [[1, 1]], 0),
    past(
      dehai,
      1,
      placed,
      5,
      [
        [6, 1],
        [7, 4],
        [12, 1],
      ],
      1,
    ),
    past(dehai, 1, picked, 28, [[3, 1]], 2),
    past(xiaoman, 2, underWay, 30, [[11, 1]], 3),
    past(
      xiaoman,
      1,
      finished,
      24 * 9,
      [
        [5, 1],
        [13, 2],
      ],
      4,
    ),
    past(xiaoman, 1, returned, 24 * 20, [[10, 1]], 5),
  ]
})
