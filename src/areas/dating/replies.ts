import type { Numeric } from '@/common/numeric'
import type { DatingMember } from '@/records/dating'

declare module '@/api/replies' {
  interface Replies {
    /** Registers the signed-in user as a dating member. Does nothing if the user is already a member. */
    'love.addLoveUser': null
    'love.getUserInfo': DatingMember | null
    'love.getUserDetail': MemberDetails | null
    'love.getUser': DatingMember[] | null
    'love.updateInfo': null
    'love.registerInfo': null
    /** Returns the server path of the uploaded picture. */
    'love.upImage': string
    'love.checkImg': null
    'love.loveUserrelation': null
    'love.loveFollowList': RelatedMember[] | null
    'love.lookList': RelatedMember[] | null
    'love.darkList': RelatedMember[] | null
    'love.upIdea': null
    'love.getUserContactList': OperatorQuestion[] | null
    'love.upcontent': null
    'love.article': EventBanner[] | null
    'love.getMenu': MenuEntry[] | null
  }

  interface RequestParams {
    'love.getUserDetail': { id: Numeric }
    'love.updateInfo': { key: keyof DatingMember; value: Numeric }
    'love.registerInfo': { data: DatingMember }
    'love.upImage': { base: string }
    'love.checkImg': { imgUrl: string }
    'love.loveUserrelation': { usered_id: Numeric; status: Numeric }
    'love.loveFollowList': { type: Numeric; page: Numeric }
    'love.lookList': { page: Numeric }
    'love.darkList': { page: Numeric }
    'love.upIdea': { content: string; imgs: string; type: Numeric; love_usered_id?: Numeric }
    'love.getUserContactList': { page: Numeric }
    'love.getUser': {
      page: Numeric
      is_nearby: Numeric
      love_sex: Numeric
      love_age: string
      love_height: string
      love_weight: string
      love_study: string
      love_marry: Numeric
      love_constellation: string
    }
    'love.upcontent': { content: string }
  }
}

/** Another member's profile. */
export interface MemberDetails extends DatingMember {
  /** 1 if the signed-in member follows this member. */
  is_follow?: number
  /** 1 if the signed-in member has blocked this member. */
  is_dark?: number
}

/** An entry in the lists of followers, visitors and blocked members. */
export interface RelatedMember {
  id?: number
  love_img?: string[]
  love_name?: string
  love_sign?: string
  /** 1 if both members follow each other. */
  is_each?: number
}

/** A user's question to the operator, and the operator's answer in `back_content`. */
export interface OperatorQuestion {
  content?: string
  create_time?: number
  back_content?: string
  update_time?: number
}

/** A banner at the top of the dating home page. A tap on the banner opens the event. */
export interface EventBanner {
  id?: number | ''
  thumb?: string
  title?: string
}

export interface MenuEntry {
  name?: string
  thumb?: string
  /** Page path or URL that `$navTo` opens. */
  link?: string
}
