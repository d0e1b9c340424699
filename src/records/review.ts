interface Reviewer {
  image?: string
  user_nickname?: string
  wx_name?: string
  mobile?: string | number
}

/** What a buyer says of a shop or of a goods. Who he is stands beside or within, by the endpoint. */
export interface ReviewRecord extends Reviewer {
  id?: number
  /** 1 to 5. */
  discuss_star?: string | number
  discuss_content?: string
  create_time?: string
  users?: Reviewer | null
  user?: Reviewer | null
}
