import type { Numeric } from '@/common/numeric'

/*
 * Students and transactions as the campus card systems return them. Every system has its own field names.
 * `cardSystems.ts` converts these records to `CampusCard` and `CardTransaction`.
 */

export interface SxStudent {
  ACC_NO?: Numeric
  ACC_NAME?: string
  /** "正常" for a usable card, otherwise the reason why the card is blocked. */
  ACC_STATE?: string
  /** Balance in cents. */
  ACC_MONEY?: Numeric
}

export interface SxTransaction {
  HappenTime?: string
  /** Type of the transaction as a code and a name, such as "3032独立售饭". */
  TradeKind?: string
  TradeMoney?: Numeric
  /** Description of the transaction, which contains its time as YYYYMMDDhhmmss. */
  TradeExplain?: string
}

export interface DlStudent {
  accNum?: Numeric
  accName?: string
  /** Number of the student's identity card. */
  idNo?: string
  /** 1 for a usable card. Any other value means that the card is reported as lost. */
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
  /** Flags of one character each. The third flag is "0" unless the card is reported as lost. */
  status?: string
}

export interface BashuTransaction {
  /** Time as YYYYMMDDhhmmss. */
  tranDt?: string
  mercName?: string
  tranName?: string
  tranAmt?: Numeric
}

/** Student whose campus card is managed by the platform itself. */
export interface PlatformStudent {
  code?: Numeric
  /** Name of the student, or "人员不存在" if the school has no student with this number. */
  name?: string
  balance?: Numeric
}

export interface PlatformTransaction {
  time?: string
  /** 1 purchase, 2 reversal, 3 top-up, 4 refund. */
  deal_state?: Numeric
  amount?: Numeric
}

/** Fee that a school charges for one student. */
export interface SchoolFee {
  id?: number
  merchant_id?: Numeric
  bill_name?: string
  bill_number?: Numeric
  total_fee?: Numeric
  /** 1 for an unpaid fee, 2 for a paid fee. */
  status?: Numeric
  /** Billing month, such as 202612. A fee without a billing month can be paid at any time. */
  water_month?: Numeric | null
}

export interface CampusNotice {
  id?: number
  title?: string
  describe?: string
  create_time?: string
  /** Path of the page that shows the notice. Without a path, the news page shows the notice. */
  url?: string
}
