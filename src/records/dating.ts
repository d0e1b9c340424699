import type { Numeric } from '@/common/numeric'

/** Somebody who looks for a partner, as the server knows him. */
export interface DatingMember {
  id?: number
  /** His account, which one chats with. */
  user_id?: number
  /** How his profile was judged: 0 not sent yet, 1 approved, 2 refused, 3 under review, 9 disabled. */
  status?: Numeric
  /** 0 while the operator lets him take part. */
  user_status?: Numeric
  /** Why his profile was refused. */
  no_pass?: string
  love_name?: string
  /** 0 a man, 1 a woman. */
  love_sex?: Numeric
  /** The year of birth, not the age. */
  love_age?: Numeric
  /** Province, city and district with blanks between them. */
  love_address?: string
  love_area?: string
  love_phone?: Numeric
  love_occupation?: string
  love_zodiac?: string
  love_constellation?: string
  /** In cm and kg. */
  love_height?: Numeric
  love_weight?: Numeric
  love_study?: string
  /** 0 unmarried, 1 divorced, 2 widowed. */
  love_marry?: Numeric
  love_merit?: string
  love_defect?: string
  love_standard?: string
  love_books?: string
  love_movie?: string
  love_sport?: string
  /** Free words, or interests with "," between them. */
  love_hobby?: string
  /** Number and both sides of the identity card; pictures have "|" between them. */
  love_numbers?: string
  love_ids?: string
  love_topimg?: string
  love_img?: string
  love_sign?: string
  /** Whom he looks for. */
  love_standard_age?: string
  love_standard_height?: string
  love_standard_weight?: string
  love_standard_study?: string
  /** How many he follows, how many follow him, and how many have looked at his page. */
  followNum?: Numeric
  followEdNum?: Numeric
  read?: Numeric
}
