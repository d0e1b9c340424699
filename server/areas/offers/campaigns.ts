import type { CardPrize } from '../../../src/areas/offers/promotions/campaignReplies.ts'
import { pageUrl } from '../../../src/runtime/pageUrl.ts'
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { keepAcrossReloads, nextId, table } from '../../tables.ts'
import { getPageBackgroundPath } from '../../pictures/paths.ts'
import { pickupCards } from '../../data/coupons.ts'
import { notify } from '../../data/notices.ts'
import { findPersonByMobile, findOrCreatePerson, type Person } from '../../data/people.ts'
import { giveVoucher, vouchers } from '../../data/valueBuy.ts'

/** A place in the city's draw of vouchers, and what came out of it. */
interface Reservation {
  user_id: number
  category: number
  /** The voucher that was won; 0 for none. Nothing as long as it wasn't drawn. */
  voucher?: number
}
const reservations = table('reservations', (): Reservation[] => [{ user_id: 101, category: 4 }])
const placeOf = (me: Person) => reservations.find((one) => one.user_id === me.id)

const kinds = [
  { consume_full_money: '50.00', consume_money: '20.00' },
  { consume_full_money: '100.00', consume_money: '50.00' },
  { consume_full_money: '200.00', consume_money: '100.00' },
  { consume_full_money: '300.00', consume_money: '150.00' },
]
const categories = [
  { id: 4, title: '任意类型', desc: '哪一类抽中都算', num: null },
  { id: 1, title: '中餐', desc: '小炒、火锅、做席', num: 1200 },
  { id: 2, title: '面馆和早点', desc: '早上六点起就能用', num: 500 },
  { id: 3, title: '咖啡和甜品', desc: '县城四家店', num: 300 },
]

/** Every second draw wins. */
const draws = table('voucherDraws', (): number[] => [])
function draw(place: Reservation, cid: string) {
  const wins = draws.push(place.user_id) % 2 === 1
  if (!wins) return 0
  const { consume_full_money, consume_money } = kinds[draws.length % 3]!
  const id = giveVoucher(place.user_id, Number(consume_money), Number(consume_full_money), cid)
  notify(place.user_id, '你抽中的消费券到了', pageUrl('pages/userModule/discountCoupon/zfcoupondetail', { id }))
  return id
}

/** A place in the draw of pickup cards. */
interface CardPlace extends CardPrize {
  user_id: number
  drawn: boolean
}
const prizes = [
  { type: 2, money: 50, status: 0 },
  { type: 1, money: 0, status: 0 },
  { type: 0, money: 0, status: 0 },
]
const cardPlaces = table('cardPlaces', (): CardPlace[] => [
  { user_id: 101, drawn: false, type: 2, money: 50, status: 0 },
  { user_id: 102, drawn: true, type: 1, money: 0, status: 1 },
  { user_id: 107, drawn: false, type: 0, money: 0, status: 0 },
])
const cardPlaceOf = (me: Person | undefined) => cardPlaces.find((one) => one.user_id === me?.id)

const batch = {
  id: 6,
  image: getPageBackgroundPath('提货卡', '约一个名额，等着开奖', 'wrapped-gift.ticket', 'red'),
  position: '1320rpx',
  imageb: getPageBackgroundPath('提货卡', '填手机号就能参加', 'wrapped-gift.ticket', 'amber'),
  positionb: '1100rpx',
}

function reserveCard(me: Person) {
  if (cardPlaceOf(me)) return refuse('你已经预约过了')
  cardPlaces.push({ user_id: me.id, drawn: false, ...prizes[cardPlaces.length % prizes.length]! })
  return ok(null, '预约成功')
}

function lookUp(me: Person | undefined) {
  const place = cardPlaceOf(me)
  if (!place) return refuse('你还没有预约')
  place.drawn = true
  const { type, money, status } = place
  return ok({ type, money, status })
}

function take(me: Person | undefined) {
  const place = cardPlaceOf(me)
  if (!me || !place?.drawn || !place.type) return refuse('没有可以领取的奖品')
  if (place.status) return refuse('奖品已经领过了')
  place.status = 1
  if (place.type === 1) me.record.vip = 1
  else {
    const coupon_money = Number(place.money)
    pickupCards.push({ id: nextId(pickupCards), user_id: me.id, merchant_id: 0, coupon_money, status: 0 })
  }
  return ok(null, '领取成功')
}

const views = keepAcrossReloads('publicityViews', () => ({ count: 0 }))

/** Reservations and draws: vouchers of the city, and pickup cards. */
export const campaignArea: Area = {
  coupon: {
    getConsumeType: () => ok({ big: [], normal: kinds }),
    getSubscribeType: () => ok(categories),
    getRule: () =>
      ok([
        {
          title: '餐饮消费券活动细则',
          content:
            '<p>人在重庆市内就能预约，每人每期一次。预约后到开奖页抽取，每天 6:00 到 22:00 开放。</p><p>抽中的券在参与商家扫码付款时抵扣，一次用一张，不找零，不兑现。</p>',
        },
      ]),
    getUserStatusEnd: requireLogin((_fields, { me }) => ok(placeOf(me) ? 1 : 0)),
    upSubscribeEnd: requireLogin(({ consume_typeid }, { me }) => {
      if (placeOf(me)) return refuse('你已经预约过了')
      reservations.push({ user_id: me.id, category: Number(consume_typeid) })
      return ok(null, '预约成功')
    }),
    checkUserConsumeEnd: requireLogin((_fields, { me }) => ok(placeOf(me)?.voucher === undefined ? 0 : 1)),
    lookSubscribeEnd: requireLogin(({ cid }, { me }) => {
      const place = placeOf(me)
      if (!place) return refuse('你没有预约本次活动')
      if (!cid) return refuse('没有本机识别码')
      place.voucher ??= draw(place, String(cid))
      const won = vouchers.find((one) => one.id === place.voucher)
      if (!won) return ok({ is_get: 0 })
      const { consume_full_money, consume_money } = won
      return ok({ is_get: 1, title: '餐饮', consume_full_money, consume_money })
    }),
  },
  ConsumeSubscribe: {
    changeNum: () => ok(++views.count),
  },
  couponMore: {
    shopCouponBatch: requireLogin((_fields, { me }) => {
      const place = cardPlaceOf(me)
      return ok({ ...batch, is_open: place ? Number(place.drawn) : 2 })
    }),
    nowBatchStatus: requireLogin((_fields, { me }) => ok({ status: cardPlaceOf(me) ? 1 : 2 })),
    subscribeFromBatchId: requireLogin((_fields, { me }) => reserveCard(me)),
    lookThirdsubscribeFromBatchId: requireLogin((_fields, { me }) => lookUp(me)),
    getThirdsubscribeFromBatchId: requireLogin((_fields, { me }) => take(me)),

    shopCouponBatchNoToken: () => ok(batch),
    subscribeFromBatchIdNoToken: ({ phone }) =>
      /^1\d{10}$/.test(String(phone)) ? reserveCard(findOrCreatePerson(String(phone))) : refuse('请正确输入手机号'),
    lookThirdsubscribeFromBatchIdNoToken: ({ phone }) => lookUp(findPersonByMobile(phone)),
    getThirdsubscribeFromBatchIdNoToken: ({ phone }) => take(findPersonByMobile(phone)),
  },
}
