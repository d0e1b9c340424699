import type { Numeric } from '@/common/numeric'

/** How a merchant's member card looks, and what it gives. */
export interface CardDesign {
  merchant_name?: string
  merchant_img?: string
  /** What members pay, in whole percent. */
  merchant_good_discount?: Numeric
  /** "1" to "7" */
  card_color?: string
}

/** The user's card at one merchant. */
export interface MerchantMemberCard extends CardDesign {
  card_id?: Numeric
  card_number?: Numeric
  merchant_message_id?: Numeric
  merchant_address?: string
  merchant_phone?: Numeric
  member_points?: Numeric | null
  /** 1: the merchant's lottery is open. */
  status?: Numeric
}

/** A member, as the merchant sees him. */
export interface MerchantMember {
  member_id?: Numeric
  member_name?: string
  member_remarks?: string
  image?: string
  /** Spent at the merchant so far, in yuan. */
  money?: Numeric
  /** The day, as it stands before the name. */
  member_birthdayend?: string
}

/** 85 percent of the price are "8.5". */
export const discountOf = ({ merchant_good_discount }: CardDesign) =>
  (Number(merchant_good_discount || 0) / 10).toFixed(1)

const styles: Record<string, [from: string, to: string]> = {
  1: ['#e72a45', '#fe7d8f'],
  2: ['#0f8899', '#5dc2cc'],
  3: ['#3a66d1', '#4d95ec'],
  4: ['#b71c1c', '#f43a3b'],
  5: ['#4c95ec', '#6bbefe'],
  6: ['#42aba1', '#69d5ca'],
  7: ['#8774f1', '#a799f1'],
}

/** The colours behind a card; only a text chooses them. */
export function cardGround({ card_color }: CardDesign) {
  const [from, to] = (typeof card_color === 'string' && styles[card_color]) || styles[1]!
  return `linear-gradient(90deg, ${from}, ${to})`
}
