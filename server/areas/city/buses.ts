import type { BusTicket } from '../../../src/areas/city/buses/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../../tables.ts'

const stationStaff = 104
const [lastEvent, event] = [1, 2]
/** Long enough for the days on which the page lets people ride. */
const validity = 30 * 86_400

type Ride = BusTicket & { id: number; user_id: number; yunba_id: number; end_time: number; use_time: number }

const ticket = (id: number, user_id: number, yunba_id: number, name: string, drawn: number, use_time = 0): Ride => ({
  id,
  user_id,
  yunba_id,
  name,
  use_time,
  status: use_time ? 2 : 1,
  end_time: drawn + validity,
  yunba_code: `YB${(id * 7_368_787) % 10_000_000}`,
  yunba_number: `QHYB${String(id).padStart(6, '0')}`,
  create_time: formatTime(drawn),
})

const riders = ['陈阿婆', '何老师', '石磊', '苏半夏', '田有根', '秦巧云', '卢大海']
export const tickets = table('busTickets', () => [
  ticket(43, 102, event, '周德海', hoursAgo(5)),
  ticket(42, 101, lastEvent, '林小满', hoursAgo(400), hoursAgo(380)),
  ticket(41, 102, lastEvent, '周德海', hoursAgo(900)),
  ...Array.from({ length: 40 }, (_, index) => {
    const used = hoursAgo(2 + 9 * index)
    return ticket(40 - index, 0, lastEvent, riders[index % riders.length]!, used - 86_400, used)
  }),
])
/** Who said what he thinks of which event. */
const remarks = table('busRemarks', (): { user_id: number; yunba_id: number; comment: string }[] => [])
const hasRemarked = (user?: number, of?: number) =>
  remarks.some(({ user_id, yunba_id }) => user_id === user && yunba_id === of)

/** Whoever signs up is drawn some seconds later. */
const drawnAfter = 3
const ofPerson = (id?: number) => tickets.filter((one) => one.user_id === id)

const forStaff = <Data, Msg, Asked = Fields>(handler: (fields: Asked) => Reply<Data, Msg>) =>
  requireLogin((fields: Asked, { me }) => (me.id === stationStaff ? handler(fields) : refuse('不是车站工作人员')))

/** A new bus that the town tries out: who may ride, and who lets him in. */
export const busArea: Area = {
  yunba: {
    yunba_list: (_fields, { me }) => {
      const own = ofPerson(me?.id)
      return ok({
        list: { id: event },
        sign: own.some(({ yunba_id }) => yunba_id === event) ? 1 : 0,
        comment: hasRemarked(me?.id, own[0]?.yunba_id) ? 1 : 0,
      })
    },
    is_admin: forStaff(() => ok(null)),
    sign_up: requireLogin(({ yunba_id, name, mobile, education, job_region, age, img }, { me }) => {
      if (Number(yunba_id) !== event) return refuse('活动已经结束')
      if (![name, mobile, education, job_region, age, img].every(Boolean)) return refuse('请把资料填完整')
      if (ofPerson(me.id).some((one) => one.yunba_id === event)) return refuse('您已经报过名了')
      tickets.unshift(ticket(nextId(tickets), me.id, event, String(name), nowInSeconds() + drawnAfter))
      return ok(null, '报名成功')
    }),
    MyYunBa: requireLogin((_fields, { me }) =>
      ok(ofPerson(me.id).filter(({ end_time }) => end_time - validity <= nowInSeconds())),
    ),
    comment: requireLogin(({ yunba_id, comment }, { me }) => {
      const ridden = ofPerson(me.id).some((one) => one.yunba_id === Number(yunba_id) && one.status === 2)
      if (!ridden) return refuse('乘车以后才能反馈')
      if (hasRemarked(me.id, Number(yunba_id))) return refuse('您已经反馈过了')
      remarks.push({ user_id: me.id, yunba_id: Number(yunba_id), comment: String(comment) })
      return ok(null, '提交成功')
    }),
    getDetail: forStaff(({ id }) => {
      const found = tickets.find((one) => one.id === Number(id))
      return found ? ok(found) : refuse('没有找到这张车票')
    }),
    Write_off: forStaff(({ code }) => {
      const found = tickets.find((one) => one.yunba_code === code)
      if (!found) return refuse('没有找到这张车票')
      if (found.status !== 1) return refuse('这张车票已经核销过了')
      if (found.end_time <= nowInSeconds()) return refuse('这张车票已经过期')
      Object.assign(found, { status: 2, use_time: nowInSeconds() })
      return ok(null, '核销成功')
    }),
    admin_yunba: forStaff(({ page }) => {
      const used = tickets.filter(({ status }) => status === 2).toSorted((a, b) => b.use_time - a.use_time)
      const midnight = new Date().setHours(0, 0, 0, 0) / 1000
      return ok({
        count: used.length,
        day_count: used.filter(({ use_time }) => use_time >= midnight).length,
        result: paginate(used, page, 15),
      })
    }),
  },
}
