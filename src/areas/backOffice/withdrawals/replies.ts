import type { Numeric } from '@/common/numeric'

/** Money that came into a wallet or left it. Amounts are yuan. */
export interface AccountLogRecord {
  id?: number
  create_time?: string
  /** Its words stand in `records/bill.ts`; 5 is a withdrawal. */
  order_type?: Numeric
  /** How it was paid, in words. */
  order_pay_way?: string
  now_money?: Numeric | null
  order_price?: Numeric
  /** What a voucher paid of it. */
  subsidy?: Numeric | null
  /** When a coupon was written off, in Unix seconds. */
  use_time?: Numeric
}

/** Money that customers paid to the shop's bank account. */
export interface MoneyInRecord {
  create_time?: string
  title?: string
  money?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'merchant.AccountList': { order?: AccountLogRecord[] | null } | null
    /** What is kept of a withdrawal: 0.006 are 0.6 %. */
    'merchant.getRate': Numeric
    'merchant.doCash': null
    'merchant.merchant_createOrder': null
    'merchant.getMerMoneyInLog': MoneyInRecord[] | null
    'merchant.getCashOrder': Numeric
    /** Used pickup cards that the merchant still has to pay back. */
    'merchant.getMerBenjin': { money?: Numeric } | null
  }

  interface RequestParams {
    'merchant.AccountList': { isMerchants?: string; page: Numeric; type: Numeric }
    'merchant.doCash': {
      name: string
      mobile: string
      code: string
      money: string
      isMerchants?: Numeric
      /** 1 to the linked WeChat, 2 to the one with this `openid`. */
      type?: Numeric
      openid?: string
    }
    'merchant.merchant_createOrder': { merchant_id: Numeric }
    'merchant.getCashOrder': { merchant_id: Numeric }
  }
}
