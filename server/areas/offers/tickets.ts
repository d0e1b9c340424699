import type { Ticket, TicketPackage, TicketPart } from '../../../src/areas/offers/tickets/tickets.ts'
import { toCents } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../../tables.ts'
import { registerOrderKind } from '../../pay.ts'
import { getPicturePath, type Tint } from '../../pictures/paths.ts'
import { addOrder } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'

const checker = 104
const pageSize = 15

type Single = [title: string, drawing: string, tint: Tint, yuan: number, old: number, merchant: number, about: string]
const singles: Single[] = [
  ['青禾古城墙门票', 'castle', 'sand', 30, 40, 36948, '南门进，北门出，走一圈一个小时。'],
  ['梅花谷赏梅票', 'cherry-blossom', 'pink', 25, 35, 17, '腊梅正开，早上人少，香气最浓。'],
  ['桑溪温泉票', 'water-wave', 'teal', 88, 128, 16, '带毛巾和拖鞋，泡两个小时正好。'],
  ['河边摩天轮', 'ferris-wheel', 'violet', 20, 25, 36948, '一圈十二分钟，傍晚看得见整条青禾河。'],
  ['南坡草莓采摘票', 'strawberry', 'red', 39, 49, 17, '现摘现吃，带走的另称。'],
  ['牛场亲子票', 'cow-face', 'green', 45, 60, 13, '喂小牛、挤牛奶，一位大人带一个孩子。'],
  ['人民影院电影票', 'clapper-board', 'blue', 28, 40, 36948, '普通场次都能用，开场前十分钟取座。'],
  ['河滩露营票', 'camping', 'green', 60, 80, 16, '有水有电，帐篷自带，下午三点后进场。'],
  ['索道单程票', 'aerial-tramway', 'blue', 35, 45, 36948, '从梅花谷到南坡顶，六分钟。'],
  ['水库游船票', 'sailboat', 'teal', 40, 50, 16, '每小时一班，起风停航，票还能用。'],
  ['钓鱼一日票', 'fishing-pole', 'sand', 50, 60, 16, '一人一竿，钓上来的鱼按斤带走。'],
  ['马戏团周末场', 'circus-tent', 'amber', 58, 80, 36948, '周六周日下午两点，演一个半小时。'],
  ['旋转木马', 'carousel-horse', 'pink', 10, 15, 36948, '一米二以下由大人陪。'],
  ['骑马半小时', 'horse', 'amber', 68, 90, 13, '有教练牵着，头盔免费。'],
  ['川剧夜场票', 'performing-arts', 'red', 48, 68, 36948, '老茶馆里听戏，送一碗盖碗茶。'],
  ['滑雪场两小时票', 'skis', 'blue', 98, 138, 36948, '含雪板雪鞋，雪服另租。'],
]

const offer = (title: string, drawing: string, tint: Tint, yuan: number, old: number, merchant_id: number) => ({
  merchant_id,
  title,
  img: getPicturePath(drawing, tint),
  price: yuan.toFixed(2),
  original_price: old.toFixed(2),
})

/** A combination of some of the tickets above, each of which is used by itself. */
const combination = (title: string, drawing: string, tint: Tint, yuan: number, holds: number[]) => {
  const parts = holds.map((at) => singles[at]!)
  const old = parts.reduce((sum, [, , , price]) => sum + price, 0)
  return {
    ...offer(title, drawing, tint, yuan, old, 36948),
    type: 2,
    set_detail: JSON.stringify(parts.map(([title, , , price]) => ({ title, price: price.toFixed(2) }))),
    detail: `<p>${parts.map(([title]) => title).join('、')}，一票全包。</p><p>每样用一次，哪天去都行。</p>`,
    holds,
  }
}

type Offered = TicketPackage & { id: number; sale: number; holds: number[] }

const packages = table('ticketPackages', (): Offered[] =>
  [
    combination('古城一日套票', 'admission-tickets', 'red', 75, [0, 3, 14]),
    combination('亲子周末套票', 'ferris-wheel', 'amber', 88, [5, 12, 4]),
    ...singles.map(([title, drawing, tint, yuan, old, merchant, about]) => ({
      ...offer(title, drawing, tint, yuan, old, merchant),
      type: 1,
      set_detail: '',
      detail: `<p>${about}</p><p>买后三十天内有效，在门口出示二维码。</p>`,
      holds: [],
    })),
  ].map((one, index) => ({ id: index + 1, status: 1, sale: 512 - 27 * index, ...one })),
)

type Bought = Ticket & { id: number; code: string; user_id: number; ticketing: TicketPackage; parts: TicketPart[] }

function ticket(id: number, user_id: number, packageId: number, time: number, used: number[] = []): Bought {
  const { holds, ...ticketing } = packages.find((one) => one.id === packageId)!
  return {
    id,
    user_id,
    create_time: formatTime(time),
    status: !holds.length && used.length ? 3 : 2,
    code: `QHP${(id * 7_368_787) % 10_000_000}`,
    ticketing,
    parts: holds.map((at, index) => {
      const { merchant_id, ...part } = offer(...(singles[at]!.slice(0, 6) as Parameters<typeof offer>))
      return { id: 10 * id + index, ...part, status: used.includes(index) ? 2 : 1 }
    }),
  }
}

const tickets = table('tickets', () => [
  ticket(3, 101, 1, hoursAgo(20), [0]),
  ticket(2, 101, 9, hoursAgo(44)),
  ticket(1, 101, 5, hoursAgo(190), [0]),
])

const writeOffs = table('ticketWriteOffs', () =>
  Array.from({ length: 40 }, (_, index) => ({
    id: 40 - index,
    title: singles[(index * 5) % singles.length]![0],
    use_time: hoursAgo(3 + 21 * index),
    admin_name: '赵大勇',
  })),
)

const shown = ({ parts, user_id, ...rest }: Bought) => ({
  ...rest,
  ticketing_data: parts.length ? JSON.stringify(parts) : '',
})
const checksTickets = (me: Person) => me.id === checker
const notChecker = () => refuse('您不是票务管理员')

registerOrderKind(OrderKind.ticket, {
  price: ({ ticketing_id }) =>
    toCents(packages.find(({ id }) => id === Number(ticketing_id))?.price) || '没有找到这张票',
  paid({ ticketing_id }, me, cents) {
    const sold = packages.find(({ id }) => id === Number(ticketing_id))!
    sold.sale++
    tickets.unshift(ticket(nextId(tickets), me.id, sold.id, nowInSeconds()))
    return addOrder(me.id, {
      order_type: OrderKind.ticket,
      cents,
      status: OrderState.done,
      shopId: Number(sold.merchant_id),
    })
  },
})

/** Tickets for what there is to see in town, and those who check them. */
export const ticketArea: Area = {
  ticket: {
    set_meal_list: ({ title, type, page }) => {
      const found = packages.filter(
        (one) => one.title!.includes(String(title ?? '').trim()) && (!Number(type) || one.type === Number(type)),
      )
      return ok(paginate(found, page, pageSize))
    },
    getDetail: ({ id }) => {
      const found = packages.find((one) => one.id === Number(id))
      return found ? ok(found) : refuse('没有找到这张票')
    },
    MyTicketing: requireLogin((_fields, { me }) => ok(tickets.filter((one) => one.user_id === me.id).map(shown))),
    getMyDetail: requireLogin(({ id }, { me }) => {
      const found = tickets.find((one) => one.id === Number(id))
      return found && (found.user_id === me.id || checksTickets(me)) ? ok(shown(found)) : refuse('没有找到这张票')
    }),
    is_admin: requireLogin((_fields, { me }) => (checksTickets(me) ? ok(null) : notChecker())),
    admin_ticketing: requireLogin(({ time, page }, { me }) => {
      if (!checksTickets(me)) return notChecker()
      // The app names the last day by its first second.
      const [from = 0, lastDay = 0] = String(time).split(',').map(Number)
      const found = writeOffs.filter(({ use_time }) => use_time >= from && use_time < lastDay + 86_400)
      return ok({
        result: paginate(found, page, pageSize).map(({ title, use_time, admin_name }) => ({
          ticketing: { title },
          use_time,
          write_data: JSON.stringify({ admin_name }),
        })),
      })
    }),
    Write_off: requireLogin(({ code, ticketing_id }, { me }) => {
      if (!checksTickets(me)) return notChecker()
      const found = tickets.find((one) => one.code === code)
      const part = found?.parts.find(({ id }) => id === Number(ticketing_id))
      if (!found || (found.parts.length && !part)) return refuse('没有找到这张票')
      if (part ? part.status !== 1 : found.status !== 2) return refuse('这张票已经用过了')
      if (part) part.status = 2
      else found.status = 3
      writeOffs.unshift({
        id: nextId(writeOffs),
        title: String((part ?? found.ticketing).title),
        use_time: nowInSeconds(),
        admin_name: String(me.record.user_nickname),
      })
      return ok(null, '核销成功')
    }),
  },
}
