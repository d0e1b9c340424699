import type { Numeric } from '@/common/numeric'

/** What a member has written for everybody. */
export interface SquarePost {
  id?: number
  /** The member who wrote it. */
  uid?: number
  love_name?: string
  love_topimg?: string
  love_area?: string
  /** His year of birth. */
  love_age?: Numeric
  love_study?: string
  content?: string
  thumb_imgs?: string[]
  /** Unix seconds. */
  create_at?: number
  /** 1 his own. */
  is_self?: Numeric
  /** 1 the signed-in member likes it, 2 not. */
  is_thumbs?: Numeric
  thumbs_up_num?: Numeric
  /** 1 he follows who wrote it, 2 not. */
  is_guanzhu?: Numeric
  commentList?: SquareComment[]
}

export interface SquareComment {
  id?: number
  uid?: number
  love_name?: string
  /** Whom it answers; empty where it is about the post. */
  to?: string
  toid?: number
  content?: string
}

/** A question to all members, or a look back at an event, in a list. */
export interface NewsRow {
  id?: number
  title?: string
  thumb?: string
  uid_name?: string
  create_at?: number
  is_self?: Numeric
  /** 1 one can vote on it. */
  is_vote?: Numeric
  read_num?: Numeric
  is_thumbs?: Numeric
  thumbs_up_num?: Numeric
  comment_num?: Numeric
}

interface Author {
  love_topimg?: string
  love_name?: string
  love_area?: string
}

export interface VoteOption {
  question?: string
  /** How many chose it, and how many of a hundred that are. */
  vote_scale?: Numeric
  vote_scaleb?: Numeric
}

export interface NewsDetail {
  id?: number
  uid?: number
  title?: string
  create_at?: number
  /** HTML, of a look back. */
  content?: string
  userInfo?: Author
  use_content?: VoteOption[]
  /** The option that the member has chosen, counted from 1; 0 none. */
  is_vote?: Numeric
  commentList?: (Author & { id?: number; content?: string; create_at?: number })[]
}

declare module '@/api/replies' {
  interface Replies {
    'love.getNewsDynamic': SquarePost[] | null
    'love.upDynamic': null
    'love.thumbsUp': null
    'love.upComment': null
    'love.upCommentToCom': null
    'love.delComment': null
    'love.delNews': null
    'love.getNewsStrategy': NewsRow[] | null
    'love.getNewsDetail': NewsDetail | null
    'love.upQuestion': null
    'love.upVote': null
  }

  interface RequestParams {
    'love.getNewsDynamic': { page: Numeric; isMy: Numeric }
    'love.thumbsUp': { newsId: Numeric }
    'love.upComment': { newsId: Numeric; content: string }
    'love.upCommentToCom': { newsId: Numeric; commentId: Numeric; content: string }
    'love.delComment': { commentId: Numeric }
    'love.delNews': { newsId: Numeric }
    'love.getNewsStrategy': { page: Numeric; type: Numeric }
    'love.getNewsDetail': { newsId: Numeric }
    'love.upQuestion': { content: string; title: string }
    'love.upVote': { newsId: Numeric; answer: Numeric }
  }
}
