import { ok, refuse } from '../area.ts'
import { hoursAgo, nextId, table } from '../tables.ts'
import { pickupCards } from './coupons.ts'
import type { Person } from './people.ts'

/**
 * The giver of free coupons: the platform, a service provider (`company`), a user who shares a link (`task`), or a
 * partner company.
 */
type Giver = 'platform' | 'company' | 'task' | 'partner'

/** An offer of free coupons or pickup cards that users can claim. Amounts are in yuan. */
interface Offer {
  id: number
  giver: Giver
  money: number
  title: string
  /** Name of the giver. */
  giverName?: string
  /** Minimum purchase amount for using the coupon. */
  full_money?: number
  /** Number of users who can still claim the offer. */
  remainingClaims: number
  /** Number of cards that each user gets. Usually 1. */
  cardsPerClaim?: number
  /** Id of the sharing task for the offer. In a sharing task, users share a link to an offer. */
  taskId?: number
  /** Ids of the users who have claimed the offer. */
  claimedBy: number[]
}

/** Returns the Unix time of a future day, or of a past day if `days` is negative. */
export const getUnixTimeDaysFromNow = (days: number) => hoursAgo(-24 * days)

const createSampleClaimableOffer = (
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
  createSampleClaimableOffer(1, 'platform', 5, '全场商品都能抵'),
  createSampleClaimableOffer(2, 'platform', 10, '一单用一张，不找零'),
  createSampleClaimableOffer(3, 'platform', 20, '年货节专用', { claimedBy: [101] }),
  createSampleClaimableOffer(4, 'platform', 50, '每天前十名', { remainingClaims: 0 }),
  createSampleClaimableOffer(11, 'company', 20.5, '', { full_money: 100, giverName: '青禾供销服务社' }),
  createSampleClaimableOffer(12, 'company', 8, '', { full_money: 39, giverName: '桑溪便民服务部' }),
  createSampleClaimableOffer(13, 'company', 15, '', { full_money: 80, giverName: '石桥物流服务站', claimedBy: [101] }),
  ...[12, 13, 14].map((task, index) =>
    createSampleClaimableOffer(21 + index, 'task', 200, '分五次用完，满 40 可用', { taskId: task }),
  ),
  createSampleClaimableOffer(31, 'partner', 50, '年货提货卡', { cardsPerClaim: 3, giverName: '何家蜂园' }),
  createSampleClaimableOffer(32, 'partner', 30, '早餐提货卡', { giverName: '桑溪早点铺' }),
])

const ClaimStatus = { available: 0, alreadyClaimed: 1, soldOut: 2 } as const

/** Returns the `ClaimStatus` of an offer for a user. Without a user, the offer is either available or sold out. */
export function getClaimStatus({ claimedBy, remainingClaims }: Offer, me?: Person) {
  if (me && claimedBy.includes(me.id)) return ClaimStatus.alreadyClaimed
  return remainingClaims > 0 ? ClaimStatus.available : ClaimStatus.soldOut
}

/**
 * Claims all offers from a giver that are available to the user, and adds the cards to the user's wallet. Pass `id` to
 * claim a single offer, or `taskId` to claim only the offers of one sharing task.
 */
export function claimOffers(giver: Giver, me: Person, id?: unknown, taskId?: unknown) {
  const matchingOffers = claimableOffers.filter((offer) => {
    if (offer.giver !== giver) return false
    if (id && offer.id !== Number(id)) return false
    return !taskId || offer.taskId === Number(taskId)
  })
  const availableOffers = matchingOffers.filter((offer) => getClaimStatus(offer, me) === ClaimStatus.available)
  if (!availableOffers.length) {
    const hasClaimed = matchingOffers.some((offer) => getClaimStatus(offer, me) === ClaimStatus.alreadyClaimed)
    return refuse(hasClaimed ? '已经领过了' : '已经抢光了')
  }
  for (const offer of availableOffers) {
    offer.remainingClaims--
    offer.claimedBy.push(me.id)
    const cardCount = offer.cardsPerClaim ?? 1
    for (let index = 0; index < cardCount; index++) givePickupCardToUser(offer, me)
  }
  return ok(null, '领取成功')
}

function givePickupCardToUser({ money, title }: Offer, recipient: Person) {
  pickupCards.push({
    id: nextId(),
    user_id: recipient.id,
    // 0 means that the platform's mall accepts the card.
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
    (offer) => offer.giver === 'partner' && getClaimStatus(offer, me) === ClaimStatus.available,
  )
  return availableOffers.map(({ id, cardsPerClaim = 1, money, title, giverName }) => ({
    id,
    num: cardsPerClaim,
    money,
    title,
    user_name: giverName,
  }))
}
