import { roundSumToCents, toCents } from '@/common/money'
import { isSameNumber, type Numeric } from '@/common/numeric'

/** Somebody whom the members' shop knows. */
export interface ShopMember {
  /** 1 has points and can have things brought; the others fetch what they order. */
  type?: Numeric
  name?: string
  phone?: string
  address?: string
  /** His points. */
  integral?: Numeric
  /** His department; told to the staff. */
  dname?: string
}

export interface MemberGoods {
  id?: Numeric
  FullName?: string
  thumb?: string | null
  retailprice?: Numeric
  UnitName?: string
  /** 1 on sale, 2 off the shelf. */
  safe_stock_status?: Numeric
  /** HTML. */
  content?: string
  /** How many, in the cart and in an order. */
  good_num?: Numeric
}

export interface ShopSite {
  /** Where one fetches what was ordered. */
  vtsc_address?: string
  /** From one hour to the other. */
  shopTime?: Numeric[]
  /** What bringing costs. */
  psMoney?: Numeric
}

export const isOnSale = ({ safe_stock_status }: MemberGoods) => isSameNumber(safe_stock_status, 1)
export const isFullMember = (member?: ShopMember | null) => isSameNumber(member?.type, 1)

/** What goods cost, each line rounded as it is shown. */
export const goodsCents = (lines: readonly MemberGoods[]) =>
  lines.reduce((sum, { retailprice, good_num }) => sum + roundSumToCents([[retailprice, good_num]]), 0)

/** How an order reaches its member. */
export const ways = { 1: '自提', 2: '配送' } as const
export type Way = keyof typeof ways

/** What an order costs: bringing it has its fee, and is for full members only. */
export const payableCents = (lines: readonly MemberGoods[], way: Way, member?: ShopMember, fee?: Numeric) =>
  goodsCents(lines) + (way === 2 && isFullMember(member) ? toCents(fee) : 0)
