import type { EventGuest } from '../../../src/areas/dating/events/replies.ts'
import { ok, paginate, refuse, requireLogin, pickTrimmedStrings, type Area, type Fields } from '../../area.ts'
import { activities, events, guests, type Guest } from '../../data/datingEvents.ts'
import type { Person } from '../../data/people.ts'
import { keepAcrossReloads, nextId } from '../../tables.ts'

const votingStart = keepAcrossReloads('loveVotesBegan', () => Date.now())

/**
 * Returns a guest's vote count: the sample votes, the users' votes, and simulated votes that arrive every few seconds.
 */
function getGuestVoteCount({ id, votes: initialVotes, voters }: Guest) {
  const secondsSinceStart = (Date.now() - votingStart) / 1000
  // Each guest gets a vote every 4 to 16 seconds. The interval depends on the guest's ID, so that the ranking changes
  // over time.
  const secondsPerVote = 4 + (id % 5) * 3
  const simulatedVotes = Math.floor(secondsSinceStart / secondsPerVote)
  return initialVotes + voters.length + simulatedVotes
}

const hasSignedUp = (eventId: unknown, { id }: Person) =>
  guests.some((guest) => guest.event === Number(eventId) && guest.owner === id)

const requiredFields = ['name', 'sex', 'age', 'study', 'phone', 'job', 'company', 'headimg'] as const
const optionalFields = ['money', 'is_car', 'is_house', 'marry_status', 'son_status'] as const

/** Creates an API method that signs the user up for one of the given events. */
const createSignUpHandler = (openEvents: readonly { id: number }[]) =>
  requireLogin((fields: Fields, { me }) => {
    const eventId = Number(fields.article_id)
    if (!openEvents.some(({ id }) => id === eventId)) return refuse('活动已经结束')
    if (hasSignedUp(eventId, me)) return refuse('你已经报过名了')
    const answers = pickTrimmedStrings(fields, [...requiredFields, ...optionalFields])
    if (requiredFields.some((name) => !answers[name])) return refuse('请把资料填写完整')
    guests.push({ ...answers, id: nextId(), event: eventId, owner: me.id, votes: 0, voters: [] })
    return ok(null, '报名成功')
  })

/** API methods for viewing dating events, signing up for them, and voting for their guests. */
export const datingEventArea: Area = {
  love: {
    articleWeek: ({ keywords, page }) => {
      const matches = activities.filter(({ title, name }) => `${title} ${name}`.includes(String(keywords ?? '')))
      const rows = matches.map(({ id, title, name, thumb, week_thumb, week_num, week_time, week_address }) => ({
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
      const event = [...events, ...activities].find((candidate) => candidate.id === Number(id))
      if (!event) return refuse('活动已经结束')
      const { top_img, content, wechat_code } = event
      const isJoined = Boolean(me && hasSignedUp(id, me))
      return ok({ top_img, content, wechat_code, is_join: Number(isJoined) })
    },
    enrollLoveNew: createSignUpHandler(events),
    enrollLoveNewWeek: createSignUpHandler(activities),

    getEnrollListTime: ({ sex, article_id }) => {
      const eventGuests = guests.filter((guest) => guest.event === Number(article_id) && guest.sex === sex)
      const rows = eventGuests.map((guest) => ({
        id: guest.id,
        headimg: guest.headimg,
        vote_num: getGuestVoteCount(guest),
      }))
      return ok(rows.sort((a, b) => b.vote_num - a.vote_num))
    },
    getEnrollListDetail: ({ enrollId }, { me }) => {
      const guest = guests.find(({ id }) => id === Number(enrollId))
      if (!guest) return refuse('没有找到这位嘉宾')
      const { event: _event, owner: _owner, votes: _votes, voters, ...publicFields } = guest
      const canVote = !me || !voters.includes(me.id)
      const vote_num = getGuestVoteCount(guest)
      return ok<EventGuest, string>({ ...publicFields, vote_num, is_to_this: canVote ? 1 : 2 })
    },
    loveForYou: requireLogin(({ enrollId }, { me }) => {
      const guest = guests.find(({ id }) => id === Number(enrollId))
      if (!guest) return refuse('没有找到这位嘉宾')
      if (guest.voters.includes(me.id)) return refuse('你已经投过票了')
      guest.voters.push(me.id)
      return ok(null, '投票成功')
    }),
    getMyAr: requireLogin(({ page }, { me }) => {
      // The app shows wide pictures in this list. The only wide picture of a weekly activity is `top_img`.
      const weeklyActivities = activities.map((activity) => ({ ...activity, thumb: activity.top_img }))
      const joinedEvents = [...events, ...weeklyActivities].filter(({ id }) => hasSignedUp(id, me))
      return ok(paginate(joinedEvents, page, 20).map(({ id, thumb, title }) => ({ article_id: id, thumb, title })))
    }),
  },
}
