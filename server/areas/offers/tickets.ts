/*
 * Sells tickets to attractions and lets an inspector redeem them at the entrance. Sample offers
 * are built from `singleTickets`, some of them bundled into combination tickets. A payment reaches
 * `onPaid`, which turns the offer into a stored ticket with its own code. `Write_off` finds the
 * ticket by that code, marks it or one of its included tickets as used, and records this in
 * `redeemedTickets`, where `admin_ticketing` reads it.
 */
import type { IncludedTicket, Ticket, TicketOffer } from '../../../src/areas/offers/tickets/tickets.ts'
import { toCents } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, paginate, refuse, requireLogin, type Area } from '../../area.ts'
import { addOrder } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { platformShopId } from '../../data/shops.ts'
import { registerOrderKind } from '../../pay.ts'
import { getPicturePath, type Tint } from '../../pictures/paths.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../../tables.ts'

/** Id of the sample user who checks tickets at the entrance. */
const inspectorId = 104
const pageSize = 15

const offerType = { singleTicket: 1, combinationTicket: 2 }
/**
 * These codes differ from those for included tickets: 2 means unused here but used there, so never
 * compare one kind with the other.
 */
const ticketStatus = { unused: 2, used: 3 }
/** Tickets within a combination ticket have their own status codes. */
const includedTicketStatus = { unused: 1, used: 2 }

type SingleTicket = [
  title: string,
  drawing: string,
  tint: Tint,
  price: number,
  originalPrice: number,
  merchantId: number,
  description: string,
]
/**
 * The order matters. Combination tickets refer to these rows by position, and offer ids follow
 * from it too, so add new tickets at the end.
 */
const singleTickets: SingleTicket[] = [
  ['青禾古城墙门票', 'castle', 'sand', 30, 40, platformShopId, '南门进，北门出，走一圈一个小时。'],
  ['梅花谷赏梅票', 'cherry-blossom', 'pink', 25, 35, 17, '腊梅正开，早上人少，香气最浓。'],
  ['桑溪温泉票', 'water-wave', 'teal', 88, 128, 16, '带毛巾和拖鞋，泡两个小时正好。'],
  ['河边摩天轮', 'ferris-wheel', 'violet', 20, 25, platformShopId, '一圈十二分钟，傍晚看得见整条青禾河。'],
  ['南坡草莓采摘票', 'strawberry', 'red', 39, 49, 17, '现摘现吃，带走的另称。'],
  ['牛场亲子票', 'cow-face', 'green', 45, 60, 13, '喂小牛、挤牛奶，一位大人带一个孩子。'],
  ['人民影院电影票', 'clapper-board', 'blue', 28, 40, platformShopId, '普通场次都能用，开场前十分钟取座。'],
  ['河滩露营票', 'camping', 'green', 60, 80, 16, '有水有电，帐篷自带，下午三点后进场。'],
  ['索道单程票', 'aerial-tramway', 'blue', 35, 45, platformShopId, '从梅花谷到南坡顶，六分钟。'],
  ['水库游船票', 'sailboat', 'teal', 40, 50, 16, '每小时一班，起风停航，票还能用。'],
  ['钓鱼一日票', 'fishing-pole', 'sand', 50, 60, 16, '一人一竿，钓上来的鱼按斤带走。'],
  ['马戏团周末场', 'circus-tent', 'amber', 58, 80, platformShopId, '周六周日下午两点，演一个半小时。'],
  ['旋转木马', 'carousel-horse', 'pink', 10, 15, platformShopId, '一米二以下由大人陪。'],
  ['骑马半小时', 'horse', 'amber', 68, 90, 13, '有教练牵着，头盔免费。'],
  ['川剧夜场票', 'performing-arts', 'red', 48, 68, platformShopId, '老茶馆里听戏，送一碗盖碗茶。'],
  ['滑雪场两小时票', 'skis', 'blue', 98, 138, platformShopId, '含雪板雪鞋，雪服另租。'],
]

/**
 * Prices become text with two decimals, so 30 is stored as `30.00`. Code that calculates with them
 * must convert them back.
 */
const createSampleTicketSummary = (
  title: string,
  drawing: string,
  tint: Tint,
  price: number,
  originalPrice: number,
  merchant_id: number,
) => ({
  merchant_id,
  title,
  img: getPicturePath(drawing, tint),
  price: price.toFixed(2),
  original_price: originalPrice.toFixed(2),
})

/**
 * An empty `includedIndexes` is what marks an offer as a single ticket when a user's ticket is
 * created.
 */
const singleTicketOffers = singleTickets.map(
  ([title, drawing, tint, price, originalPrice, merchantId, description]) => ({
    ...createSampleTicketSummary(title, drawing, tint, price, originalPrice, merchantId),
    type: offerType.singleTicket,
    set_detail: '',
    detail: `<p>${description}</p><p>买后三十天内有效，在门口出示二维码。</p>`,
    includedIndexes: [],
  }),
)

/** Creates a sample combination ticket for sale. `includedIndexes` are positions in `singleTicketOffers`. */
function createSampleCombinationTicket(
  title: string,
  drawing: string,
  tint: Tint,
  price: number,
  includedIndexes: number[],
) {
  const includedTickets = includedIndexes.map((index) => singleTicketOffers[index]!)
  // The crossed-out price is the sum of the single tickets' current prices, not of their original
  // ones. For positions 0, 3 and 14 that is 30 + 20 + 48 = 98, against a package price of 75.
  const originalPrice = includedTickets.reduce((sum, ticket) => sum + Number(ticket.price), 0)
  return {
    ...createSampleTicketSummary(title, drawing, tint, price, originalPrice, platformShopId),
    type: offerType.combinationTicket,
    set_detail: JSON.stringify(includedTickets.map((ticket) => ({ title: ticket.title, price: ticket.price }))),
    detail: `<p>${includedTickets.map((ticket) => ticket.title).join('、')}，一票全包。</p><p>每样用一次，哪天去都行。</p>`,
    includedIndexes,
  }
}

/**
 * `includedIndexes` stays with the offer, so that a purchase can build the included tickets from
 * it.
 */
type StoredOffer = TicketOffer & { id: number; sale: number; includedIndexes: number[] }

/**
 * The two combination tickets get ids 1 and 2, so the single ticket at position n gets id n + 3.
 * The sales figures fall by 27 per offer, from 512 to 53 for the last of the 18.
 */
const offers = table('ticketPackages', (): StoredOffer[] =>
  [
    createSampleCombinationTicket('古城一日套票', 'admission-tickets', 'red', 75, [0, 3, 14]),
    createSampleCombinationTicket('亲子周末套票', 'ferris-wheel', 'amber', 98, [5, 12, 12, 4]),
    ...singleTicketOffers,
  ].map((offer, index) => ({ id: index + 1, status: 1, sale: 512 - 27 * index, ...offer })),
)
/**
 * Returns the live row, so the sale counter that `onPaid` raises is stored.
 */
export const findTicketOffer = (id: unknown) => offers.find((offer) => offer.id === Number(id))

interface StoredTicket extends Ticket {
  id: number
  code: string
  user_id: number
  ticketing: TicketOffer
  /** Tickets within a combination ticket. Empty for a single ticket. */
  includedTickets: IncludedTicket[]
}

/**
 * Creates a ticket that a user has bought. `usedIndexes` are the positions of the used tickets within a combination
 * ticket. For a used single ticket, pass `[0]`.
 */
function createUserTicket(
  id: number,
  user_id: number,
  offerId: number,
  purchaseTime: number,
  usedIndexes: number[] = [],
): StoredTicket {
  // The ticket gets its own copy of the offer, so later sales do not change the `sale` value
  // inside it.
  const { includedIndexes, ...ticketing } = findTicketOffer(offerId)!
  const isSingleTicket = includedIndexes.length === 0
  // Applies to single tickets alone. A combination ticket starts as `unused` even if some
  // positions are used, because their use is recorded in `includedTickets`.
  const isUsed = isSingleTicket && usedIndexes.length > 0
  // The code for id 3 is `QHP22106361`. `Write_off` finds tickets by this code, so it must stay
  // the same once a customer has it.
  return {
    id,
    user_id,
    create_time: formatTime(purchaseTime),
    status: isUsed ? ticketStatus.used : ticketStatus.unused,
    // Derive a unique, random-looking number from the id.
    code: `QHP${(id * 7_368_787) % 100_000_000}`,
    ticketing,
    includedTickets: includedIndexes.map((offerIndex, position) => {
      const { title, img, price, original_price } = singleTicketOffers[offerIndex]!
      // If a package includes the same ticket twice, both have the same id.
      const includedTicketId = offers.find((offer) => offer.title === title)!.id
      // Compares positions, not ids, because a package with the same ticket twice may have just
      // one of the two used.
      const status = usedIndexes.includes(position) ? includedTicketStatus.used : includedTicketStatus.unused
      return { id: includedTicketId, title, img, price, original_price, status }
    }),
  }
}

/**
 * Newest first. Ticket 3 is a combination ticket whose first part is used, ticket 2 is an unused
 * cinema ticket, and ticket 1 is a used hot spring ticket.
 */
export const tickets = table('tickets', () => [
  createUserTicket(3, 101, 1, hoursAgo(20), [0]),
  createUserTicket(2, 101, 9, hoursAgo(44)),
  createUserTicket(1, 101, 5, hoursAgo(190), [0]),
])

/** Tickets that inspectors have redeemed, newest first. */
const redeemedTickets = table('ticketWriteOffs', () =>
  Array.from({ length: 40 }, (_, index) => ({
    id: 40 - index,
    title: singleTicketOffers[(index * 5) % singleTicketOffers.length]!.title,
    use_time: hoursAgo(3 + 21 * index),
    admin_name: '赵大勇',
  })),
)

/** Converts a stored ticket to the record that the API returns, with the included tickets as a JSON string. */
const toTicketRecord = ({ includedTickets, user_id, ...ticket }: StoredTicket) => ({
  ...ticket,
  ticketing_data: includedTickets.length ? JSON.stringify(includedTickets) : '',
})
const isTicketInspector = (user: Person) => user.id === inspectorId
const refuseNonInspector = () => refuse('您不是票务管理员')

// `getPriceOrError` gives the price in cents, or a message if that price is missing or 0. `onPaid`
// relies on this check, since it looks up the same offer without testing the result.
registerOrderKind(OrderKind.ticket, {
  getPriceOrError: ({ ticketing_id }) => toCents(findTicketOffer(ticketing_id)?.price) || '没有找到这张票',
  onPaid({ ticketing_id }, me, cents) {
    const offer = findTicketOffer(ticketing_id)!
    offer.sale++
    // Added at the front, so `MyTicketing` shows the newest ticket first without sorting.
    tickets.unshift(createUserTicket(nextId(), me.id, offer.id, nowInSeconds()))
    // The order is done as soon as it is paid. Whether the ticket has been used is tracked on the
    // ticket itself.
    return addOrder(me.id, {
      order_type: OrderKind.ticket,
      cents,
      status: OrderState.done,
      shopId: Number(offer.merchant_id),
    })
  },
})

/** Handles requests from customers who buy tickets, and from inspectors who check them. */
export const ticketArea: Area = {
  ticket: {
    set_meal_list: ({ title, type, page }) => {
      const keyword = String(title ?? '').trim()
      const matches = offers.filter((offer) => {
        // A missing type or 0 means all types, because both `NaN` and 0 are falsy.
        const hasRequestedType = !Number(type) || offer.type === Number(type)
        return hasRequestedType && offer.title!.includes(keyword)
      })
      return ok(paginate(matches, page, pageSize))
    },
    getDetail: ({ id }) => {
      const offer = findTicketOffer(id)
      return offer ? ok(offer) : refuse('没有找到这张票')
    },
    MyTicketing: requireLogin((_fields, { me }) =>
      ok(tickets.filter((ticket) => ticket.user_id === me.id).map(toTicketRecord)),
    ),
    getMyDetail: requireLogin(({ id }, { me }) => {
      const ticket = tickets.find((row) => row.id === Number(id))
      // Inspectors may open any ticket, since they have to look at the tickets of customers.
      const canSeeTicket = ticket && (ticket.user_id === me.id || isTicketInspector(me))
      return canSeeTicket ? ok(toTicketRecord(ticket)) : refuse('没有找到这张票')
    }),
    is_admin: requireLogin((_fields, { me }) => (isTicketInspector(me) ? ok(null) : refuseNonInspector())),
    admin_ticketing: requireLogin(({ time, page }, { me }) => {
      if (!isTicketInspector(me)) return refuseNonInspector()
      // The time range ends at the start of its last day, but the reply must include tickets redeemed during that day.
      const [start = 0, startOfLastDay = 0] = String(time).split(',').map(Number)
      // The end itself is excluded. If both values are the same midnight, the range covers that
      // one day. A missing `time` becomes `NaN`, which matches nothing.
      const end = startOfLastDay + 86_400
      const matches = redeemedTickets.filter(({ use_time }) => use_time >= start && use_time < end)
      return ok({
        result: paginate(matches, page, pageSize).map(({ title, use_time, admin_name }) => ({
          ticketing: { title },
          use_time,
          write_data: JSON.stringify({ admin_name }),
        })),
      })
    }),
    Write_off: requireLogin(({ code, ticketing_id }, { me }) => {
      // Comes first, so other users get the same refusal whether or not the code exists.
      if (!isTicketInspector(me)) return refuseNonInspector()
      const ticket = tickets.find((row) => row.code === code)
      // For a single ticket this is empty, and `ticketing_id` has no effect.
      const matches = ticket?.includedTickets.filter(({ id }) => id === Number(ticketing_id)) ?? []
      // A package for two people can include the same ticket twice. Prefer the one that is still unused.
      const includedTicket = matches.find(({ status }) => status === includedTicketStatus.unused) ?? matches[0]
      // A combination ticket is redeemed one part at a time, so a request that names no part, or
      // one the package lacks, is refused.
      const isIncludedTicketMissing = Boolean(ticket?.includedTickets.length) && !includedTicket
      if (!ticket || isIncludedTicketMissing) return refuse('没有找到这张票')
      // The part and the whole ticket use different status codes, so each is compared with its
      // own.
      const isUnused = includedTicket
        ? includedTicket.status === includedTicketStatus.unused
        : ticket.status === ticketStatus.unused
      if (!isUnused) return refuse('这张票已经用过了')
      // Changes the part inside the stored ticket, and leaves the package's own status alone so
      // that its other parts can still be redeemed.
      if (includedTicket) includedTicket.status = includedTicketStatus.used
      else ticket.status = ticketStatus.used
      // Recorded only after the status has changed, with the title of the part that was used
      // instead of the package's title.
      redeemedTickets.unshift({
        id: nextId(),
        title: String((includedTicket ?? ticket.ticketing).title),
        use_time: nowInSeconds(),
        admin_name: String(me.record.user_nickname),
      })
      return ok(null, '核销成功')
    }),
  },
}
