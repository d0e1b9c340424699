import type { BusTicket } from '../../../src/areas/city/buses/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../../tables.ts'

const stationStaffId = 104
const previousEventId = 1
const currentEventId = 2
/** How long a ticket is valid, in seconds. The last trial rides take place 30 days after the sign-up opens. */
const ticketLifetime = 30 * 86_400

type StoredTicket = BusTicket & { id: number; user_id: number; yunba_id: number; end_time: number; use_time: number }

/** Creates a ticket for a passenger who won it at `drawTime`. Pass a `use_time` if the ticket has been redeemed. */
const createBusTicket = (
  id: number,
  user_id: number,
  yunba_id: number,
  name: string,
  drawTime: number,
  use_time = 0,
): StoredTicket => ({
  id,
  user_id,
  yunba_id,
  name,
  use_time,
  status: use_time ? 2 : 1,
  end_time: drawTime + ticketLifetime,
  // The multiplication makes the codes look random.
  yunba_code: `YB${(id * 7_368_787) % 10_000_000}`,
  yunba_number: `QHYB${String(id).padStart(6, '0')}`,
  create_time: formatTime(drawTime),
})

const passengerNames = ['陈阿婆', '何老师', '石磊', '苏半夏', '田有根', '秦巧云', '卢大海']
export const tickets = table('busTickets', () => [
  createBusTicket(43, 102, currentEventId, '周德海', hoursAgo(5)),
  createBusTicket(42, 101, previousEventId, '林小满', hoursAgo(400), hoursAgo(380)),
  createBusTicket(41, 102, previousEventId, '周德海', hoursAgo(900)),
  // Add enough redeemed tickets to fill several pages of the staff's list.
  ...Array.from({ length: 40 }, (_, index) => {
    const useTime = hoursAgo(2 + 9 * index)
    const drawTime = useTime - 86_400
    const name = passengerNames[index % passengerNames.length]!
    return createBusTicket(40 - index, 0, previousEventId, name, drawTime, useTime)
  }),
])
const getTicketsOfUser = (userId?: number) => tickets.filter((ticket) => ticket.user_id === userId)

/** The passengers' opinions about the trial rides. */
const feedbackEntries = table('busRemarks', (): { user_id: number; yunba_id: number; comment: string }[] => [])
const hasGivenFeedback = (userId?: number, eventId?: number) =>
  feedbackEntries.some(({ user_id, yunba_id }) => user_id === userId && yunba_id === eventId)

/** Seconds from the sign-up to the draw. Everybody who signs up wins a ticket. */
const secondsUntilDraw = 3

const requireStationStaff = <Data, Msg, Params = Fields>(handler: (params: Params) => Reply<Data, Msg>) =>
  requireLogin((params: Params, { me }) => (me.id === stationStaffId ? handler(params) : refuse('不是车站工作人员')))

/** Trial rides on a new bus: users sign up for an event and win tickets, which the station staff redeem. */
export const busArea: Area = {
  yunba: {
    yunba_list: (_fields, { me }) => {
      const ownTickets = getTicketsOfUser(me?.id)
      const hasSignedUp = ownTickets.some(({ yunba_id }) => yunba_id === currentEventId)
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
      if (![name, mobile, education, job_region, age, img].every(Boolean)) return refuse('请把资料填完整')
      const hasSignedUp = getTicketsOfUser(me.id).some((ticket) => ticket.yunba_id === currentEventId)
      if (hasSignedUp) return refuse('您已经报过名了')
      const drawTime = nowInSeconds() + secondsUntilDraw
      tickets.unshift(createBusTicket(nextId(tickets), me.id, currentEventId, String(name), drawTime))
      return ok(null, '报名成功')
    }),
    MyYunBa: requireLogin((_fields, { me }) => {
      const isDrawn = ({ end_time }: StoredTicket) => end_time - ticketLifetime <= nowInSeconds()
      return ok(getTicketsOfUser(me.id).filter(isDrawn))
    }),
    comment: requireLogin(({ yunba_id, comment }, { me }) => {
      const eventId = Number(yunba_id)
      const hasRidden = getTicketsOfUser(me.id).some((ticket) => ticket.yunba_id === eventId && ticket.status === 2)
      if (!hasRidden) return refuse('乘车以后才能反馈')
      if (hasGivenFeedback(me.id, eventId)) return refuse('您已经反馈过了')
      feedbackEntries.push({ user_id: me.id, yunba_id: eventId, comment: String(comment) })
      return ok(null, '提交成功')
    }),
    getDetail: requireStationStaff(({ id }) => {
      const ticket = tickets.find((candidate) => candidate.id === Number(id))
      return ticket ? ok(ticket) : refuse('没有找到这张车票')
    }),
    Write_off: requireStationStaff(({ code }) => {
      const ticket = tickets.find(({ yunba_code }) => yunba_code === code)
      if (!ticket) return refuse('没有找到这张车票')
      if (ticket.status !== 1) return refuse('这张车票已经核销过了')
      if (ticket.end_time <= nowInSeconds()) return refuse('这张车票已经过期')
      Object.assign(ticket, { status: 2, use_time: nowInSeconds() })
      return ok(null, '核销成功')
    }),
    admin_yunba: requireStationStaff(({ page }) => {
      const redeemedTickets = tickets.filter(({ status }) => status === 2).toSorted((a, b) => b.use_time - a.use_time)
      const startOfToday = new Date().setHours(0, 0, 0, 0) / 1000
      return ok({
        count: redeemedTickets.length,
        day_count: redeemedTickets.filter(({ use_time }) => use_time >= startOfToday).length,
        result: paginate(redeemedTickets, page, 15),
      })
    }),
  },
}
