import { toCents, toYuan } from '../../../src/common/money.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nowInSeconds } from '../../tables.ts'
import { registerOrderKind } from '../../pay.ts'
import { goodsCards, groupCoupons, pickupCards, platformCoupons, storedCards } from '../../data/coupons.ts'
import { cardShopId } from '../../data/market.ts'
import { addOrder, findOrderById } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { findShopById } from '../../data/shops.ts'

type PickupCard = (typeof pickupCards)[number]

/** Each kind has its own numbers for "unused", "used" and "expired". */
const stateOf = {
  stored: ({ over, cents }: (typeof storedCards)[number]) => (over ? 3 : cents ? 1 : 2),
  goods: ({ over, use_order_id }: (typeof goodsCards)[number]) => (over ? 2 : use_order_id ? 1 : 0),
}

const own = <Row extends { user_id: number }>(
  rows: Row[],
  me: Person,
  state?: (row: Row) => number,
  status?: unknown,
) => rows.filter((row) => row.user_id === me.id && (!state || state(row) === Number(status)))
const counted = <Row>(list: Row[]) => ({ list, count: list.length })

const asVoucher = ({ orders, coupon_money, merchant_id, consume_type = 3, ...card }: PickupCard) => ({
  ...card,
  consume_type,
  coupon_money,
  consume_money: coupon_money,
  merchant_id,
  classify_one: findShopById(merchant_id)?.classify_one ?? 0,
  pig_order_id: orders?.at(-1) ?? 0,
  pigid: card.id,
})

function settlement(id: unknown, me: Person) {
  const order = findOrderById(id)
  if (order?.user_id !== me.id) return undefined
  const { order_number, merchant_message_id, order_pay_way, create_time, order_price, discount } = order
  return {
    id: order.id,
    order_number,
    omerchant_name: merchant_message_id ? merchant_message_id.merchant_name : '',
    order_pay_way: String(order_pay_way),
    pay_time: Math.floor(new Date(create_time).getTime() / 1000),
    now_money: toYuan(toCents(order_price) + toCents(String(discount))),
    order_price,
  }
}
const settlements = (cards: PickupCard[], me: Person) =>
  cards.flatMap(({ orders = [] }) => orders.map((id) => settlement(id, me)!)).filter(Boolean)

/** New stored-value cards, all of one value. */
registerOrderKind(OrderKind.storedCard, {
  price({ card_money, card_num }: Fields) {
    const [cents, count] = [toCents(card_money), Number(card_num)]
    if (!(cents >= 100 && cents <= 100_000)) return '购买金额必须1-1000'
    return count >= 1 && count <= 5 ? cents * count : '一次最多买5张'
  },
  paid({ card_money, card_num }, me, cents) {
    for (let left = Number(card_num); left > 0; left--) {
      const serial = 8600_2200_0000 + storedCards.length
      storedCards.push({
        card_no: String(serial).replace(/(\d{4})(?=\d)/g, '$1 '),
        card_key: String(nowInSeconds() % 1_000_000).padStart(6, '0'),
        user_id: me.id,
        cents: toCents(card_money),
        over: false,
      })
    }
    return addOrder(me.id, { order_type: OrderKind.storedCard, cents, status: OrderState.done, shopId: cardShopId })
  },
})

const digits = (text: unknown) => String(text ?? '').replace(/\s/g, '')
const free = (card: { user_id: number }) => !card.user_id

/** The cards and vouchers that one holds. */
export const wallet: Area = {
  coupon: {
    couponMore: requireLogin(({ type, status }, { me }) => {
      const has = <Row extends { status: number }>(row: Row) => row.status
      if (Number(type) === 2) {
        const list = own(platformCoupons, me, has, status)
        return ok(counted(list.map((one) => ({ ...one, consume_money: one.coupon_money }))))
      }
      return ok({
        ...counted(own(pickupCards, me, has, status).map(asVoucher)),
        countc: own(storedCards, me, stateOf.stored, 1).length,
        countt: own(goodsCards, me, stateOf.goods, 0).length,
        countd: own(groupCoupons, me, has, 0).length,
      })
    }),
    couponThirdAll: requireLogin(({ status }, { me }) => {
      const all = own(pickupCards, me)
      const cards = { 99: all, 0: all.filter((one) => !one.status), 1: all.filter((one) => one.orders) }[Number(status)]
      const paid = settlements(cards ?? [], me)
      return ok({
        pigOrder: paid.length,
        pigOrderMoney: toYuan(paid.reduce((sum, { now_money }) => sum + toCents(now_money), 0)),
        list: cards?.map(asVoucher) ?? [],
      })
    }),
    getPigOrderList: requireLogin(({ pigid }, { me }) => {
      const cards = own(pickupCards, me).filter(({ id }) => id === Number(pigid))
      return cards.length ? ok(settlements(cards, me)) : refuse('没有找到提货卡')
    }),
    getPigOrderDetai: requireLogin(({ pig_order_id }, { me }) => {
      const order = settlement(pig_order_id, me)
      return order ? ok(order) : refuse('没有找到订单')
    }),
  },
  user: {
    cardList: requireLogin(({ status }, { me }) =>
      ok(
        counted(
          own(storedCards, me, stateOf.stored, status).map(({ card_no, cents }) => ({
            card_no,
            balance: toYuan(cents),
          })),
        ),
      ),
    ),
    ticketList: requireLogin(({ status }, { me }) =>
      ok(counted(own(goodsCards, me, stateOf.goods, status).map(({ jiaoyan_code, ...card }) => card))),
    ),
    myTuanzCoupon: requireLogin(({ status }, { me }) =>
      ok(counted(own(groupCoupons, me, (one) => one.status, status))),
    ),
    addCard: requireLogin(({ card_no, card_key }, { me }) => {
      const card = storedCards.find((one) => digits(one.card_no) === digits(card_no))
      if (card?.card_key !== String(card_key)) return refuse('卡号或密码不对')
      if (!free(card)) return refuse('这张卡已经绑定过了')
      card.user_id = me.id
      return ok(null, '绑定成功')
    }),
    /** The code on a printed card holds its number. */
    getStCard: requireLogin(({ qrcode }) => {
      const card = storedCards.find((one) => free(one) && digits(qrcode).includes(digits(one.card_no)))
      return card ? ok({ card_no: card.card_no, card_key: card.card_key }) : refuse('没有找到这张卡')
    }),
    addTicket: requireLogin(({ coupon_code, jiaoyan_code }, { me }) => {
      const card = goodsCards.find((one) => one.coupon_code === digits(coupon_code))
      if (card?.jiaoyan_code !== String(jiaoyan_code)) return refuse('卡号或核验码不对')
      if (!free(card)) return refuse('这张卡已经绑定过了')
      card.user_id = me.id
      return ok(null, '绑定成功')
    }),
    goodInfoFormTicket: requireLogin(({ coupon_code }, { me }) => {
      const card = own(goodsCards, me, stateOf.goods, 0).find((one) => one.coupon_code === coupon_code)
      return card ? ok({ id: card.good_id }) : refuse('这张卡不能兑换')
    }),
  },
}
