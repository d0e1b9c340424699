import type { Numeric } from '@/common/numeric'

/*
 * Replies of the campus card systems. Each system has its own field names for students and transactions, which
 * `cardSystems.ts` and `toCardTransaction.ts` convert to a common format.
 */

export interface SxStudent {
  ACC_NO?: Numeric
  ACC_NAME?: string
  /** "正常" for a usable card, otherwise why the card is blocked. */
  ACC_STATE?: string
  /** Balance in cents. */
  ACC_MONEY?: Numeric
}

export interface SxTransaction {
  HappenTime?: string
  /** Type of transaction: a code followed by a name, such as "3032独立售饭". */
  TradeKind?: string
  TradeMoney?: Numeric
  /** Description that contains the time of the transaction: "20261223120531-一食堂". */
  TradeExplain?: string
}

export interface DlStudent {
  accNum?: Numeric
  accName?: string
  /** The student's ID card number. */
  idNo?: string
  /** 1 for a usable card, any other value for a card that is reported as lost. */
  cardStatusNum?: Numeric
  balance?: Numeric
}

export interface DlTransaction {
  dealTime?: string
  feeName?: string
  /** Amount in yuan, negative for a purchase. */
  monDeal?: Numeric
}

export interface DonglStudent {
  accountno?: Numeric
  empname?: string
  /** "正常" for a usable card, "挂失" for a card that is reported as lost, or another status. */
  cardstat?: string
  /** Balance in cents. */
  cardje?: Numeric
}

export interface DonglTransaction {
  paytime?: string
  paytype?: string
  grpName?: string
  /** Number of the payment terminal. */
  winNo?: Numeric
  /** Amount in cents, negative for a purchase. */
  fee?: Numeric
}

export interface BashuStudent {
  name?: string
  code?: Numeric
  acctId?: Numeric
  custId?: Numeric
  custMemberId?: Numeric
  acctType?: Numeric
  cardId?: Numeric
  acctIdx?: Numeric
  acctAmt?: Numeric
  /** Status flags, one character each. The third flag is "0" unless the card is reported as lost. */
  status?: string
}

export interface BashuTransaction {
  /** Time as YYYYMMDDhhmmss. */
  tranDt?: string
  mercName?: string
  tranName?: string
  tranAmt?: Numeric
}

/** A student whose school uses the platform's own card system. */
export interface PlatformStudent {
  code?: Numeric
  /** The student's name, or "人员不存在" if the school has no student with this number. */
  name?: string
  balance?: Numeric
}

export interface PlatformTransaction {
  time?: string
  /** 1: purchase, 2: reversal, 3: top-up, 4: refund. */
  deal_state?: Numeric
  amount?: Numeric
}

/** Payment status of a school fee. */
export const SchoolFeeStatus = { unpaid: 1, paid: 2 } as const
export type SchoolFeeStatus = (typeof SchoolFeeStatus)[keyof typeof SchoolFeeStatus]

/** A fee that a school charges one student. */
export interface SchoolFee {
  id?: number
  merchant_id?: Numeric
  /** The student's name. */
  bill_name?: string
  /** The student number. */
  bill_number?: Numeric
  total_fee?: Numeric
  /** One of the values of `SchoolFeeStatus`. */
  status?: Numeric
  /** The only month in which the fee can be paid, such as 202612. Without a month, the fee can be paid at any time. */
  water_month?: Numeric | null
}

export interface CampusNotice {
  id?: number
  title?: string
  describe?: string
  create_time?: string
  /** Path of the page that shows the notice. Defaults to the news page. */
  url?: string
}
