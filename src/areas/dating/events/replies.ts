import type { Numeric } from '@/common/numeric'

/** What members can sign up for in the coming days. */
export interface WeeklyActivity {
  id?: number
  title?: string
  thumb?: string
  week_num?: Numeric
  week_time?: string
  week_address?: string
  /** On the square: a small picture, and what it is called there. */
  week_thumb?: string
  name?: string
}

/** What the operator says about an event. */
export interface EventArticle {
  top_img?: string
  /** HTML. */
  content?: string
  /** The code of its chat group; empty without one. */
  wechat_code?: string
  /** 1 the signed-in member has signed up. */
  is_join?: Numeric
}

/** Who has signed up, as others see him. */
export interface EventGuest {
  id?: number
  headimg?: string
  vote_num?: Numeric
  name?: string
  /** 男 or 女. */
  sex?: string
  age?: Numeric
  study?: string
  phone?: Numeric
  job?: string
  company?: string
  money?: Numeric
  /** 是 or 否. */
  is_car?: string
  is_house?: string
  son_status?: string
  marry_status?: string
  /** 1 the signed-in member may vote for him. */
  is_to_this?: Numeric
}

export interface JoinedEvent {
  article_id?: number
  thumb?: string
  title?: string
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
  }
}
