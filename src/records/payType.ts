/** How one pays: the `type` of a payment. The local server reads it, too. */
export const PayType = {
  weChat: 1,
  alipay: 2,
  /** Within WeChat's own browser. */
  inWeChat: 3,
  /** With the payment password. */
  balance: 4,
  talentWallet: 5,
} as const
export type PayType = (typeof PayType)[keyof typeof PayType]
