import { toCents, toYuan } from '../../../src/common/money.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { productCards, groupLeaderCoupons, pickupCards, platformCoupons, storedCards } from '../../data/coupons.ts'
import { addOrder, findOrderById } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { findShopById } from '../../data/shops.ts'
import { cardShopId } from '../../data/stalls.ts'
import { registerOrderKind } from '../../pay.ts'
import { nowInSeconds } from '../../tables.ts'

type PickupCard = (typeof pickupCards)[number]

// The app uses different status codes for each type of card.
const StoredCardStatus = { unused: 1, used: 2, expired: 3 }
const ProductCardStatus = { unused: 0, used: 1, expired: 2 }
const unusedGroupCoupon = 0

/** Returns the status of a stored-value card. It counts as used once nothing is left of its value. */
function getStoredCardStatus({ over: isExpired, cents: remainingCents }: (typeof storedCards)[number]) {
  if (isExpired) return StoredCardStatus.expired
  return remainingCents ? StoredCardStatus.unused : StoredCardStatus.used
}
/** Returns the status of a product card. It counts as used once the user has ordered the product with it. */
function getProductCardStatus({ over: isExpired, use_order_id: orderId }: (typeof productCards)[number]) {
  if (isExpired) return ProductCardStatus.expired
  return orderId ? ProductCardStatus.used : ProductCardStatus.unused
}

const getRowsOfUser = <Row extends { user_id: number }>(rows: Row[], user: Person) =>
  rows.filter((row) => row.user_id === user.id)
const getRowsOfUserWithStatus = <Row extends { user_id: number; status: number }>(
  rows: Row[],
  user: Person,
  status: unknown,
) => getRowsOfUser(rows, user).filter((row) => row.status === Number(status))
const getStoredCardsOfUser = (user: Person, status: unknown) =>
  getRowsOfUser(storedCards, user).filter((card) => getStoredCardStatus(card) === Number(status))
const getProductCardsOfUser = (user: Person, status: unknown) =>
  getRowsOfUser(productCards, user).filter((card) => getProductCardStatus(card) === Number(status))

const toListWithCount = <Row>(list: Row[]) => ({ list, count: list.length })

/** The `consume_type` of ordinary pickup cards. Type 1 stands for small discount coupons. */
const ordinaryCardType = 3

/** Converts a pickup card to the record that the API returns. The app only uses the `pig…` fields for pork cards. */
const toPickupCardRecord = ({ orders, coupon_money, merchant_id, consume_type, ...card }: PickupCard) => ({
  ...card,
  consume_type: consume_type ?? ordinaryCardType,
  coupon_money,
  consume_money: coupon_money,
  merchant_id,
  classify_one: findShopById(merchant_id)?.classify_one ?? 0,
  pig_order_id: orders?.at(-1) ?? 0,
  pigid: card.id,
})

/** Summarizes how one of the user's orders was paid. Returns undefined if the user has no order with this ID. */
function findOrderPaymentSummary(id: unknown, user: Person) {
  const order = findOrderById(id)
  if (order?.user_id !== user.id) return undefined
  const { order_number, merchant_message_id: shop, order_pay_way, create_time, order_price, discount } = order
  const priceBeforeDiscount = toYuan(toCents(order_price) + toCents(String(discount)))
  return {
    id: order.id,
    order_number,
    omerchant_name: shop ? shop.merchant_name : '',
    order_pay_way: String(order_pay_way),
    pay_time: Math.floor(new Date(create_time).getTime() / 1000),
    now_money: priceBeforeDiscount,
    order_price,
  }
}

/** Returns the payment summaries of all orders that the user paid for with these pickup cards. */
function getOrdersPaidWithCards(cards: PickupCard[], user: Person) {
  const orderIds = cards.flatMap(({ orders = [] }) => orders)
  return orderIds.map((id) => findOrderPaymentSummary(id, user)).filter((order) => order !== undefined)
}

registerOrderKind(OrderKind.storedCard, {
  getPriceOrError({ card_money, card_num }: Fields) {
    const centsPerCard = toCents(card_money)
    const cardCount = Number(card_num)
    const isValidValue = centsPerCard >= 100 && centsPerCard <= 100_000
    if (!isValidValue) return '购买金额必须1-1000'
    const isValidCount = cardCount >= 1 && cardCount <= 5
    return isValidCount ? centsPerCard * cardCount : '一次最多买5张'
  },
  onPaid({ card_money, card_num }, me, cents) {
    for (let index = 0; index < Number(card_num); index++) {
      const cardNumber = String(8600_2200_0000 + storedCards.length)
      storedCards.push({
        // Insert a space after every four digits, as on a printed card.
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
/** Returns whether a user has already added the printed card to a wallet. */
const isCardBound = (card: { user_id: number }) => Boolean(card.user_id)

export const walletArea: Area = {
  coupon: {
    couponMore: requireLogin(({ type, status }, { me }) => {
      // The app requests platform coupons with type 2, and pickup cards with type 3.
      const requestsPlatformCoupons = Number(type) === 2
      if (requestsPlatformCoupons) {
        const coupons = getRowsOfUserWithStatus(platformCoupons, me, status)
        return ok(toListWithCount(coupons.map((coupon) => ({ ...coupon, consume_money: coupon.coupon_money }))))
      }
      return ok({
        ...toListWithCount(getRowsOfUserWithStatus(pickupCards, me, status).map(toPickupCardRecord)),
        countc: getStoredCardsOfUser(me, StoredCardStatus.unused).length,
        countt: getProductCardsOfUser(me, ProductCardStatus.unused).length,
        countd: getRowsOfUserWithStatus(groupLeaderCoupons, me, unusedGroupCoupon).length,
      })
    }),
    couponThirdAll: requireLogin(({ status }, { me }) => {
      const allCards = getRowsOfUser(pickupCards, me)
      // The page for card statistics sends 99 for all cards, 0 for unused and 1 for used cards.
      const cardsByFilter: Record<number, PickupCard[]> = {
        99: allCards,
        0: allCards.filter((card) => !card.status),
        1: allCards.filter((card) => card.orders),
      }
      const cards = cardsByFilter[Number(status)] ?? []
      const paidOrders = getOrdersPaidWithCards(cards, me)
      return ok({
        pigOrder: paidOrders.length,
        pigOrderMoney: toYuan(paidOrders.reduce((sum, { now_money }) => sum + toCents(now_money), 0)),
        list: cards.map(toPickupCardRecord),
      })
    }),
    getPigOrderList: requireLogin(({ pigid }, { me }) => {
      const card = getRowsOfUser(pickupCards, me).find(({ id }) => id === Number(pigid))
      return card ? ok(getOrdersPaidWithCards([card], me)) : refuse('没有找到提货卡')
    }),
    getPigOrderDetai: requireLogin(({ pig_order_id }, { me }) => {
      const order = findOrderPaymentSummary(pig_order_id, me)
      return order ? ok(order) : refuse('没有找到订单')
    }),
  },
  user: {
    cardList: requireLogin(({ status }, { me }) => {
      const cards = getStoredCardsOfUser(me, status)
      return ok(toListWithCount(cards.map(({ card_no, cents }) => ({ card_no, balance: toYuan(cents) }))))
    }),
    ticketList: requireLogin(({ status }, { me }) => {
      // Omit the check code (`jiaoyan_code`). Users prove with it that they have the printed card.
      const cards = getProductCardsOfUser(me, status).map(({ jiaoyan_code, ...card }) => card)
      return ok(toListWithCount(cards))
    }),
    myTuanzCoupon: requireLogin(({ status }, { me }) =>
      ok(toListWithCount(getRowsOfUserWithStatus(groupLeaderCoupons, me, status))),
    ),
    addCard: requireLogin(({ card_no, card_key }, { me }) => {
      const card = storedCards.find((row) => removeSpaces(row.card_no) === removeSpaces(card_no))
      if (card?.card_key !== String(card_key)) return refuse('卡号或密码不对')
      if (isCardBound(card)) return refuse('这张卡已经绑定过了')
      card.user_id = me.id
      return ok(null, '绑定成功')
    }),
    /** Finds an unbound stored-value card by the text of its QR code, which contains the card number. */
    getStCard: requireLogin(({ qrcode }) => {
      const code = removeSpaces(qrcode)
      const card = storedCards.find((row) => !isCardBound(row) && code.includes(removeSpaces(row.card_no)))
      return card ? ok({ card_no: card.card_no, card_key: card.card_key }) : refuse('没有找到这张卡')
    }),
    addTicket: requireLogin(({ coupon_code, jiaoyan_code }, { me }) => {
      const card = productCards.find((row) => row.coupon_code === removeSpaces(coupon_code))
      if (card?.jiaoyan_code !== String(jiaoyan_code)) return refuse('卡号或核验码不对')
      if (isCardBound(card)) return refuse('这张卡已经绑定过了')
      card.user_id = me.id
      return ok(null, '绑定成功')
    }),
    goodInfoFormTicket: requireLogin(({ coupon_code }, { me }) => {
      const card = getProductCardsOfUser(me, ProductCardStatus.unused).find((row) => row.coupon_code === coupon_code)
      return card ? ok({ id: card.good_id }) : refuse('这张卡不能兑换')
    }),
  },
}
