interface Reviewer {
  image?: string
  user_nickname?: string
  wx_name?: string
  mobile?: string | number
}

/**
 * A customer's review of a shop or product. Depending on the API method, the review itself, `users` or `user` contains
 * the customer's data.
 */
export interface ReviewRecord extends Reviewer {
  id?: number
  /** Number of stars, from 1 to 5. */
  discuss_star?: string | number
  discuss_content?: string
  create_time?: string
  users?: Reviewer | null
  user?: Reviewer | null
}
