import { isMobileNumber } from '../../../src/common/checks.ts'
import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, refuse, requireLogin, type Area } from '../../area.ts'
import { claimOffers, getClaimablePartnerCards } from '../../data/claims.ts'
import { pickupCards } from '../../data/coupons.ts'
import { notifyUser } from '../../data/notices.ts'
import { addOrder, findOrderById } from '../../data/orders.ts'
import { findPersonByMobile } from '../../data/people.ts'
import { registerOrderKind } from '../../pay.ts'
import { nextId, nowInSeconds, table, formatHoursAgo } from '../../tables.ts'

/** A gift card that a user has sent to a phone number. */
interface Gift {
  id: number
  /** Id of the sender. */
  user_id: number
  /** Name of the recipient. */
  user_name: string
  user_phone: string
  /** Greeting for the recipient. */
  descc: string
  money: string
  send_name: string
  send_phone: string
  create_at: string
  /** Id of the sender's order for the gift card. Missing in the sample data. */
  order_id?: number
  /** Id of the pickup card that the recipient got by accepting the gift card. Missing until then. */
  card_id?: number
  isRefunded?: boolean
}

const toLin = { user_name: '小满', user_phone: '13800000001' }
const fromLin = { user_id: 101, send_name: '林小满', send_phone: '13800000001' }
const fromZhou = { user_id: 102, send_name: '周德海', send_phone: '13800000002' }

const gifts = table('gifts', (): Gift[] =>
  [
    { ...toLin, ...fromZhou, hours: 3, money: '88', descc: '新米刚碾好，有空来店里挑两袋，顺便坐坐喝口茶。' },
    { ...toLin, ...fromZhou, hours: 200, money: '100', descc: '搬新家，添点年货。', card_id: 784 },
    { ...toLin, ...fromZhou, hours: 2000, money: '100', descc: '中秋团圆。', card_id: 787 },
    { ...toLin, ...fromZhou, hours: 3000, money: '20', descc: '端午安康。', isRefunded: true },
    {
      ...fromLin,
      hours: 20,
      user_name: '何老师',
      user_phone: '13800000008',
      money: '66',
      descc: '谢谢你教我女儿写字。',
    },
    {
      ...fromLin,
      hours: 70,
      user_name: '陈阿婆',
      user_phone: '13800000007',
      money: '50',
      descc: '天冷，买点热乎的。',
      card_id: 801,
    },
    {
      ...fromLin,
      hours: 900,
      user_name: '春生哥',
      user_phone: '13800000003',
      money: '30',
      descc: '生日快乐。',
      card_id: 802,
    },
    {
      ...fromLin,
      hours: 2500,
      user_name: '许师傅',
      user_phone: '13800000005',
      money: '40',
      descc: '门修得真好。',
      isRefunded: true,
    },
    {
      ...fromZhou,
      hours: 30,
      user_name: '何老师',
      user_phone: '13800000008',
      money: '45',
      descc: '给孩子们买些本子。',
    },
  ].map(({ hours, ...gift }, index) => ({ id: 901 + index, ...gift, create_at: formatHoursAgo(hours) })),
)

/** Status codes that the app expects for gift cards. */
const giftStatus = { notAccepted: 0, accepted: 1, used: 2, refunded: 3 }

function getGiftCardStatus({ card_id, isRefunded }: Gift) {
  if (isRefunded) return giftStatus.refunded
  // The recipient gets a pickup card by accepting the gift.
  const pickupCard = pickupCards.find(({ id }) => id === card_id)
  if (!pickupCard) return giftStatus.notAccepted
  const isPickupCardUnused = pickupCard.status === 0
  return isPickupCardUnused ? giftStatus.accepted : giftStatus.used
}

/** Converts a stored gift card to the record that the API returns. `num` is the number of cards, which is always 1. */
function toGiftCardRecord(gift: Gift) {
  const { order_id, card_id, isRefunded, ...visibleFields } = gift
  return { ...visibleFields, num: 1, status: getGiftCardStatus(gift) }
}

registerOrderKind(OrderKind.pickupCard, {
  getPriceOrError({ money, toUserPhone, descc }) {
    if (!isMobileNumber(String(toUserPhone))) return '收礼人手机号不对'
    if (!descc) return '请写祝福语'
    return toCents(money) || '金额不对'
  },
  onPaid({ toUserName = '', toUserPhone, descc, sendName, sendPhone }, me, cents) {
    const order_id = addOrder(me.id, { order_type: OrderKind.pickupCard, cents, status: OrderState.sent })
    gifts.unshift({
      id: nextId(),
      user_id: me.id,
      user_name: toUserName,
      user_phone: String(toUserPhone),
      descc,
      money: toYuan(cents),
      send_name: sendName,
      send_phone: String(sendPhone),
      create_at: formatTime(nowInSeconds()),
      order_id,
    })
    notifyUser(findPersonByMobile(toUserPhone)?.id, '有人送了你一张礼品卡', '/pages/userModule/gift/giftList')
    return order_id
  },
})

export const giftArea: Area = {
  user: {
    userThList: requireLogin((_fields, { me }) =>
      ok(gifts.filter(({ user_id }) => user_id === me.id).map((gift) => ({ coupon_info: toGiftCardRecord(gift) }))),
    ),
  },
  couponMore: {
    thirdCouponList: requireLogin(({ phone }, { me }) => {
      // A request without a phone number asks for the cards that partner companies give away.
      if (!phone) return ok(getClaimablePartnerCards(me))
      const receivedGifts = gifts.filter(({ user_phone }) => user_phone === me.mobile)
      return ok(receivedGifts.map(toGiftCardRecord))
    }),
    getThird: requireLogin(({ id, realPhone }, { me }) => {
      // A request without a phone number claims a partner company's card instead of a gift card.
      if (!realPhone) return claimOffers('partner', me, id)
      const gift = gifts.find((row) => row.id === Number(id))
      if (gift?.user_phone !== me.mobile || String(realPhone) !== me.mobile) return refuse('这张礼品卡不是送给你的')
      if (getGiftCardStatus(gift) !== giftStatus.notAccepted) return refuse('这张礼品卡已经领过了')
      gift.card_id = nextId()
      pickupCards.push({
        id: gift.card_id,
        user_id: me.id,
        merchant_id: 0,
        coupon_money: Number(gift.money),
        status: 0,
        descc: gift.descc,
      })
      const order = findOrderById(gift.order_id)
      if (order) order.status = OrderState.done
      return ok(null, '领取成功')
    }),
    getCouponInfoFromMessageId: requireLogin(({ id }, { me }) => {
      const gift = gifts.find((row) => row.id === Number(id))
      const canSeeGift = gift && (gift.user_id === me.id || gift.user_phone === me.mobile)
      return canSeeGift ? ok(toGiftCardRecord(gift)) : refuse('没有找到这张礼品卡')
    }),
  },
}
