/** The signed-in user. Other users in chats and reviews have some of the same fields. */
export interface UserRecord {
  id?: number
  mobile?: string
  user_nickname?: string
  image?: string
  sex?: number
  /** Account balance in yuan. */
  balance?: string | number
  /** Amount in yuan that the platform holds in escrow until the user's order for doors has been delivered. */
  supervise_balance?: string | number
  /** 1: the user has set a payment password. */
  pay_password?: number
  openid?: string
  wx_name?: string
  /** Whether the user is a driver. 0: no, 1: application under review, 2: yes. */
  is_sj?: number
  /** Codes of the user's permissions as an employee of a shop, separated by ",". */
  staff_auth?: unknown
  /** 1: the user is a member of the platform. */
  vip?: number
  type_name?: string
  isWholesale?: number
  /** Number of shops whose member card the user has. */
  cardNum?: number
  /** Owner of the bank card that receives withdrawals. 1: a person, 2: a company. */
  cash_card_type?: string | number
  cash_bank_name?: string
  cash_card_no?: string
  cash_holder_name?: string
  /** Invoice type: 普通发票 (ordinary) or 专用发票 (special). */
  bill_type?: string
  /** Contents of the invoice: the products or only their categories. */
  bill_content?: string
  /** Recipient of the invoice: 个人 (a person) or 单位 (an organisation). */
  bill_taitou?: string
  /** Invoice: name of the organisation. */
  bill_company_name?: string
  /** Invoice: tax number of the organisation. */
  bill_company_num?: string
  /** Invoice: name of the organisation's bank. */
  bill_company_bankname?: string
  /** Invoice: bank account number of the organisation. */
  bill_company_bank?: string
  bill_company_tel?: string
  bill_company_add?: string
  /** Email address that receives the invoice. */
  bill_company_email?: string
}

/** The server's reply to a successful login. */
export interface LoginReply {
  token?: string
  user_info: UserRecord
  /** The user's login for the external website with the balance accounts. */
  osToken?: { accessToken: string; accountId: string }
  isWholesale?: number
}

/** The user's membership of the platform. */
export interface MembershipRecord {
  /** Membership level. */
  lv?: number
  /** Expiry time in Unix seconds. */
  end_time?: number
  /** Expiry date, formatted for display. */
  end?: string
}

/** An entry in the ranking of group leaders by income. */
export interface LeaderRankRow {
  user?: { image?: string; user_nickname?: string } | null
  /** The group leader's income of the last 30 days, in yuan. */
  price?: number | string
}

/** A task to invite new users by sharing coupons. The reward is money and a longer membership of the platform. */
export interface ShareTask {
  id?: number
  /** Headline. */
  desccb?: string
  /** Text beside the reward. */
  desccc?: string
  /** Reward in yuan. */
  money?: number | string
  thumb?: string
  /** Number of people that the user has to invite. 0: the task is done. */
  member_num?: number | string
  /** Description. */
  descc?: string
}
