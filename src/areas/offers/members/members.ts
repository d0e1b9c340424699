import type { Numeric } from '@/common/numeric'

/** Design of a shop's membership card, and the discount for members. */
export interface CardDesign {
  merchant_name?: string
  merchant_img?: string
  /** Percentage of the price that members pay: 85 means 15 % off. */
  merchant_good_discount?: Numeric
  /** Colour style of the card, "1" to "7". */
  card_color?: string
}

/** The user's membership card for one shop. */
export interface MerchantMemberCard extends CardDesign {
  card_id?: Numeric
  card_number?: Numeric
  merchant_message_id?: Numeric
  merchant_address?: string
  merchant_phone?: Numeric
  member_points?: Numeric | null
  /** 1: members can draw prizes in the shop's lottery. */
  status?: Numeric
}

/** A member of a shop, as shown to the merchant. */
export interface MerchantMember {
  member_id?: Numeric
  member_name?: string
  /** Private note of the merchant, such as a nickname. */
  member_remarks?: string
  image?: string
  /** Total amount that the member has spent at the shop, in yuan. */
  money?: Numeric
  /** Month and day of the member's birthday, such as 5月7日. Only sent in the list of upcoming birthdays. */
  member_birthdayend?: string
}

/**
 * Formats the member discount as is usual in China: "8.5" means that members pay 85 % of the price. Without a discount,
 * members pay the full price, which is "10.0".
 */
export function formatMemberDiscount({ merchant_good_discount }: CardDesign) {
  const percentToPay = Number(merchant_good_discount) || 100
  return (percentToPay / 10).toFixed(1)
}

/** Gradient colours of each card style. */
const cardColors: Record<string, [start: string, end: string]> = {
  1: ['#e72a45', '#fe7d8f'],
  2: ['#0f8899', '#5dc2cc'],
  3: ['#3a66d1', '#4d95ec'],
  4: ['#b71c1c', '#f43a3b'],
  5: ['#4c95ec', '#6bbefe'],
  6: ['#42aba1', '#69d5ca'],
  7: ['#8774f1', '#a799f1'],
}

/** Returns the CSS gradient for a membership card's background. Cards with an unknown style look like style 1. */
export function getCardGradient({ card_color }: CardDesign) {
  // Only strings are valid styles. Treat a number as an unknown style.
  const styleColors = typeof card_color === 'string' ? cardColors[card_color] : undefined
  const [startColor, endColor] = styleColors ?? cardColors[1]!
  return `linear-gradient(90deg, ${startColor}, ${endColor})`
}
