import { parseJson, arrayOrEmpty } from '@/common/coerce'
import { toCents, toYuan } from '@/common/money'
import type { MembershipRecord } from '@/records/user'
import type { MallGoodsDetail, MallGoodsLine, MallGoodsRow, MallPrices, MallSkuOption } from '@/records/mall'

/**
 * What the goods of the platform mall cost. Everybody pays the guide price, less what a membership and
 * coupons take off. People who resell pay the agreement price with a margin, and nothing comes off.
 * All amounts here are cents.
 */

const number = (value: unknown) => Number(value) || 0

function saleCents({ guide_price, agreement_price }: MallPrices, resale: boolean, profit: unknown) {
  if (!resale) return Math.round(number(guide_price))
  return Math.round((number(agreement_price) * (100 + number(profit))) / 100)
}

/** The supplier's record of a goods. */
type Supplied = MallPrices & { cover?: string; title?: string }

/** How much of a limited offer is gone, from "200#80": 40. */
function soldPercent(sellNum: string | undefined) {
  const [total, sold] = String(sellNum ?? '')
    .split('#')
    .map(number)
  return total && sold ? Math.min(100, Math.round((sold / total) * 100)) : 0
}

/** What a list shows of a goods. Some lists have room for one decimal only. */
export function showMallGoods(row: MallGoodsRow, resale: boolean, decimals: 1 | 2 = 2) {
  const record = parseJson<Supplied>(row.api_data) ?? {}
  const text = (cents: number) => (cents / 100).toFixed(decimals)
  const former = number(record.market_price)
  return {
    /** A supplier's goods are opened by his number, our own by ours. */
    id: (number(row.type) === 1 ? row.third_id : row.id) ?? row.id,
    type: row.type,
    cover: record.cover,
    title: record.title,
    price: text(saleCents(record, resale, row.profit)),
    /** Empty when it was never dearer. */
    former: former ? text(former) : '',
    sold: number(row.thirdGoods?.sale ?? row.sale),
    percent: soldPercent(row.sell_num),
  }
}

export type ShownMallGoods = ReturnType<typeof showMallGoods>

/** Who buys, and whether to resell. */
export interface MallBuyer {
  resale: boolean
  membership?: MembershipRecord | null
}

export const isMember = (membership?: MembershipRecord | null) =>
  Boolean(membership?.lv) && String(membership!.lv) !== '0'

/** What members pay in percent; 100 where there is nothing for them. */
function memberPercent({ thirdGoods }: MallGoodsDetail, { resale }: MallBuyer) {
  const percent = number(thirdGoods?.lv_discount)
  return !resale && percent > 0 && percent < 100 ? percent : 100
}

const saved = (cents: number, percent: number) => Math.round((cents * (100 - percent)) / 100)

/** The price of a goods for this buyer, and what comes off it. */
export function mallOffer(goods: MallGoodsDetail, buyer: MallBuyer) {
  const price = saleCents(goods, buyer.resale, goods.thirdGoods?.profit)
  const member = isMember(buyer.membership)
  /** For people without a membership: what it would save them. */
  const reduction = saved(price, memberPercent(goods, buyer))
  const allowance = buyer.resale ? 0 : toCents(goods.thirdGoods?.coupon_limit)
  return {
    price,
    member,
    reduction,
    /** How much of it may be paid with platform coupons. */
    allowance,
    /** Something comes off for this buyer. */
    lowered: (member && reduction > 0) || allowance !== 0,
    memberPrice: Math.max(0, price - (member ? reduction : 0) - allowance),
  }
}

export const optionsOf = ({ specs }: MallGoodsDetail) => arrayOrEmpty(specs?.options)

export const optionPrice = (option: MallSkuOption, goods: MallGoodsDetail, { resale }: MallBuyer) =>
  saleCents(option, resale, goods.thirdGoods?.profit)

interface Purchase {
  /** What the goods page was opened with. */
  id: string | number
  type: string | number
  num: number
  option?: MallSkuOption
  /** The user's coupon for just this goods, as long as it holds. */
  coupon?: { id: number | string; money: number | string }
}

/** The line that goes into the cart or straight to the order. */
export function mallLine(goods: MallGoodsDetail, buyer: MallBuyer, purchase: Purchase): MallGoodsLine {
  const { id, type, num, option, coupon } = purchase
  const offer = mallOffer(goods, buyer)
  const price = option ? optionPrice(option, goods, buyer) : offer.price
  const percent = memberPercent(goods, buyer)
  return {
    sku: option?.id ?? '',
    num,
    cover: option ? (option.image ?? '') : goods.cover,
    sku_name: option ? option.spec_value_names : goods.title,
    title: goods.title,
    max: option ? option.stock : goods.stock,
    price: toYuan(price),
    goods_id: id,
    type,
    transport: number(type) === 2 ? (goods.transport ?? '') : '',
    merchant_id: goods.thirdGoods?.merchant_id || null,
    ...(offer.member && percent < 100 && { member_price: toYuan(saved(price, percent)), member_discount: percent }),
    ...(offer.allowance && { coupon: offer.allowance / 100 }),
    ...(coupon && !buyer.resale && { single_coupon: coupon.id, single_coupon_money: coupon.money }),
    ...(buyer.resale && { is_sell: 1 as const }),
  }
}

/** What the lines of an order come to. */
export function mallSums(lines: MallGoodsLine[]) {
  const sum = (of: (line: MallGoodsLine) => number) => lines.reduce((total, line) => total + of(line), 0)
  const price = ({ price, num }: MallGoodsLine) => toCents(price) * number(num)
  return {
    goods: sum(price),
    /** What the membership takes off. */
    saving: sum((line) => (line.member_price ? saved(price(line), number(line.member_discount)) : 0)),
    /** Of the platform's own goods; suppliers name theirs by the address. */
    freight: sum(({ transport, num }) => toCents(transport || 0) * number(num)),
    /** How much may be paid with platform coupons. */
    allowance: sum(({ coupon, num }) => toCents(coupon ?? 0) * number(num)),
  }
}
