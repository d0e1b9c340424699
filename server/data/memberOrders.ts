import type { MemberOrder } from '../../src/areas/city/memberShop/orders.ts'
import { toCents, toYuan } from '../../src/common/money.ts'
import { formatTime } from '../../src/common/time.ts'
import { hoursAgo, nowInSeconds, table } from '../tables.ts'
import { findMemberShopProduct, shopMembers, memberShopSettings, type Member } from './memberShop.ts'

/** Order statuses of the trade union's member shop. */
export const [placed, picked, underWay, finished, returned, unpaid] = [1, 2, 3, 4, 5, 6]

/** An order from the trade union's member shop. Members pay with points, and with money if they have too few points. */
export interface StoredMemberOrder extends MemberOrder {
  id: number
  /** ID of the member who placed the order. */
  person: number
  status: number
  /** 1 if the member collects the order, 2 if it is delivered. */
  type: number
  /** The part of the price that the member's points don't cover, in cents. */
  short: number
  /** The part of the price that is paid with points, in cents. */
  points: number
  placedAt: number
  /** The order's progress, which the order page shows as a timeline. */
  speed: { title: string; time: string; content: string }[]
}

/** Creates an entry for the timeline that shows an order's progress. */
export const createProgressEntry = (title: string, content: string, time = nowInSeconds()) => ({
  title,
  content,
  time: formatTime(time),
})

interface RequestedProduct {
  id: number
  /** Quantity. */
  num: number
}

function createMemberShopOrderLine({ id, num }: RequestedProduct) {
  const product = findMemberShopProduct(id)!
  const quantity = Number(num)
  const cents = toCents(product.retailprice) * quantity
  return {
    cents,
    good_thumb: product.thumb ?? '',
    good_FullName: product.FullName,
    good_retailprice: product.retailprice,
    UnitName: product.UnitName,
    good_num: quantity,
    good_allMoney: toYuan(cents),
  }
}

/** Creates an order that is paid with points only. If the member has too few points, the caller adjusts the amounts. */
export function createMemberShopOrder(
  member: Member,
  id: number,
  deliveryType: number,
  requestedProducts: RequestedProduct[],
  placedAt: number,
): StoredMemberOrder {
  const lines = requestedProducts.map(createMemberShopOrderLine)
  const isDelivered = deliveryType === 2
  const deliveryFee = isDelivered ? toCents(memberShopSettings.psMoney) : 0
  const totalCents = lines.reduce((sum, line) => sum + line.cents, deliveryFee)
  return {
    id,
    type: deliveryType,
    placedAt,
    person: member.person,
    status: placed,
    short: 0,
    points: totalCents,
    order_no: `GH2612${id}`,
    // Six digits that differ from order to order.
    pick_up_code: `${(id * 7919) % 900_000}`.padStart(6, '1'),
    price: toYuan(totalCents),
    send_money: toYuan(deliveryFee),
    psMoney: toYuan(deliveryFee),
    goods: lines.map(({ cents: _cents, ...line }) => line),
    speed: [createProgressEntry('已下单', '等待拣货', placedAt)],
    user_address: member.address,
    create_time: formatTime(placedAt),
  }
}

const deliverySteps = [
  ['已下单', '等待拣货'],
  ['拣货成功', '货已备好'],
  ['配送中', '配送员已出发'],
] as const

/** Number of timeline entries of a sample order, by status. Orders with any other status have two entries. */
const stepCounts: Record<number, number> = { [placed]: 1, [picked]: 2, [underWay]: 3 }

/** First ID for member shop orders. All orders are paid through the same API, so their IDs must not overlap. */
const firstId = 8_400_001

export const memberOrders = table('memberOrders', (): StoredMemberOrder[] => {
  const [xiaoman, dehai] = shopMembers as [Member, Member]
  let nextId = firstId
  function createSampleOrder(
    member: Member,
    type: number,
    status: number,
    hoursSinceOrder: number,
    requestedProducts: RequestedProduct[],
  ): StoredMemberOrder {
    const order = createMemberShopOrder(member, nextId++, type, requestedProducts, hoursAgo(hoursSinceOrder))
    const steps = deliverySteps.slice(0, stepCounts[status] ?? 2)
    // Put one hour between the entries.
    const speed = steps.map(([title, content], index) =>
      createProgressEntry(title, content, hoursAgo(hoursSinceOrder - index)),
    )
    return { ...order, status, speed }
  }
  return [
    createSampleOrder(xiaoman, 2, picked, 3, [{ id: 1, num: 1 }]),
    createSampleOrder(dehai, 1, placed, 5, [
      { id: 6, num: 1 },
      { id: 7, num: 4 },
      { id: 12, num: 1 },
    ]),
    createSampleOrder(dehai, 1, picked, 28, [{ id: 3, num: 1 }]),
    createSampleOrder(xiaoman, 2, underWay, 30, [{ id: 11, num: 1 }]),
    createSampleOrder(xiaoman, 1, finished, 24 * 9, [
      { id: 5, num: 1 },
      { id: 13, num: 2 },
    ]),
    createSampleOrder(xiaoman, 1, returned, 24 * 20, [{ id: 10, num: 1 }]),
  ]
})
