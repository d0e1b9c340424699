import type { Numeric } from '@/common/numeric'

/** Who is signed in to the talent portal, as it knows him. */
export interface TalentUser {
  id?: number
  user_account?: string
  user_name?: string | null
  user_mobile?: Numeric | null
  user_img?: string | null
  user_balance?: Numeric
  user_address?: string
  /** Where he works, and as what. */
  now_job?: string
  /** Begins with the letter of his class, A to D. */
  user_level?: string | null
}

/** A service of the portal, or what several of them belong to. */
export interface TalentCategory {
  id?: number
  title?: string
  img?: string
  /** A page of the app that takes the place of an application. */
  url?: string | null
  /** Higher ones come first. */
  sort?: Numeric
  upper?: TalentCategory[] | null
  per_describe?: string
  /** Who can have it; HTML. */
  detail?: string | null
  /** What the pictures of an application must show. */
  describe_text?: string
  address?: string
  mobile?: Numeric
  /** Where a paper to fill in lies on the API server. */
  word_txt?: string | null
}

/** What somebody of the bureau has said about an application. */
export interface Opinion {
  /** 1 acceptance, 2 second look, 3 handling, 4 the end. */
  type?: Numeric
  text?: string | null
  create_time?: string
}

/** In each stage 1 is under way, 2 passed or done, 3 refused. */
export interface TalentApplication {
  id?: number
  classify?: { id?: number; title?: string } | null
  update_time?: string
  apply_name?: string
  apply_mobile?: Numeric
  apply_address?: string
  remarks?: string | null
  /** Joined with ",". */
  all_img?: string | null
  status?: Numeric
  last_status?: Numeric
  handle_status?: Numeric
  last_handle_status?: Numeric
  /** 4: nobody has rated it yet. */
  comment?: Numeric
  log?: Opinion[] | null
}

/** What somebody sends to become a talent. */
export interface Registration {
  name: string
  job_type: string
  now_job: string
  job_time: string
  bithday: string
  sex: string
  political_outlook: string
  identity: string
  join_year: string
  join_time: string
  education: string
  graduation: string
  idcard: string
  mobile: string
}

/** A payment from the talent's wallet. */
export interface TalentBill {
  create_time?: string
  merchant_name?: string
  total_fee?: Numeric
}
