import { PickupCardPrizeType, type PickupCardPrize } from '../../../src/areas/offers/promotions/campaignReplies.ts'
import { pageUrl } from '../../../src/runtime/pageUrl.ts'
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { pickupCards } from '../../data/coupons.ts'
import { notifyUser } from '../../data/notices.ts'
import { findPersonByMobile, findOrCreatePerson, type Person } from '../../data/people.ts'
import { giveLotteryVoucherToUser, cityVouchers } from '../../data/valueBuy.ts'
import { getPageBackgroundPath } from '../../pictures/paths.ts'
import { keepAcrossReloads, nextId, table } from '../../tables.ts'

/** Id of the current city voucher campaign. It differs from "99", the app's default before it has loaded the id. */
const voucherCampaignId = '12'

/** A user's reservation for the city voucher draw. Only users with a reservation can draw. */
interface VoucherReservation {
  user_id: number
  categoryId: number
  /** Id of the voucher that the user has won, or 0 for no prize. Undefined until the user draws. */
  wonVoucherId?: number
}
const voucherReservations = table('reservations', (): VoucherReservation[] => [{ user_id: 101, categoryId: 4 }])

/** Returns the user's reservation in a campaign, if there is one. `campaignId` is the campaign from the request. */
function findCityVoucherReservation(person: Person, campaignId: unknown) {
  if (String(campaignId) !== voucherCampaignId) return undefined
  return voucherReservations.find(({ user_id }) => user_id === person.id)
}

const voucherKinds = [
  { consume_full_money: '50.00', consume_money: '20.00' },
  { consume_full_money: '100.00', consume_money: '50.00' },
  { consume_full_money: '200.00', consume_money: '100.00' },
  { consume_full_money: '300.00', consume_money: '150.00' },
]
/** Vouchers that users can win. The draw page only shows these three. */
const prizeVoucherKinds = voucherKinds.slice(0, 3)

const voucherCategories = [
  { id: 4, title: '任意类型', desc: '哪一类抽中都算', num: null },
  { id: 1, title: '中餐', desc: '小炒、火锅、做席', num: 1200 },
  { id: 2, title: '面馆和早点', desc: '早上六点起就能用', num: 500 },
  { id: 3, title: '咖啡和甜品', desc: '县城四家店', num: 300 },
]

/** User ids of all city voucher draws so far, in order. A user appears once per draw. */
const voucherDraws = table('voucherDraws', (): number[] => [])

/**
 * Draws a city voucher and adds it to the user's wallet. Returns the voucher's id, or 0 if the user wins nothing. The
 * voucher can only be used on the phone with the given id.
 */
function drawCityVoucher(userId: number, phoneId: string) {
  // Every second draw wins, starting with the first. Winners get the different vouchers in turn.
  const drawNumber = voucherDraws.push(userId)
  const hasWon = drawNumber % 2 === 1
  if (!hasWon) return 0
  const prize = prizeVoucherKinds[drawNumber % prizeVoucherKinds.length]!

  const [discount, minPurchase] = [Number(prize.consume_money), Number(prize.consume_full_money)]
  const voucherId = giveLotteryVoucherToUser(userId, discount, minPurchase, phoneId)
  const voucherPage = pageUrl('pages/userModule/discountCoupon/zfcoupondetail', { id: voucherId })
  notifyUser(userId, '你抽中的消费券到了', voucherPage)
  return voucherId
}

/** A user's reservation for the pickup card draw. The prize is already set, but the user only sees it after drawing. */
interface PickupCardReservation extends PickupCardPrize {
  user_id: number
  hasDrawn: boolean
}
const pickupCardReservations = table('cardPlaces', (): PickupCardReservation[] => [
  { user_id: 101, hasDrawn: false, type: PickupCardPrizeType.pickupCard, money: 50, status: 0 },
  { user_id: 102, hasDrawn: true, type: PickupCardPrizeType.membership, money: 0, status: 1 },
  { user_id: 107, hasDrawn: false, type: PickupCardPrizeType.nothing, money: 0, status: 0 },
])

const findPickupCardReservation = (person: Person | undefined) =>
  pickupCardReservations.find(({ user_id }) => user_id === person?.id)

/** Sample prizes of the pickup card draw. Each new reservation gets the next prize in the list. */
const pickupCardPrizes = [
  { type: PickupCardPrizeType.pickupCard, money: 50, status: 0 },
  { type: PickupCardPrizeType.membership, money: 0, status: 0 },
  { type: PickupCardPrizeType.nothing, money: 0, status: 0 },
]

const cardBatch = {
  id: 6,
  image: getPageBackgroundPath('提货卡', '约一个名额，等着开奖', 'wrapped-gift.ticket', 'red'),
  position: '1320rpx',
  imageb: getPageBackgroundPath('提货卡', '填手机号就能参加', 'wrapped-gift.ticket', 'amber'),
  positionb: '1100rpx',
}

function reservePickupCard(person: Person) {
  if (findPickupCardReservation(person)) return refuse('你已经预约过了')
  const prize = pickupCardPrizes[pickupCardReservations.length % pickupCardPrizes.length]!
  pickupCardReservations.push({ user_id: person.id, hasDrawn: false, ...prize })
  return ok(null, '预约成功')
}

/** Returns the prize of a user's reservation, and marks the reservation as drawn. */
function drawPickupCardPrize(person: Person | undefined) {
  const reservation = findPickupCardReservation(person)
  if (!reservation) return refuse('你还没有预约')
  reservation.hasDrawn = true
  const { type, money, status } = reservation
  return ok({ type, money, status })
}

/** Gives a user the prize that they have drawn: a platform membership or a pickup card. */
function claimPickupCardPrize(person: Person | undefined) {
  const reservation = findPickupCardReservation(person)
  const hasWon = reservation?.hasDrawn && reservation.type !== PickupCardPrizeType.nothing
  if (!person || !hasWon) return refuse('没有可以领取的奖品')
  const isClaimed = reservation.status === 1
  if (isClaimed) return refuse('奖品已经领过了')
  reservation.status = 1
  if (reservation.type === PickupCardPrizeType.membership) {
    person.record.vip = 1
  } else {
    pickupCards.push({
      id: nextId(),
      user_id: person.id,
      // 0 means that the platform's mall accepts the card.
      merchant_id: 0,
      coupon_money: Number(reservation.money),
      status: 0,
    })
  }
  return ok(null, '领取成功')
}

/** Number of visits to the page that advertises the city vouchers. */
const promotionPageViews = keepAcrossReloads('publicityViews', () => ({ count: 0 }))

/** API methods for reserving and drawing city vouchers and pickup cards. */
export const campaignArea: Area = {
  coupon: {
    getBatch: () => ok(voucherCampaignId),
    getConsumeType: () => ok({ big: [], normal: voucherKinds }),
    getSubscribeType: () => ok(voucherCategories),
    getRule: () =>
      ok([
        {
          title: '餐饮消费券活动细则',
          content:
            '<p>人在重庆市内就能预约，每人每期一次。预约后到开奖页抽取，每天 6:00 到 22:00 开放。</p><p>抽中的券在参与商家扫码付款时抵扣，一次用一张，不找零，不兑现。</p>',
        },
      ]),
    getUserStatusEnd: requireLogin(({ batch }, { me }) => ok(findCityVoucherReservation(me, batch) ? 1 : 0)),
    upSubscribeEnd: requireLogin(({ consume_typeid, batch }, { me }) => {
      if (String(batch) !== voucherCampaignId) return refuse('没有这期活动')
      if (findCityVoucherReservation(me, batch)) return refuse('你已经预约过了')
      voucherReservations.push({ user_id: me.id, categoryId: Number(consume_typeid) })
      return ok(null, '预约成功')
    }),
    checkUserConsumeEnd: requireLogin(({ batch }, { me }) => {
      const hasDrawn = findCityVoucherReservation(me, batch)?.wonVoucherId !== undefined
      return ok(hasDrawn ? 1 : 0)
    }),
    lookSubscribeEnd: requireLogin(({ cid, batch }, { me }) => {
      const reservation = findCityVoucherReservation(me, batch)
      if (!reservation) return refuse('你没有预约本次活动')
      if (!cid) return refuse('没有本机识别码')
      reservation.wonVoucherId ??= drawCityVoucher(me.id, String(cid))
      const wonVoucher = cityVouchers.find(({ id }) => id === reservation.wonVoucherId)
      if (!wonVoucher) return ok({ is_get: 0 })
      const { consume_full_money, consume_money } = wonVoucher
      return ok({ is_get: 1, title: '餐饮', consume_full_money, consume_money })
    }),
  },
  ConsumeSubscribe: {
    changeNum: () => ok(++promotionPageViews.count),
  },
  couponMore: {
    shopCouponBatch: requireLogin((_fields, { me }) => {
      const [canDraw, canViewPrize, canReserve] = [0, 1, 2]
      const reservation = findPickupCardReservation(me)
      if (!reservation) return ok({ ...cardBatch, is_open: canReserve })
      return ok({ ...cardBatch, is_open: reservation.hasDrawn ? canViewPrize : canDraw })
    }),
    nowBatchStatus: requireLogin((_fields, { me }) => ok({ status: findPickupCardReservation(me) ? 1 : 2 })),
    subscribeFromBatchId: requireLogin((_fields, { me }) => reservePickupCard(me)),
    lookThirdsubscribeFromBatchId: requireLogin((_fields, { me }) => drawPickupCardPrize(me)),
    getThirdsubscribeFromBatchId: requireLogin((_fields, { me }) => claimPickupCardPrize(me)),

    // Methods for users who aren't logged in. Their phone number identifies them.
    shopCouponBatchNoToken: () => ok(cardBatch),
    subscribeFromBatchIdNoToken({ phone }) {
      const isValidPhone = /^1\d{10}$/.test(String(phone))
      return isValidPhone ? reservePickupCard(findOrCreatePerson(String(phone))) : refuse('请正确输入手机号')
    },
    lookThirdsubscribeFromBatchIdNoToken: ({ phone }) => drawPickupCardPrize(findPersonByMobile(phone)),
    getThirdsubscribeFromBatchIdNoToken: ({ phone }) => claimPickupCardPrize(findPersonByMobile(phone)),
  },
}
