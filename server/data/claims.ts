import { ok, refuse } from '../area.ts'
import { hoursAgo, nextId, table } from '../tables.ts'
import { pickupCards } from './coupons.ts'
import type { Person } from './people.ts'

/** Source of an offer: the platform, a service provider (`company`), a link shared by a user (`task`), or a partner. */
type Giver = 'platform' | 'company' | 'task' | 'partner'

/** Free coupons or pickup cards that users can claim. Amounts are in yuan. */
interface Offer {
  id: number
  giver: Giver
  money: number
  title: string
  /** Name of the giver. */
  giverName?: string
  /** Minimum purchase. */
  full_money?: number
  /** Number of users who can still claim the offer. */
  remainingClaims: number
  /** Number of cards that each user gets. Usually 1. */
  cardsPerClaim?: number
  /** Id of the task that asks users to share a link to the offer. */
  taskId?: number
  /** Ids of the users who have claimed the offer. */
  claimedBy: number[]
}

/** Returns the Unix time `days` days from now. */
export const getUnixTimeDaysFromNow = (days: number) => hoursAgo(-24 * days)

const createClaimableOffer = (
  id: number,
  giver: Giver,
  money: number,
  title: string,
  otherFields: Partial<Offer> = {},
): Offer => ({
  id,
  giver,
  money,
  title,
  remainingClaims: 50,
  claimedBy: [],
  ...otherFields,
})

export const claimableOffers = table('claimOffers', () => [
  createClaimableOffer(1, 'platform', 5, '全场商品都能抵'),
  createClaimableOffer(2, 'platform', 10, '一单用一张，不找零'),
  createClaimableOffer(3, 'platform', 20, '年货节专用', { claimedBy: [101] }),
  createClaimableOffer(4, 'platform', 50, '每天前十名', { remainingClaims: 0 }),
  createClaimableOffer(11, 'company', 20.5, '', { full_money: 100, giverName: '青禾供销服务社' }),
  createClaimableOffer(12, 'company', 8, '', { full_money: 39, giverName: '桑溪便民服务部' }),
  createClaimableOffer(13, 'company', 15, '', { full_money: 80, giverName: '石桥物流服务站', claimedBy: [101] }),
  ...[12, 13, 14].map((task, index) =>
    createClaimableOffer(21 + index, 'task', 200, '分五次用完，满 40 可用', { taskId: task }),
  ),
  createClaimableOffer(31, 'partner', 50, '年货提货卡', { cardsPerClaim: 3, giverName: '何家蜂园' }),
  createClaimableOffer(32, 'partner', 30, '早餐提货卡', { giverName: '桑溪早点铺' }),
])

/** Returns the status of an offer for a user. 0: can be claimed, 1: already claimed, 2: sold out. */
export function getClaimStatus({ claimedBy, remainingClaims }: Offer, me?: Person) {
  if (me && claimedBy.includes(me.id)) return 1
  return remainingClaims ? 0 : 2
}

/**
 * Claims an offer for a user and adds the cards to the user's wallet. Without `id`, claims all offers of the giver that
 * are still available. Pass `taskId` to claim only offers of this task.
 */
export function claimOffers(giver: Giver, me: Person, id?: unknown, taskId?: unknown) {
  const matchingOffers = claimableOffers.filter((offer) => {
    if (offer.giver !== giver) return false
    if (id && offer.id !== Number(id)) return false
    return !taskId || offer.taskId === Number(taskId)
  })
  const availableOffers = matchingOffers.filter((offer) => getClaimStatus(offer, me) === 0)
  if (!availableOffers.length) {
    const hasClaimed = matchingOffers.some((offer) => getClaimStatus(offer, me) === 1)
    return refuse(hasClaimed ? '已经领过了' : '已经抢光了')
  }
  for (const offer of availableOffers) {
    offer.remainingClaims--
    offer.claimedBy.push(me.id)
    for (let count = 0; count < (offer.cardsPerClaim ?? 1); count++) addPickupCard(offer, me)
  }
  return ok(null, '领取成功')
}

function addPickupCard({ money, title }: Offer, owner: Person) {
  pickupCards.push({
    id: nextId(pickupCards),
    user_id: owner.id,
    merchant_id: 0,
    coupon_money: money,
    status: 0,
    descc: title,
    over_time: getUnixTimeDaysFromNow(30),
  })
}

/** Returns the partners' pickup cards that a user can still claim. */
export function getClaimablePartnerCards(me: Person) {
  const availableOffers = claimableOffers.filter(
    (offer) => offer.giver === 'partner' && getClaimStatus(offer, me) === 0,
  )
  return availableOffers.map(({ id, cardsPerClaim = 1, money, title, giverName }) => ({
    id,
    num: cardsPerClaim,
    money,
    title,
    user_name: giverName,
  }))
}
