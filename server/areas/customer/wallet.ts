import { toCents, toYuan } from '../../../src/common/money.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nowInSeconds } from '../../tables.ts'
import { registerOrderKind } from '../../pay.ts'
import { productCards, groupLeaderCoupons, pickupCards, platformCoupons, storedCards } from '../../data/coupons.ts'
import { cardShopId } from '../../data/stalls.ts'
import { addOrder, findOrderById } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { findShopById } from '../../data/shops.ts'

type PickupCard = (typeof pickupCards)[number]

/** Returns the `status` that the app uses for unused (1), used (2) and expired (3) stored-value cards. */
function getStoredCardStatus({ over: isExpired, cents }: (typeof storedCards)[number]) {
  if (isExpired) return 3
  return cents ? 1 : 2
}
/** Returns the `status` that the app uses for unused (0), used (1) and expired (2) product cards. */
function getProductCardStatus({ over: isExpired, use_order_id }: (typeof productCards)[number]) {
  if (isExpired) return 2
  return use_order_id ? 1 : 0
}

const getOwnRows = <Row extends { user_id: number }>(rows: Row[], user: Person) =>
  rows.filter((row) => row.user_id === user.id)
const getOwnRowsWithStatus = <Row extends { user_id: number; status: number }>(
  rows: Row[],
  user: Person,
  status: unknown,
) => getOwnRows(rows, user).filter((row) => row.status === Number(status))
const getOwnStoredCards = (user: Person, status: unknown) =>
  getOwnRows(storedCards, user).filter((card) => getStoredCardStatus(card) === Number(status))
const getOwnProductCards = (user: Person, status: unknown) =>
  getOwnRows(productCards, user).filter((card) => getProductCardStatus(card) === Number(status))

const toCountedList = <Row>(list: Row[]) => ({ list, count: list.length })

/** Converts a pickup card to the record that the app's wallet expects. */
const toVoucherRecord = ({ orders, coupon_money, merchant_id, consume_type = 3, ...card }: PickupCard) => ({
  ...card,
  consume_type,
  coupon_money,
  consume_money: coupon_money,
  merchant_id,
  classify_one: findShopById(merchant_id)?.classify_one ?? 0,
  pig_order_id: orders?.at(-1) ?? 0,
  pigid: card.id,
})

/** Returns one of the user's orders as a settlement order, or undefined if the user has no such order. */
function findSettlementOrder(id: unknown, user: Person) {
  const order = findOrderById(id)
  if (order?.user_id !== user.id) return undefined
  const { order_number, merchant_message_id: shop, order_pay_way, create_time, order_price, discount } = order
  return {
    id: order.id,
    order_number,
    omerchant_name: shop ? shop.merchant_name : '',
    order_pay_way: String(order_pay_way),
    pay_time: Math.floor(new Date(create_time).getTime() / 1000),
    now_money: toYuan(toCents(order_price) + toCents(String(discount))),
    order_price,
  }
}

/** Returns the orders that were paid for with these pickup cards. */
function getSettlementOrders(cards: PickupCard[], user: Person) {
  const orderIds = cards.flatMap(({ orders = [] }) => orders)
  return orderIds.map((id) => findSettlementOrder(id, user)).filter((order) => order !== undefined)
}

registerOrderKind(OrderKind.storedCard, {
  getPriceOrError({ card_money, card_num }: Fields) {
    const [cents, count] = [toCents(card_money), Number(card_num)]
    const isValidValue = cents >= 100 && cents <= 100_000
    if (!isValidValue) return '购买金额必须1-1000'
    return count >= 1 && count <= 5 ? cents * count : '一次最多买5张'
  },
  onPaid({ card_money, card_num }, me, cents) {
    for (let index = 0; index < Number(card_num); index++) {
      const cardNumber = String(8600_2200_0000 + storedCards.length)
      storedCards.push({
        // Separate groups of four digits, as on a printed card.
        card_no: cardNumber.replace(/(\d{4})(?=\d)/g, '$1 '),
        card_key: String(nowInSeconds() % 1_000_000).padStart(6, '0'),
        user_id: me.id,
        cents: toCents(card_money),
        over: false,
      })
    }
    return addOrder(me.id, { order_type: OrderKind.storedCard, cents, status: OrderState.done, shopId: cardShopId })
  },
})

const removeSpaces = (text: unknown) => String(text ?? '').replace(/\s/g, '')
const isUnbound = (card: { user_id: number }) => !card.user_id

export const walletArea: Area = {
  coupon: {
    couponMore: requireLogin(({ type, status }, { me }) => {
      // Type 2 requests the platform's coupons, and type 3 the pickup cards.
      if (Number(type) === 2) {
        const coupons = getOwnRowsWithStatus(platformCoupons, me, status)
        return ok(toCountedList(coupons.map((coupon) => ({ ...coupon, consume_money: coupon.coupon_money }))))
      }
      return ok({
        ...toCountedList(getOwnRowsWithStatus(pickupCards, me, status).map(toVoucherRecord)),
        countc: getOwnStoredCards(me, 1).length,
        countt: getOwnProductCards(me, 0).length,
        countd: getOwnRowsWithStatus(groupLeaderCoupons, me, 0).length,
      })
    }),
    couponThirdAll: requireLogin(({ status }, { me }) => {
      const allCards = getOwnRows(pickupCards, me)
      const cardsByFilter: Record<number, PickupCard[]> = {
        99: allCards,
        0: allCards.filter((card) => !card.status),
        1: allCards.filter((card) => card.orders),
      }
      const cards = cardsByFilter[Number(status)] ?? []
      const paidOrders = getSettlementOrders(cards, me)
      return ok({
        pigOrder: paidOrders.length,
        pigOrderMoney: toYuan(paidOrders.reduce((sum, { now_money }) => sum + toCents(now_money), 0)),
        list: cards.map(toVoucherRecord),
      })
    }),
    getPigOrderList: requireLogin(({ pigid }, { me }) => {
      const card = getOwnRows(pickupCards, me).find(({ id }) => id === Number(pigid))
      return card ? ok(getSettlementOrders([card], me)) : refuse('没有找到提货卡')
    }),
    getPigOrderDetai: requireLogin(({ pig_order_id }, { me }) => {
      const order = findSettlementOrder(pig_order_id, me)
      return order ? ok(order) : refuse('没有找到订单')
    }),
  },
  user: {
    cardList: requireLogin(({ status }, { me }) => {
      const cards = getOwnStoredCards(me, status)
      return ok(toCountedList(cards.map(({ card_no, cents }) => ({ card_no, balance: toYuan(cents) }))))
    }),
    ticketList: requireLogin(({ status }, { me }) => {
      // Don't send the check code, which proves that somebody has the printed card.
      const cards = getOwnProductCards(me, status).map(({ jiaoyan_code, ...card }) => card)
      return ok(toCountedList(cards))
    }),
    myTuanzCoupon: requireLogin(({ status }, { me }) =>
      ok(toCountedList(getOwnRowsWithStatus(groupLeaderCoupons, me, status))),
    ),
    addCard: requireLogin(({ card_no, card_key }, { me }) => {
      const card = storedCards.find((row) => removeSpaces(row.card_no) === removeSpaces(card_no))
      if (card?.card_key !== String(card_key)) return refuse('卡号或密码不对')
      if (!isUnbound(card)) return refuse('这张卡已经绑定过了')
      card.user_id = me.id
      return ok(null, '绑定成功')
    }),
    /** Finds a stored-value card by its printed QR code, which contains the card number. */
    getStCard: requireLogin(({ qrcode }) => {
      const code = removeSpaces(qrcode)
      const card = storedCards.find((row) => isUnbound(row) && code.includes(removeSpaces(row.card_no)))
      return card ? ok({ card_no: card.card_no, card_key: card.card_key }) : refuse('没有找到这张卡')
    }),
    addTicket: requireLogin(({ coupon_code, jiaoyan_code }, { me }) => {
      const card = productCards.find((row) => row.coupon_code === removeSpaces(coupon_code))
      if (card?.jiaoyan_code !== String(jiaoyan_code)) return refuse('卡号或核验码不对')
      if (!isUnbound(card)) return refuse('这张卡已经绑定过了')
      card.user_id = me.id
      return ok(null, '绑定成功')
    }),
    goodInfoFormTicket: requireLogin(({ coupon_code }, { me }) => {
      const card = getOwnProductCards(me, 0).find((row) => row.coupon_code === coupon_code)
      return card ? ok({ id: card.good_id }) : refuse('这张卡不能兑换')
    }),
  },
}
