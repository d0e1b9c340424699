import type { Numeric } from '@/common/numeric'

/** A wallet transaction: income or a withdrawal. Amounts are in yuan. */
export interface AccountLogRecord {
  id?: number
  create_time?: string
  /** Type of the paid order, or 5 for a withdrawal. `records/bill.ts` contains the labels. */
  order_type?: Numeric
  /** Name of the payment method. */
  order_pay_way?: string
  /** Amount of the transaction. If it's missing, the app shows `order_price` instead. */
  now_money?: Numeric | null
  order_price?: Numeric
  /** Part of the price that was paid with a city voucher. */
  subsidy?: Numeric | null
  /** Time at which the customer used a coupon, in Unix seconds. */
  use_time?: Numeric
}

/** Income of a shop. The amount is in yuan. */
export interface MoneyInRecord {
  create_time?: string
  title?: string
  money?: Numeric
}

declare module '@/api/replies' {
  interface Replies {
    'merchant.AccountList': { order?: AccountLogRecord[] | null } | null
    /** Fee for a withdrawal, as a share of the amount: 0.006 means 0.6 %. */
    'merchant.getRate': Numeric
    'merchant.doCash': null
    /** Withdraws the shop's whole balance to the merchant's bank card. */
    'merchant.merchant_createOrder': null
    'merchant.getMerMoneyInLog': MoneyInRecord[] | null
    /** Total of the shop's cash orders, in yuan. The app adds this amount to the shop's balance. */
    'merchant.getCashOrder': Numeric
    /** Amount in yuan that the merchant still owes the platform for redeemed pickup cards. */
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
      /** 1: withdraw to the linked WeChat account, 2: withdraw to the account with this `openid`. */
      type?: Numeric
      openid?: string
    }
    'merchant.merchant_createOrder': { merchant_id: Numeric }
    'merchant.getCashOrder': { merchant_id: Numeric }
  }
}
