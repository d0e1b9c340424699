import { toCents, toYuan } from '../../../src/common/money.ts'
import { formatTime } from '../../../src/common/time.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { OrderState } from '../../../src/records/orderState.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { registerOrderKind, payFromCards, orderFeeKind, notifySeller } from '../../pay.ts'
import { feedOrders, storeFeed } from '../farm/feeding.ts'
import { driverPaidBy, upToDate as passOnFreight } from '../freight/orders.ts'
import { cart } from './cart.ts'
import { payCommission } from '../../data/commissions.ts'
import { goodsCards, groupCoupons, pickupCards, redeemCards } from '../../data/coupons.ts'
import { findAddress } from '../../data/addresses.ts'
import { isCertified } from '../../data/diners.ts'
import { findFee } from '../../data/fees.ts'
import { findProductById, isInFlashSale, isOnSale, reduceStock, getStock, type Product } from '../../data/products.ts'
import { addOrder, findOrderById } from '../../data/orders.ts'
import { findPersonById, toPublicRecord, type Person } from '../../data/people.ts'
import { reviews } from '../../data/reviews.ts'
import { findShopById } from '../../data/shops.ts'
import { couponsOnSale, giveCoupon } from '../../data/valueBuy.ts'

interface Line {
  id: number
  norm_id: number | string
  num: number | string
  /** What the buyer was shown for one. */
  money: number | string
}

/** The mini program sends lists as texts: goods as JSON, ids joined with commas. */
export const linesOf = (list: unknown) => (typeof list === 'string' ? JSON.parse(list || '[]') : (list ?? [])) as Line[]
const idsOf = (list: unknown) =>
  String(list ?? '')
    .split(',')
    .filter(Boolean)
    .map(Number)

/** Every price that a goods has just now, in cents, the regular one first. */
function prices(goods: Product, norm_id: unknown) {
  const { good_price, activity_price, kill_price, goodNorm } = goods
  const norm = goodNorm.find(({ id }) => id === Number(norm_id))
  const flash = isInFlashSale(goods) ? toCents(kill_price as number) : 0
  const own = norm ? [norm.price] : [good_price, activity_price as number]
  return [...own.map(toCents), flash].filter((cents) => cents > 0)
}

/** What a buyer applies to his order. */
function applied({ user_third_coupon_id, shop_id }: Fields, me: Person) {
  const ids = idsOf(user_third_coupon_id)
  const used = [...pickupCards, ...groupCoupons].filter(
    (one) => ids.includes(one.id) && one.user_id === me.id && one.status === 0 && one.merchant_id === Number(shop_id),
  )
  return { used, missing: used.length < ids.length, off: used.reduce((sum, one) => sum + toCents(one.coupon_money), 0) }
}

/** The sum of an order, what a member saves on it, and its lines with the price of one, in cents; or what is wrong with it. */
export function count(lines: Line[], shopId: unknown, me: Person, off = 0) {
  if (!lines.length) return '订单里没有商品'
  let [sum, saving] = [0, 0]
  const priced: (Line & { cents: number })[] = []
  for (const line of lines) {
    const { id, norm_id, num, money } = line
    const goods = findProductById(id)
    if (!goods || !isOnSale(goods) || goods.merchant_message_id !== Number(shopId)) return '商品已下架'
    if (!Number.isInteger(Number(num)) || Number(num) < 1) return '数量不对'
    if (Number(num) > getStock(goods, norm_id)) return '库存不够了'
    const known = prices(goods, norm_id)
    // A flash sale names what is left of its sum after the coupons.
    const cents = known.find((one) => one === toCents(money) || one * Number(num) - off === toCents(money))
    if (!cents) return '商品价格已经变了，请重新下单'
    sum += cents * Number(num)
    priced.push({ ...line, cents })
    if (me.record.vip !== 1 || Number(norm_id)) continue
    saving += Math.round((toCents(goods.good_price) * (100 - goods.vip_scale) * Number(num)) / 100)
  }
  return { sum, saving, lines: priced }
}

export type Counted = Exclude<ReturnType<typeof count>, string>

/** What was bought is no longer in the cart, nor in the shop. */
export function handOver(lines: Line[], me: Person) {
  for (const { id, norm_id, num } of lines) {
    const at = cart.findIndex(
      (row) =>
        row.user_id === me.id &&
        row.good_id === Number(id) &&
        row.norm_id === Number(norm_id) &&
        row.good_num === Number(num),
    )
    if (at >= 0) cart.splice(at, 1)
    const goods = findProductById(id)!
    reduceStock(goods, norm_id, Number(num))
    storeFeed(me, [{ good_name: goods.good_name, order_num: num }])
  }
}

/** What the buyer of some goods pays for them, in cents, or why he can't. */
function goodsCents(fields: Fields, me: Person) {
  const { missing, off } = applied(fields, me)
  if (missing) return '优惠券已经用过了'
  const counted = count(linesOf(fields.goods_message), fields.shop_id, me, off)
  if (typeof counted === 'string') return counted
  const rest = counted.sum - counted.saving - off
  return rest > 0 ? rest : '订单金额需大于提货券金额'
}

/** Meals that somebody fetches come with remarks where goods have a supplement; the shop reads where they go, and when. */
function fetched({ supplement, remarks, address_id, canteen_time = '' }: Fields, me: Person) {
  if (supplement !== undefined || remarks === undefined) return { address_id }
  const { nickname, phone } = findAddress(me.id, address_id) ?? { nickname: me.record.user_nickname, phone: me.mobile }
  const place = { nickname, phone, detailed_address: `到店自取 ${canteen_time}`.trim() }
  return { address_data: JSON.stringify(place) }
}

/** When a meal is eaten, by whom and where: the canteen's page of an order shows no more of that than a remark. */
function mealNote({ canteen_time, address_id, supplement }: Fields, me: Person) {
  const to = address_id && findAddress(me.id, address_id)
  const way = to ? `送到${to.detailed_address}，${to.nickname}${to.phone}` : `到店，${me.mobile}`
  return [`${formatTime(Number(canteen_time))} ${way}`, supplement].filter(Boolean).join('，')
}

/** What its sharer gets when one is sold, in cents, as its page names it. */
const shareOf = ({ is_share, share_scale }: Fields, price: number | string) =>
  Number(is_share) === 1 ? Math.round((toCents(price) * Number(share_scale)) / 100) : 0

/** The city pays a part of a proper meal for the old. */
const forMeal = (cents: number, me: Person) => (isCertified(me.id) && cents >= 1200 ? 400 : 0)

/** Goods from a shop, and meals in a canteen. */
const goodsOrder = (order_type: typeof OrderKind.goods | typeof OrderKind.meal) =>
  registerOrderKind(order_type, {
    price(fields, me) {
      const cents = goodsCents(fields, me)
      return typeof cents === 'number' && order_type === OrderKind.meal ? cents - forMeal(cents, me) : cents
    },
    ...(order_type === OrderKind.meal && { subsidy: (fields, me) => forMeal(Number(goodsCents(fields, me)), me) }),
    paid(fields, me, cents) {
      const { used, off } = applied(fields, me)
      const { saving, lines } = count(linesOf(fields.goods_message), fields.shop_id, me, off) as Counted
      handOver(lines, me)
      const id = addOrder(me.id, {
        order_type,
        cents,
        lines,
        shopId: Number(fields.shop_id),
        ...fetched(fields, me),
        order_message:
          order_type === OrderKind.meal ? mealNote(fields, me) : (fields.supplement ?? fields.remarks ?? ''),
        discount: off ? toYuan(off) : '',
        takefood_user: saving ? toYuan(saving) : '',
        ...(order_type === OrderKind.meal && { status: OrderState.sent }),
      })
      const earned = lines.reduce((sum, line) => {
        const goods = findProductById(line.id)!
        return sum + shareOf(goods, goods.good_price) * Number(line.num)
      }, 0)
      payCommission(fields.share_user_id, id, findProductById(lines[0]!.id)!.good_name, earned)
      return redeemCards(used, id)
    },
  })
goodsOrder(OrderKind.goods)
goodsOrder(OrderKind.meal)

const onSale = (id: unknown) => couponsOnSale.find((one) => one.id === Number(id) && one.surplus > 0)
/** A coupon that a shop sells; from now on it is the buyer's. */
registerOrderKind(OrderKind.coupon, {
  price(fields, me) {
    const { missing, off } = applied(fields, me)
    const coupon = onSale(fields.coupon_id)
    if (!coupon) return '优惠券卖完了'
    if (missing) return '优惠券已经用过了'
    const rest = toCents(coupon.price) - off
    return rest > 0 ? rest : '订单金额需大于提货券金额'
  },
  paid(fields, me, cents) {
    const coupon = onSale(fields.coupon_id)!
    const { used } = applied(fields, me)
    coupon.surplus -= 1
    coupon.stock += 1
    const id = giveCoupon(me.id, coupon, cents)
    payCommission(fields.share_user_id, id, coupon.coupon_title, shareOf(coupon, coupon.price))
    return redeemCards(used, id)
  },
})

/** Fees of freight orders, which the cashier collects. */
registerOrderKind(orderFeeKind, {
  price: ({ orderid }) => {
    const fee = findFee(orderid)
    return fee?.status === 1 ? toCents(fee.order_price) : '订单不用付款'
  },
  paid({ orderid }, me) {
    const fee = findFee(orderid)!
    fee.status = 2
    passOnFreight()
    storeFeed(me, feedOrders.find(({ id }) => id === fee.id)?.good)
    return fee.id
  },
  shop: ({ orderid }) => findFee(orderid)?.shopId,
  payee: ({ orderid }) => driverPaidBy(orderid),
})

export const merchantOrderArea: Area = {
  user: {
    GoodDiscuss({ good_id, page }) {
      const own = paginate(
        reviews.filter((one) => one.good_id === Number(good_id)),
        page,
      )
      const stars = own.reduce((sum, one) => sum + one.discuss_star, 0)
      return ok([own.map((one) => ({ ...one, user: toPublicRecord(findPersonById(one.user_id)!) })), stars])
    },
    payCardOrder: requireLogin(({ goods_message, remarks, merchant_id, address_id, order_message }, { me }) => {
      if (Number(findShopById(merchant_id)?.user_card_status) !== 1) return refuse('这家店不收臻享卡')
      const fields = {
        shop_id: merchant_id,
        goods_message: linesOf(goods_message).map((line) => ({ ...line, money: (line as Line & Product).good_price })),
        address_id,
        supplement: order_message ?? '',
      }
      return payFromCards(me, fields, remarks ?? [])
    }),
    get_today_canteen: requireLogin((_fields, { me }) => ok(Number(isCertified(me.id)))),
    createOrderT: requireLogin(({ coupon_code, address_id, order_message }, { me }) => {
      const card = goodsCards.find((one) => one.coupon_code === coupon_code && one.user_id === me.id)
      if (!card) return refuse('没有找到这张卡')
      if (card.use_order_id) return refuse('这张卡已经用过了')
      if (card.over) return refuse('这张卡已经过期了')
      if (!address_id) return refuse('请选择收货地址')
      const { merchant_message_id } = findProductById(card.good_id)!
      card.use_order_id = addOrder(me.id, {
        order_type: OrderKind.goods,
        cents: 0,
        shopId: merchant_message_id,
        lines: [{ id: card.good_id, num: 1 }],
        address_id,
        order_message: order_message ?? '',
        way: '兑换卡',
      })
      notifySeller(merchant_message_id, findOrderById(card.use_order_id))
      return ok({ order_id: card.use_order_id }, '兑换成功')
    }),
  },
  cattel: {
    doPayTwo: requireLogin(({ orderid }) => {
      const fee = findFee(orderid)
      if (!fee) return refuse('付款时间已经过了')
      return fee.status === 1 ? ok() : refuse('订单不用付款')
    }),
  },
}
