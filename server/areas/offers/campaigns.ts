import type { CardPrize } from '../../../src/areas/offers/promotions/campaignReplies.ts'
import { pageUrl } from '../../../src/runtime/pageUrl.ts'
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { keepAcrossReloads, nextId, table } from '../../tables.ts'
import { getPageBackgroundPath } from '../../pictures/paths.ts'
import { pickupCards } from '../../data/coupons.ts'
import { notifyUser } from '../../data/notices.ts'
import { findPersonByMobile, findOrCreatePerson, type Person } from '../../data/people.ts'
import { giveLotteryVoucherToUser, cityVouchers } from '../../data/valueBuy.ts'

/** A reservation that lets the user take part in the draw of city vouchers. */
interface VoucherReservation {
  user_id: number
  categoryId: number
  /** Id of the voucher that the user has won, or 0 if there was no prize. Undefined until the user draws. */
  wonVoucherId?: number
}
const voucherReservations = table('reservations', (): VoucherReservation[] => [{ user_id: 101, categoryId: 4 }])

const findVoucherReservation = (person: Person) => voucherReservations.find(({ user_id }) => user_id === person.id)

const voucherKinds = [
  { consume_full_money: '50.00', consume_money: '20.00' },
  { consume_full_money: '100.00', consume_money: '50.00' },
  { consume_full_money: '200.00', consume_money: '100.00' },
  { consume_full_money: '300.00', consume_money: '150.00' },
]
/** Users can only win these three kinds, because the draw page shows no others. */
const prizeVoucherKinds = voucherKinds.slice(0, 3)

const voucherCategories = [
  { id: 4, title: '任意类型', desc: '哪一类抽中都算', num: null },
  { id: 1, title: '中餐', desc: '小炒、火锅、做席', num: 1200 },
  { id: 2, title: '面馆和早点', desc: '早上六点起就能用', num: 500 },
  { id: 3, title: '咖啡和甜品', desc: '县城四家店', num: 300 },
]

/** Ids of the users who have drawn so far. */
const voucherDraws = table('voucherDraws', (): number[] => [])

/**
 * Draws a voucher for a user. Returns its id, or 0 if the user wins nothing. Every second draw wins.
 * `phoneId` identifies the phone on which the voucher can be used.
 */
function drawVoucher(userId: number, phoneId: string) {
  const drawCount = voucherDraws.push(userId)
  const hasWon = drawCount % 2 === 1
  if (!hasWon) return 0

  const { consume_full_money, consume_money } = prizeVoucherKinds[drawCount % prizeVoucherKinds.length]!
  const voucherId = giveLotteryVoucherToUser(userId, Number(consume_money), Number(consume_full_money), phoneId)
  const voucherPage = pageUrl('pages/userModule/discountCoupon/zfcoupondetail', { id: voucherId })
  notifyUser(userId, '你抽中的消费券到了', voucherPage)
  return voucherId
}

/** A reservation that lets the user take part in the draw of pickup cards. It contains the prize from the start. */
interface CardReservation extends CardPrize {
  user_id: number
  hasDrawn: boolean
}
const cardReservations = table('cardPlaces', (): CardReservation[] => [
  { user_id: 101, hasDrawn: false, type: 2, money: 50, status: 0 },
  { user_id: 102, hasDrawn: true, type: 1, money: 0, status: 1 },
  { user_id: 107, hasDrawn: false, type: 0, money: 0, status: 0 },
])

const findCardReservation = (person: Person | undefined) =>
  cardReservations.find(({ user_id }) => user_id === person?.id)

/** New reservations get these prizes in turn. */
const cardPrizes = [
  { type: 2, money: 50, status: 0 },
  { type: 1, money: 0, status: 0 },
  { type: 0, money: 0, status: 0 },
]

const cardBatch = {
  id: 6,
  image: getPageBackgroundPath('提货卡', '约一个名额，等着开奖', 'wrapped-gift.ticket', 'red'),
  position: '1320rpx',
  imageb: getPageBackgroundPath('提货卡', '填手机号就能参加', 'wrapped-gift.ticket', 'amber'),
  positionb: '1100rpx',
}

function reservePickupCard(person: Person) {
  if (findCardReservation(person)) return refuse('你已经预约过了')
  const prize = cardPrizes[cardReservations.length % cardPrizes.length]!
  cardReservations.push({ user_id: person.id, hasDrawn: false, ...prize })
  return ok(null, '预约成功')
}

/** Draws for a person who has reserved a pickup card, and returns the prize. Later calls return the same prize. */
function drawCardPrize(person: Person | undefined) {
  const reservation = findCardReservation(person)
  if (!reservation) return refuse('你还没有预约')
  reservation.hasDrawn = true
  const { type, money, status } = reservation
  return ok({ type, money, status })
}

/** Hands over the prize from the draw of pickup cards: a platform membership or a pickup card. */
function claimCardPrize(person: Person | undefined) {
  const reservation = findCardReservation(person)
  if (!person || !reservation?.hasDrawn || !reservation.type) return refuse('没有可以领取的奖品')
  if (reservation.status) return refuse('奖品已经领过了')
  reservation.status = 1
  if (reservation.type === 1) {
    person.record.vip = 1
  } else {
    pickupCards.push({
      id: nextId(pickupCards),
      user_id: person.id,
      merchant_id: 0,
      coupon_money: Number(reservation.money),
      status: 0,
    })
  }
  return ok(null, '领取成功')
}

/** How often people have opened the page that promotes the city vouchers. */
const promotionPageViews = keepAcrossReloads('publicityViews', () => ({ count: 0 }))

/** Reservations and draws of city vouchers and pickup cards. */
export const campaignArea: Area = {
  coupon: {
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
    getUserStatusEnd: requireLogin((_fields, { me }) => ok(findVoucherReservation(me) ? 1 : 0)),
    upSubscribeEnd: requireLogin(({ consume_typeid }, { me }) => {
      if (findVoucherReservation(me)) return refuse('你已经预约过了')
      voucherReservations.push({ user_id: me.id, categoryId: Number(consume_typeid) })
      return ok(null, '预约成功')
    }),
    checkUserConsumeEnd: requireLogin((_fields, { me }) => {
      const hasDrawn = findVoucherReservation(me)?.wonVoucherId !== undefined
      return ok(hasDrawn ? 1 : 0)
    }),
    lookSubscribeEnd: requireLogin(({ cid }, { me }) => {
      const reservation = findVoucherReservation(me)
      if (!reservation) return refuse('你没有预约本次活动')
      if (!cid) return refuse('没有本机识别码')
      reservation.wonVoucherId ??= drawVoucher(me.id, String(cid))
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
      const reservation = findCardReservation(me)
      return ok({ ...cardBatch, is_open: reservation ? Number(reservation.hasDrawn) : 2 })
    }),
    nowBatchStatus: requireLogin((_fields, { me }) => ok({ status: findCardReservation(me) ? 1 : 2 })),
    subscribeFromBatchId: requireLogin((_fields, { me }) => reservePickupCard(me)),
    lookThirdsubscribeFromBatchId: requireLogin((_fields, { me }) => drawCardPrize(me)),
    getThirdsubscribeFromBatchId: requireLogin((_fields, { me }) => claimCardPrize(me)),

    shopCouponBatchNoToken: () => ok(cardBatch),
    subscribeFromBatchIdNoToken({ phone }) {
      const isValidPhone = /^1\d{10}$/.test(String(phone))
      return isValidPhone ? reservePickupCard(findOrCreatePerson(String(phone))) : refuse('请正确输入手机号')
    },
    lookThirdsubscribeFromBatchIdNoToken: ({ phone }) => drawCardPrize(findPersonByMobile(phone)),
    getThirdsubscribeFromBatchIdNoToken: ({ phone }) => claimCardPrize(findPersonByMobile(phone)),
  },
}
