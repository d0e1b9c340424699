import { toCents, toYuan } from '../../../src/common/money.ts'
import { OrderKind } from '../../../src/records/orderKind.ts'
import { ok, requireLogin, type Area, type Fields } from '../../area.ts'
import { nowInSeconds } from '../../tables.ts'
import { registerOrderKind } from '../../pay.ts'
import { findAddress } from '../../data/addresses.ts'
import { payCommission } from '../../data/commissions.ts'
import { pickupCards, platformCoupons, redeemCards } from '../../data/coupons.ts'
import { forSharer, mallGoods, findMallProduct, mallPriceCents, singleCoupons } from '../../data/mall.ts'
import { memberships, findMembershipTerm } from '../../data/memberships.ts'
import { addOrder, parseList } from '../../data/orders.ts'
import type { Person } from '../../data/people.ts'
import { cart } from '../merchants/cart.ts'

/** Where suppliers don't send anything. */
const tooFar = ['新疆维吾尔自治区', '西藏自治区', '青海省']
const near = '重庆市'

interface Parcel {
  sku: unknown
  number: number
}

/** What suppliers want for sending, in cents for each goods; or why they don't. */
function supplierFreight(parcels: Parcel[], province: unknown): number[] | string {
  if (!province) return '收货地址不完整'
  if (tooFar.includes(String(province))) return '您的地址暂时不能配送'
  const options = mallGoods.flatMap((one) => one.options)
  const short = parcels.find(({ sku, number }) => (options.find(({ id }) => id === String(sku))?.stock ?? 999) < number)
  return short ? '库存不足，请减少数量' : parcels.map(() => (province === near ? 600 : 1200))
}

const usable = (me: Person) => (one: { user_id: number; over_time?: number | null }) =>
  one.user_id === me.id && (one.over_time ?? Infinity) > nowInSeconds()
const held = (me: Person) => ({
  platform: platformCoupons.filter((one) => !one.status && usable(me)(one)),
  cards: pickupCards.filter((one) => !one.status && !one.merchant_id && usable(me)(one)),
  single: singleCoupons.filter((one) => !one.used && usable(me)(one)),
})

/** What a mall order comes to, whatever the app makes of it; or why it can't be had. */
function reckon(fields: Fields, me: Person) {
  const resale = Number(fields.is_sell) === 1
  const lines = parseList(fields.goods).map(({ goods_id, type, sku, num }) => {
    const goods = findMallProduct(goods_id, type)
    return { goods, sku, num: Number(num), stock: goods?.options.find(({ id }) => id === sku)?.stock ?? goods?.stock }
  })
  const address = findAddress(me.id, fields.address_id)
  if (!address) return '请填写您的收货信息'
  if (!lines.length || lines.some(({ goods }) => !goods)) return '商品已下架'
  if (lines.some(({ num, stock }) => !(num >= 1 && num <= stock!))) return '库存不足'

  const sum = (of: (line: { goods: NonNullable<(typeof lines)[0]['goods']>; num: number; cents: number }) => number) =>
    lines.reduce((total, { goods, sku, num }) => {
      return total + of({ goods: goods!, num, cents: mallPriceCents(goods!, sku, resale) * num })
    }, 0)
  const parcels = lines.filter(({ goods }) => goods!.type === 1).map(({ sku, num }) => ({ sku, number: num }))
  const sent = parcels.length ? supplierFreight(parcels, address.address?.split('/')[0]) : []
  if (typeof sent === 'string') return sent
  const own = sum(({ goods, num }) => (goods.type === 2 ? toCents(goods.transport) * num : 0))
  const freight = own + sent.reduce((total, cents) => total + cents, 0)
  const full = sum(({ cents }) => cents) + freight
  if (toCents(fields.total_money) !== full) return '价格有变动，请重新下单'

  const { platform, cards, single } = held(me)
  const coupon = platform.find((one) => one.id === Number(fields.user_coupon_id))
  const card = cards.find((one) => one.id === Number(fields.user_third_coupon_id))
  const singles = single.filter((one) => parseList(fields.single_coupon).map(Number).includes(one.id))
  const used = [coupon, card, ...singles].filter((one) => one !== undefined)
  const named = [fields.user_coupon_id, fields.user_third_coupon_id, ...parseList(fields.single_coupon)].filter(Boolean)
  if (used.length < named.length || (resale && used.length)) return '优惠券不能使用'
  if (toCents(coupon?.coupon_money) > sum(({ goods, num }) => toCents(goods.coupon_limit) * num))
    return '通用券超过可用金额'
  if (singles.some((one) => !lines.some(({ goods }) => goods!.id === one.goods_id))) return '优惠券不能使用'

  const member = !resale && findMembershipTerm(memberships, me.id)
  const saving = member ? sum(({ goods, cents }) => Math.round((cents * (100 - goods.lv_discount)) / 100)) : 0
  const off = toCents(coupon?.coupon_money) + toCents(card?.coupon_money)
  const offSingles = singles.reduce((total, one) => total + toCents(one.money), 0)
  const cents = Math.max(0, full - saving - off - offSingles)
  const earned = resale ? 0 : sum(({ goods, cents }) => (goods.type === 1 ? Math.round((cents * forSharer) / 100) : 0))
  return { cents, freight, saving, off: full - saving - cents, earned, lines, coupon, card, singles }
}

registerOrderKind(OrderKind.mall, {
  price(fields, me) {
    const order = reckon(fields, me)
    return typeof order === 'string' ? order : order.cents
  },
  paid(fields, me, cents) {
    const order = reckon(fields, me)
    if (typeof order === 'string') throw new Error(order)
    if (order.coupon) order.coupon.status = 1
    for (const one of order.singles) one.used = true
    const goods = parseList(fields.goods)
    const ordered = new Set(goods.map(({ type, goods_id, sku, is_sell }) => `${type}/${goods_id}/${sku}/${is_sell}`))
    const rest = cart.filter(({ user_id, merchant_message_id, data }) => {
      if (user_id !== me.id || merchant_message_id) return true
      const { type, goods_id, sku, is_sell } = JSON.parse(data || '{}')
      return !ordered.has(`${type}/${goods_id}/${sku}/${is_sell}`)
    })
    cart.splice(0, Infinity, ...rest)
    const id = addOrder(me.id, {
      order_type: OrderKind.mall,
      cents,
      goods,
      address_id: fields.address_id,
      // Without it the sums on the order's page don't add up, and it has no row for freight.
      order_message: order.freight ? `含运费${toYuan(order.freight)}元` : '',
      discount: order.off ? toYuan(order.off) : '',
      takefood_user: order.saving ? toYuan(order.saving) : '',
    })
    payCommission(fields.share_user_id, id, order.lines[0]!.goods!.title, order.earned)
    return redeemCards(order.card ? [order.card] : [], id)
  },
})

export const mallOrders: Area = {
  third_goods: {
    doGetOrderDetail({ sku, province }) {
      const freight = supplierFreight(parseList(sku), province)
      if (typeof freight === 'string') return ok({ code: 10002, msg: freight, data: null })
      return ok({ code: 1, msg: '成功', data: freight.map((cents) => ({ freight: cents })) })
    },
    handleCheckCoupon: requireLogin(({ goods }, { me }) => {
      const wanted = new Set(parseList(goods).map(Number))
      const ids = mallGoods.filter((one) => wanted.has(one.type === 1 ? one.third_id : one.id)).map(({ id }) => id)
      const found = held(me).single.filter(({ goods_id }) => ids.includes(goods_id))
      return ok(found.map(({ id, money }) => ({ id, coupon_money: money })))
    }),
  },
}
