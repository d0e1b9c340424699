import type { Numeric } from '@/common/numeric'

/** A member's post on the square. */
export interface SquarePost {
  id?: number
  /** Member ID of the author. */
  uid?: number
  love_name?: string
  love_topimg?: string
  love_area?: string
  /** The author's birth year. */
  love_age?: Numeric
  love_study?: string
  content?: string
  thumb_imgs?: string[]
  /** Time of the post in Unix seconds. */
  create_at?: number
  /** 1 if the signed-in member wrote the post. */
  is_self?: Numeric
  /** 1 if the signed-in member likes the post, 2 if not. */
  is_thumbs?: Numeric
  thumbs_up_num?: Numeric
  /** 1 if the signed-in member follows the author, 2 if not. */
  is_guanzhu?: Numeric
  commentList?: SquareComment[]
}

export interface SquareComment {
  id?: number
  uid?: number
  love_name?: string
  /** Name of the member whose comment this comment replies to. Empty for comments on the post itself. */
  to?: string
  toid?: number
  content?: string
}

/** A row in the list of members' questions, or in the list of the operator's event reviews. */
export interface NewsRow {
  id?: number
  title?: string
  thumb?: string
  uid_name?: string
  create_at?: number
  is_self?: Numeric
  /** 1 if the question has a poll. */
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

export interface PollOption {
  question?: string
  /** Number of votes for the option. */
  vote_scale?: Numeric
  /** The option's share of all votes, in percent. */
  vote_scaleb?: Numeric
}

export interface NewsDetail {
  id?: number
  uid?: number
  title?: string
  create_at?: number
  /** HTML text of an event review. */
  content?: string
  userInfo?: Author
  use_content?: PollOption[]
  /** Number of the poll option that the user has voted for. The first option is 1. 0 if the user hasn't voted. */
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
    'love.upDynamic': { content: string; thumb_imgs: string }
  }
}
