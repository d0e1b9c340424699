/** The signed-in user. */
export interface UserRecord {
  id?: number
  mobile?: string
  user_nickname?: string
  image?: string
  sex?: number
  /** Decimal yuan. */
  balance?: string | number
  /** Held back until doors that were ordered have come. */
  supervise_balance?: string | number
  /** 1 when a payment password is set. */
  pay_password?: number
  openid?: string
  wx_name?: string
  /** Driver: 0 none, 1 application under review, 2 driver. */
  is_sj?: number
  staff_auth?: unknown
  vip?: number
  type_name?: string
  isWholesale?: number
  /** Member cards of merchants. */
  cardNum?: number
  /** The card to which money is paid out: 1 personal, 2 of a company. */
  cash_card_type?: string | number
  cash_bank_name?: string
  cash_card_no?: string
  cash_holder_name?: string
  /** To whom invoices are made out: 普通发票 or 专用发票, its content, 个人 or 单位, and their data. */
  bill_type?: string
  bill_content?: string
  bill_taitou?: string
  bill_company_name?: string
  bill_company_num?: string
  bill_company_bankname?: string
  bill_company_bank?: string
  bill_company_tel?: string
  bill_company_add?: string
  bill_company_email?: string
}

/** The data of a successful login. */
export interface LoginReply {
  token?: string
  user_info: UserRecord
  /** Account on the second platform. */
  osToken?: { accessToken: string; accountId: string }
  isWholesale?: number
}

/** The user's platform membership. */
export interface MembershipRecord {
  lv?: number
  end_time?: number
  /** The day it ends, as it is shown. */
  end?: string
}

/** One of the group leaders who earn the most. */
export interface LeaderRankRow {
  user?: { image?: string; user_nickname?: string } | null
  /** Earned in the last 30 days, in yuan. */
  price?: number | string
}

/** Somebody shares coupons; who comes that way earns him a reward and a longer membership. */
export interface ShareTask {
  id?: number
  desccb?: string
  desccc?: string
  money?: number | string
  thumb?: string
  /** How many people it takes; 0 when it is done. */
  member_num?: number | string
  descc?: string
}
