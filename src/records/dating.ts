import type { Numeric } from '@/common/numeric'

/** The dating profile of a user. */
export interface DatingMember {
  /** Id of the dating profile, not of the user. */
  id?: number
  /** Id of the user who owns the profile. Chats need this id. */
  user_id?: number
  /** Review of the profile. 0: not submitted yet, 1: approved, 2: refused, 3: under review, 9: disabled. */
  status?: Numeric
  /** 0: active. Any other value: the operator has blocked the member. */
  user_status?: Numeric
  /** Reason why the operator refused the profile. */
  no_pass?: string
  love_name?: string
  /** 0: man, 1: woman. */
  love_sex?: Numeric
  /** Year of birth, despite the field's name. */
  love_age?: Numeric
  /** Province, city and district, separated by spaces. */
  love_address?: string
  /** District. */
  love_area?: string
  love_phone?: Numeric
  love_occupation?: string
  /** Chinese zodiac sign. */
  love_zodiac?: string
  /** Star sign. */
  love_constellation?: string
  /** Height in cm. */
  love_height?: Numeric
  /** Weight in kg. */
  love_weight?: Numeric
  /** Level of education. */
  love_study?: string
  /** Marital status. 0: never married, 1: divorced, 2: widowed. */
  love_marry?: Numeric
  /** The member's strengths. */
  love_merit?: string
  /** The member's weaknesses. */
  love_defect?: string
  /** The member's partner preferences. */
  love_standard?: string
  /** Favourite books. */
  love_books?: string
  /** Favourite films. */
  love_movie?: string
  /** Favourite sports. */
  love_sport?: string
  /** Hobbies, either as free text or as a list separated by ",". */
  love_hobby?: string
  /** ID card number. */
  love_numbers?: string
  /** Photos of the front and back of the ID card, separated by "|". */
  love_ids?: string
  /** Avatar. */
  love_topimg?: string
  /** Photos of the member, separated by "|". */
  love_img?: string
  /** Personal motto. */
  love_sign?: string
  /** Preferred age of a partner. */
  love_standard_age?: string
  /** Preferred height of a partner. */
  love_standard_height?: string
  /** Preferred weight of a partner. */
  love_standard_weight?: string
  /** Preferred education of a partner. */
  love_standard_study?: string
  /** Number of members that this member follows. */
  followNum?: Numeric
  /** Number of members who follow this member. */
  followEdNum?: Numeric
  /** Number of members who have viewed this profile. */
  read?: Numeric
}
