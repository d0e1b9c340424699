import type { Numeric } from '@/common/numeric'
import type { DatingMember } from '@/records/dating'

declare module '@/api/replies' {
  interface Replies {
    /** Makes the signed-in user a member, if he isn't one yet. */
    'love.addLoveUser': null
    'love.getUserInfo': DatingMember | null
    'love.getUserDetail': SeenMember | null
    'love.getUser': DatingMember[] | null
    'love.updateInfo': null
    'love.registerInfo': null
    /** The stored path of a picture that came along in the request. */
    'love.upImage': string
    'love.checkImg': null
    'love.loveUserrelation': null
    'love.loveFollowList': KnownMember[] | null
    'love.lookList': KnownMember[] | null
    'love.darkList': KnownMember[] | null
    'love.upIdea': null
    'love.getUserContactList': PlatformQuestion[] | null
    'love.upcontent': null
    'love.article': HomeEvent[] | null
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
  }
}

/** Another member, and how the signed-in one stands to him. */
export interface SeenMember extends DatingMember {
  is_follow?: number
  is_dark?: number
}

/** A member in the lists of who knows whom. */
export interface KnownMember {
  id?: number
  love_img?: string[]
  love_name?: string
  love_sign?: string
  /** 1 where both follow each other. */
  is_each?: number
}

/** What somebody asked the operator, and what that answered. */
export interface PlatformQuestion {
  content?: string
  create_time?: number
  back_content?: string
  update_time?: number
}

/** An event on top of the first page. */
export interface HomeEvent {
  id?: number | ''
  thumb?: string
  title?: string
}

export interface MenuEntry {
  name?: string
  thumb?: string
  /** What `$navTo` opens. */
  link?: string
}
