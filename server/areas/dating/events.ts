import type { EventGuest } from '../../../src/areas/dating/events/replies.ts'
import { ok, paginate, refuse, requireLogin, pickTexts, type Area, type Fields } from '../../area.ts'
import { keepAcrossReloads, nextId } from '../../tables.ts'
import { activities, events, guests, type Guest } from '../../data/loveEvents.ts'
import type { Person } from '../../data/people.ts'

const began = keepAcrossReloads('loveVotesBegan', () => Date.now())
/** The town votes, too: every few seconds somebody does, for one guest more often than for another. */
const votesOf = ({ id, votes, voters }: Guest) =>
  votes + voters.length + Math.floor((Date.now() - began) / 1000 / (4 + (id % 5) * 3))

const joined = (event: unknown, { id }: Person) =>
  guests.some((guest) => guest.event === Number(event) && guest.owner === id)

const needed = ['name', 'sex', 'age', 'study', 'phone', 'job', 'company', 'headimg'] as const
const optional = ['money', 'is_car', 'is_house', 'marry_status', 'son_status'] as const

const signUp = (among: readonly { id: number }[]) =>
  requireLogin((fields: Fields, { me }) => {
    const event = Number(fields.article_id)
    if (!among.some(({ id }) => id === event)) return refuse('活动已经结束')
    if (joined(event, me)) return refuse('你已经报过名了')
    const given = pickTexts(fields, [...needed, ...optional])
    if (needed.some((name) => !given[name])) return refuse('请把资料填写完整')
    guests.push({ ...given, id: nextId(guests), event, owner: me.id, votes: 0, voters: [] })
    return ok(null, '报名成功')
  })

/** Events of matchmaking: what they are about, who has signed up, and whom people like best. */
export const loveEventArea: Area = {
  love: {
    articleWeek: ({ keywords, page }) => {
      const found = activities.filter(({ title, name }) => `${title} ${name}`.includes(String(keywords ?? '')))
      const rows = found.map(({ id, title, name, thumb, week_thumb, week_num, week_time, week_address }) => ({
        id,
        title,
        name,
        thumb,
        week_thumb,
        week_num,
        week_time,
        week_address,
      }))
      return ok(paginate(rows, page, 15))
    },
    articleDetail: ({ id }, { me }) => {
      const event = [...events, ...activities].find((one) => one.id === Number(id))
      if (!event) return refuse('活动已经结束')
      const { top_img, content, wechat_code } = event
      return ok({ top_img, content, wechat_code, is_join: Number(Boolean(me && joined(id, me))) })
    },
    enrollLoveNew: signUp(events),
    enrollLoveNewWeek: signUp(activities),

    getEnrollListTime: ({ sex, article_id }) =>
      ok(
        guests
          .filter((guest) => guest.event === Number(article_id) && guest.sex === sex)
          .map((guest) => ({ id: guest.id, headimg: guest.headimg, vote_num: votesOf(guest) }))
          .sort((one, other) => other.vote_num - one.vote_num),
      ),
    getEnrollListDetail: ({ enrollId }, { me }) => {
      const guest = guests.find(({ id }) => id === Number(enrollId))
      if (!guest) return refuse('没有找到这位嘉宾')
      const { event: _event, owner: _owner, votes: _votes, voters, ...known } = guest
      const free = !me || !voters.includes(me.id)
      return ok<EventGuest, string>({ ...known, vote_num: votesOf(guest), is_to_this: free ? 1 : 2 })
    },
    loveForYou: requireLogin(({ enrollId }, { me }) => {
      const guest = guests.find(({ id }) => id === Number(enrollId))
      if (!guest) return refuse('没有找到这位嘉宾')
      if (guest.voters.includes(me.id)) return refuse('你已经投过票了')
      guest.voters.push(me.id)
      return ok(null, '投票成功')
    }),
    getMyAr: requireLogin(({ page }, { me }) => {
      // Only their upper pictures are as wide as those of events.
      const weekly = activities.map((one) => ({ ...one, thumb: one.top_img }))
      const mine = [...events, ...weekly].filter(({ id }) => joined(id, me))
      return ok(paginate(mine, page, 20).map(({ id, thumb, title }) => ({ article_id: id, thumb, title })))
    }),
  },
}
