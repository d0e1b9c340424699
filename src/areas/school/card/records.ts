import type { Numeric } from '@/common/numeric'

/*
 * What the card systems know of a pupil and of what he paid with his card. Each has names of its own; `systems` makes
 * one card and one kind of entry of them.
 */

export interface SxPupil {
  ACC_NO?: Numeric
  ACC_NAME?: string
  /** "正常", or why the card can't be used. */
  ACC_STATE?: string
  /** In cents. */
  ACC_MONEY?: Numeric
}

export interface SxEntry {
  HappenTime?: string
  /** A code and its name: "3032独立售饭". */
  TradeKind?: string
  TradeMoney?: Numeric
  /** Holds the time as YYYYMMDDhhmmss among other things. */
  TradeExplain?: string
}

export interface DlPupil {
  accNum?: Numeric
  accName?: string
  /** Number of the identity card. */
  idNo?: string
  /** 1: usable. */
  cardStatusNum?: Numeric
  balance?: Numeric
}

export interface DlEntry {
  dealTime?: string
  feeName?: string
  /** Less than nothing when it was spent. */
  monDeal?: Numeric
}

export interface DonglPupil {
  accountno?: Numeric
  empname?: string
  /** "正常", "挂失" or another state. */
  cardstat?: string
  /** In cents. */
  cardje?: Numeric
}

export interface DonglEntry {
  paytime?: string
  paytype?: string
  grpName?: string
  /** Number of the till. */
  winNo?: Numeric
  /** In cents, less than nothing when it was spent. */
  fee?: Numeric
}

export interface BashuPupil {
  name?: string
  code?: Numeric
  acctId?: Numeric
  custId?: Numeric
  custMemberId?: Numeric
  acctType?: Numeric
  cardId?: Numeric
  acctIdx?: Numeric
  acctAmt?: Numeric
  /** Flags; the third is "0" unless the card is reported lost. */
  status?: string
}

export interface BashuEntry {
  /** YYYYMMDDhhmmss */
  tranDt?: string
  mercName?: string
  tranName?: string
  tranAmt?: Numeric
}

/** Of the platform's own cards. */
export interface OwnPupil {
  code?: Numeric
  /** "人员不存在" when the school has no such pupil. */
  name?: string
  balance?: Numeric
}

export interface OwnEntry {
  time?: string
  /** 1 spent, 2 taken back, 3 topped up, 4 refunded. */
  deal_state?: Numeric
  amount?: Numeric
}

/** A school's bill for one pupil. */
export interface SchoolFee {
  id?: number
  merchant_id?: Numeric
  bill_name?: string
  bill_number?: Numeric
  total_fee?: Numeric
  /** 1 unpaid, 2 paid. */
  status?: Numeric
  /** The month it is for, such as 202612. */
  water_month?: Numeric | null
}

export interface CampusNotice {
  id?: number
  title?: string
  describe?: string
  create_time?: string
  /** The page that shows it, if not the usual one. */
  url?: string
}
