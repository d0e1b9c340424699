import type { Numeric } from '@/common/numeric'

/** A group activity in the coming days. Members can sign up for it. */
export interface WeeklyActivity {
  id?: number
  title?: string
  thumb?: string
  /** Number of participants. */
  week_num?: Numeric
  week_time?: string
  week_address?: string
  /** Small picture and short name for the carousel of weekly activities. */
  week_thumb?: string
  name?: string
}

/** The operator's description of an event. */
export interface EventArticle {
  top_img?: string
  /** The description as HTML. */
  content?: string
  /** Picture of the QR code for joining the event's WeChat group. Empty if the event has no group. */
  wechat_code?: string
  /** 1 if the signed-in member has signed up for the event. */
  is_join?: Numeric
}

/** A member who has signed up for an event, as shown to other members. */
export interface EventGuest {
  id?: number
  headimg?: string
  vote_num?: Numeric
  name?: string
  /** Either 男 (male) or 女 (female). */
  sex?: string
  age?: Numeric
  study?: string
  phone?: Numeric
  job?: string
  company?: string
  money?: Numeric
  /** Whether the guest owns a car and a home: 是 (yes) or 否 (no). */
  is_car?: string
  is_house?: string
  son_status?: string
  marry_status?: string
  /** 1 if the user can still vote for this guest, 2 if the user has already voted. */
  is_to_this?: Numeric
}

/** An event that the signed-in member has signed up for. */
export interface JoinedEvent {
  article_id?: number
  thumb?: string
  title?: string
}

interface SignUpParams {
  article_id: Numeric
  name: string
  sex: string
  age: string
  study: string
  phone: string
  job: string
  company: string
  marry_status: string
  son_status: string
  headimg: string
}

declare module '@/api/replies' {
  interface Replies {
    'love.articleWeek': WeeklyActivity[] | null
    'love.articleDetail': EventArticle | null
    'love.enrollLoveNew': null
    'love.enrollLoveNewWeek': null
    'love.getEnrollListTime': EventGuest[] | null
    'love.getEnrollListDetail': EventGuest | null
    'love.loveForYou': null
    'love.getMyAr': JoinedEvent[] | null
  }

  interface RequestParams {
    'love.articleWeek': { keywords: string; page: Numeric }
    'love.articleDetail': { id: Numeric }
    'love.getEnrollListTime': { sex: string; article_id: Numeric }
    'love.getEnrollListDetail': { enrollId: Numeric }
    'love.loveForYou': { enrollId: Numeric }
    'love.getMyAr': { page: Numeric }
    'love.enrollLoveNewWeek': SignUpParams
    'love.enrollLoveNew': SignUpParams & { money: string; is_car: string; is_house: string }
  }
}
