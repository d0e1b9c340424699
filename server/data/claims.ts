import { ok, refuse } from '../area.ts'
import { hoursAgo, nextId, table } from '../tables.ts'
import { pickupCards } from './coupons.ts'
import type { Person } from './people.ts'

/** Who gives something to everybody that asks for it: the platform, service providers, sharers and partners. */
type Giver = 'platform' | 'company' | 'task' | 'partner'

interface Offer {
  id: number
  giver: Giver
  money: number
  /** How many are left. */
  left: number
  /** What it is called, and by whom it is given. */
  title: string
  from?: string
  /** From what amount it can be used. */
  full_money?: number
  /** How many one gets. */
  num?: number
  /** The task by which it is shared. */
  task?: number
  takenBy: number[]
}

export const getUnixTimeInDays = (days: number) => hoursAgo(-24 * days)
const offer = (id: number, giver: Giver, money: number, title: string, more: Partial<Offer> = {}): Offer => ({
  id,
  giver,
  money,
  title,
  left: 50,
  takenBy: [],
  ...more,
})

export const offers = table('claimOffers', () => [
  offer(1, 'platform', 5, '全场商品都能抵'),
  offer(2, 'platform', 10, '一单用一张，不找零'),
  offer(3, 'platform', 20, '年货节专用', { takenBy: [101] }),
  offer(4, 'platform', 50, '每天前十名', { left: 0 }),
  offer(11, 'company', 20.5, '', { full_money: 100, from: '青禾供销服务社' }),
  offer(12, 'company', 8, '', { full_money: 39, from: '桑溪便民服务部' }),
  offer(13, 'company', 15, '', { full_money: 80, from: '石桥物流服务站', takenBy: [101] }),
  ...[12, 13, 14].map((task, index) => offer(21 + index, 'task', 200, '分五次用完，满 40 可用', { task })),
  offer(31, 'partner', 50, '年货提货卡', { num: 3, from: '何家蜂园' }),
  offer(32, 'partner', 30, '早餐提货卡', { from: '桑溪早点铺' }),
])

/** 0 to be had, 1 had already, 2 none left. */
export const getClaimStatus = ({ takenBy, left }: Offer, me?: Person) =>
  me && takenBy.includes(me.id) ? 1 : left ? 0 : 2

/** Somebody takes an offer, or without an id all that are left for him. They lie in his wallet from now on. */
export function claimOffers(giver: Giver, me: Person, id?: unknown, task?: unknown) {
  const wanted = offers.filter(
    (one) => one.giver === giver && (!id || one.id === Number(id)) && (!task || one.task === Number(task)),
  )
  const free = wanted.filter((one) => !getClaimStatus(one, me))
  if (!free.length) return refuse(wanted.some((one) => getClaimStatus(one, me) === 1) ? '已经领过了' : '已经抢光了')
  for (const one of free) {
    one.left--
    one.takenBy.push(me.id)
    for (let count = one.num ?? 1; count; count--) {
      pickupCards.push({
        id: nextId(pickupCards),
        user_id: me.id,
        merchant_id: 0,
        coupon_money: one.money,
        status: 0,
        descc: one.title,
        over_time: getUnixTimeInDays(30),
      })
    }
  }
  return ok(null, '领取成功')
}

export const partnerCards = (me: Person) =>
  offers
    .filter((one) => one.giver === 'partner' && !getClaimStatus(one, me))
    .map(({ id, num = 1, money, title, from }) => ({ id, num, money, title, user_name: from }))
