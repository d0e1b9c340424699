/*
 * Keeps bus tickets and ride feedback in two shared tables and answers requests from passengers
 * and from one staff account. A sign-up puts a ticket with a draw time slightly in the future at
 * the front of `busTickets`, and the passenger's own list shows it once that time has come.
 * Redeeming a ticket changes the same stored object, which lets the passenger give feedback and
 * adds the ticket to the staff's list. New tickets must go to the front, because a user's first
 * ticket is taken as the latest one.
 */
import { BusTicketStatus } from '../../../src/areas/city/buses/busTicketStatus.ts'
import type { BusTicket } from '../../../src/areas/city/buses/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../../tables.ts'

const secondsPerDay = 86_400
const stationStaffUserId = 104
const previousEventId = 1
const currentEventId = 2
/** Tickets are valid for 30 days after the draw. All trial rides take place within these 30 days. */
const ticketLifetimeInSeconds = 30 * secondsPerDay

type StoredTicket = BusTicket & { id: number; user_id: number; yunba_id: number; end_time: number; use_time: number }

interface TicketDetails {
  id: number
  userId: number
  eventId: number
  passengerName: string
  /** Unix time of the draw in which the passenger won the ticket. */
  drawTime: number
  /** Unix time at which the ticket was redeemed, or 0 if the ticket is unused. */
  redeemTime?: number
}
function createBusTicket({ id, userId, eventId, passengerName, drawTime, redeemTime = 0 }: TicketDetails) {
  // `use_time` and `status` both follow from `redeemTime`, so they can't contradict each other
  // here. For ID 43, the product is 316,857,841 and the remainder gives the code `YB16857841`. The
  // multiplier shares no factor with 100,000,000, so IDs that are less than 100,000,000 apart get
  // different codes.
  const ticket: StoredTicket = {
    id,
    user_id: userId,
    yunba_id: eventId,
    name: passengerName,
    use_time: redeemTime,
    status: redeemTime ? BusTicketStatus.redeemed : BusTicketStatus.unused,
    end_time: drawTime + ticketLifetimeInSeconds,
    // Multiply the ID by a large number, so that the secret codes look random.
    yunba_code: `YB${(id * 7_368_787) % 100_000_000}`,
    yunba_number: `QHYB${String(id).padStart(6, '0')}`,
    create_time: formatTime(drawTime),
  }
  return ticket
}

const passengerNames = ['陈阿婆', '何老师', '石磊', '苏半夏', '田有根', '秦巧云', '卢大海']
export const busTickets = table('busTickets', () => [
  createBusTicket({ id: 43, userId: 102, eventId: currentEventId, passengerName: '周德海', drawTime: hoursAgo(5) }),
  createBusTicket({
    id: 42,
    userId: 101,
    eventId: previousEventId,
    passengerName: '林小满',
    drawTime: hoursAgo(400),
    redeemTime: hoursAgo(380),
  }),
  createBusTicket({ id: 41, userId: 102, eventId: previousEventId, passengerName: '周德海', drawTime: hoursAgo(900) }),
  // Add enough redeemed tickets to fill several pages of the staff's list.
  ...Array.from({ length: 40 }, (_, index) => {
    // Index 0 was redeemed 2 hours ago and index 39 was redeemed 353 hours ago. Each draw is one
    // day before the redemption, so all these tickets were still valid when they were used.
    const redeemTime = hoursAgo(2 + 9 * index)
    return createBusTicket({
      id: 40 - index,
      userId: 0,
      eventId: previousEventId,
      passengerName: passengerNames[index % passengerNames.length]!,
      drawTime: redeemTime - secondsPerDay,
      redeemTime,
    })
  }),
])
/**
 * Keeps the table's order, newest first. Without a logged-in user the ID is undefined, which
 * equals no stored `user_id`, so the result is an empty list.
 */
const getBusTicketsOfUser = (userId?: number) => busTickets.filter((ticket) => ticket.user_id === userId)

/** Passengers' feedback about the trial rides. */
const rideFeedback = table('busRemarks', (): { user_id: number; yunba_id: number; comment: string }[] => [])
const hasGivenFeedback = (userId?: number, eventId?: number) =>
  rideFeedback.some(({ user_id, yunba_id }) => user_id === userId && yunba_id === eventId)

/** How long users wait for the draw after they sign up. Everybody wins a ticket. */
const secondsUntilDraw = 3

/**
 * Checks the login first and then the account. The handler gets only the request's parameters, not
 * the staff member.
 */
const requireStationStaff = <Data, Msg, Params = Fields>(handler: (params: Params) => Reply<Data, Msg>) =>
  requireLogin((params: Params, { me }) =>
    me.id === stationStaffUserId ? handler(params) : refuse('不是车站工作人员'),
  )

/** Trial rides on a new bus line. Users sign up and win tickets, which the station staff redeem. */
export const busArea: Area = {
  yunba: {
    yunba_list: (_fields, { me }) => {
      const ownTickets = getBusTicketsOfUser(me?.id)
      const hasSignedUp = ownTickets.some(({ yunba_id }) => yunba_id === currentEventId)
      // Undefined for users without tickets. `hasGivenFeedback` then finds no match and the reply
      // contains 0.
      const latestEventId = ownTickets[0]?.yunba_id
      return ok({
        list: { id: currentEventId },
        sign: hasSignedUp ? 1 : 0,
        comment: hasGivenFeedback(me?.id, latestEventId) ? 1 : 0,
      })
    },
    is_admin: requireStationStaff(() => ok(null)),
    sign_up: requireLogin(({ yunba_id, name, mobile, education, job_region, age, img }, { me }) => {
      if (Number(yunba_id) !== currentEventId) return refuse('活动已经结束')
      // Every field must be filled in, although only the name is stored on the ticket.
      if (![name, mobile, education, job_region, age, img].every(Boolean)) return refuse('请把资料填完整')
      const hasSignedUp = getBusTicketsOfUser(me.id).some((ticket) => ticket.yunba_id === currentEventId)
      if (hasSignedUp) return refuse('您已经报过名了')
      // The draw time lies 3 seconds ahead, so the ticket is stored at once but `MyYunBa` still
      // hides it.
      const drawTime = nowInSeconds() + secondsUntilDraw
      busTickets.unshift(
        createBusTicket({
          id: nextId(),
          userId: me.id,
          eventId: currentEventId,
          passengerName: String(name),
          drawTime,
        }),
      )
      return ok(null, '报名成功')
    }),
    MyYunBa: requireLogin((_fields, { me }) => {
      const isDrawn = ({ end_time }: StoredTicket) => {
        // The ticket stores its draw time only as formatted text, so the number is calculated back
        // from the end time. This needs the same lifetime that `createBusTicket` added.
        const drawTime = end_time - ticketLifetimeInSeconds
        return drawTime <= nowInSeconds()
      }
      return ok(getBusTicketsOfUser(me.id).filter(isDrawn))
    }),
    comment: requireLogin(({ yunba_id, comment }, { me }) => {
      const eventId = Number(yunba_id)
      // Owning a ticket isn't enough: it must be for this event and already redeemed by the staff.
      const hasRidden = getBusTicketsOfUser(me.id).some(
        (ticket) => ticket.yunba_id === eventId && ticket.status === BusTicketStatus.redeemed,
      )
      if (!hasRidden) return refuse('乘车以后才能反馈')
      if (hasGivenFeedback(me.id, eventId)) return refuse('您已经反馈过了')
      rideFeedback.push({ user_id: me.id, yunba_id: eventId, comment: String(comment) })
      return ok(null, '提交成功')
    }),
    getDetail: requireStationStaff(({ id }) => {
      const ticket = busTickets.find((candidate) => candidate.id === Number(id))
      return ticket ? ok(ticket) : refuse('没有找到这张车票')
    }),
    Write_off: requireStationStaff(({ code }) => {
      const ticket = busTickets.find(({ yunba_code }) => yunba_code === code)
      if (!ticket) return refuse('没有找到这张车票')
      if (ticket.status !== BusTicketStatus.unused) return refuse('这张车票已经核销过了')
      // A ticket is already expired in the second of its `end_time`. Used tickets are refused
      // before this check, so they are reported as redeemed even after they expire.
      if (ticket.end_time <= nowInSeconds()) return refuse('这张车票已经过期')
      // Both fields must change together, because `admin_yunba` filters by the status but sorts
      // and counts by the time.
      Object.assign(ticket, { status: BusTicketStatus.redeemed, use_time: nowInSeconds() })
      return ok(null, '核销成功')
    }),
    admin_yunba: requireStationStaff(({ page }) => {
      // `toSorted` returns a new array, so `busTickets` itself keeps its order of sign-ups.
      const redeemedTickets = busTickets
        .filter(({ status }) => status === BusTicketStatus.redeemed)
        .toSorted((a, b) => b.use_time - a.use_time)
      // Midnight in the server's time zone. `setHours` returns milliseconds, while tickets store
      // seconds.
      const startOfToday = new Date().setHours(0, 0, 0, 0) / 1000
      return ok({
        count: redeemedTickets.length,
        day_count: redeemedTickets.filter(({ use_time }) => use_time >= startOfToday).length,
        result: paginate(redeemedTickets, page, 15),
      })
    }),
  },
}
