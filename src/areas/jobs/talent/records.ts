import type { Numeric } from '@/common/numeric'

/** A user of the talent portal. */
export interface TalentUser {
  id?: number
  user_account?: string
  user_name?: string | null
  user_mobile?: Numeric | null
  user_img?: string | null
  /** Balance of the talent wallet in yuan. */
  user_balance?: Numeric
  user_address?: string
  /** The user's employer and job title. */
  now_job?: string
  /** Talent category, for example "B类人才". The first character is a letter from A to D. */
  user_level?: string | null
}

/** A service of the talent portal, or a group of services. */
export interface TalentService {
  id?: number
  title?: string
  img?: string
  /** URL of a page in the app. If set, the service opens this page instead of the application form. */
  url?: string | null
  /** Position in the list. Higher numbers come first. */
  sort?: Numeric
  /** The services that belong to a group. */
  upper?: TalentService[] | null
  /** Short description of the service. */
  per_describe?: string
  /** Conditions for applicants, as HTML. */
  detail?: string | null
  /** Lists the documents that applicants must upload as pictures. */
  describe_text?: string
  address?: string
  mobile?: Numeric
  /** Path of a downloadable form on the API server. */
  word_txt?: string | null
}

/** A comment from the talent bureau about one stage of an application. */
export interface BureauComment {
  /** The stage that the comment is about: 1 acceptance, 2 review, 3 processing, 4 completion. */
  type?: Numeric
  text?: string | null
  create_time?: string
}

/** An application for a service of the talent portal. It has four stages, each with one of the `StageStatus` codes. */
export interface TalentApplication {
  id?: number
  classify?: { id?: number; title?: string } | null
  update_time?: string
  apply_name?: string
  apply_mobile?: Numeric
  apply_address?: string
  remarks?: string | null
  /** Picture paths, separated by commas. */
  all_img?: string | null
  /** Status of the first stage, acceptance. */
  status?: Numeric
  /** Status of the second stage, review. */
  last_status?: Numeric
  /** Status of the third stage, processing. */
  handle_status?: Numeric
  /** Status of the fourth stage, completion. */
  last_handle_status?: Numeric
  /** The applicant's rating from 1 to 3, or 4 if the applicant hasn't rated the service yet. */
  comment?: Numeric
  log?: BureauComment[] | null
}

/** An application for a talent portal account. */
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

/** A payment from the talent wallet. */
export interface TalentBill {
  create_time?: string
  merchant_name?: string
  total_fee?: Numeric
}
