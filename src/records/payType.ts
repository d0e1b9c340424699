/** Payment method: the `type` of a payment. The local server uses the same values. */
export const PayType = {
  weChat: 1,
  alipay: 2,
  /** WeChat payment on the website, opened in WeChat's own browser. */
  inWeChat: 3,
  /** Balance of the user's account. Requires the payment password. */
  balance: 4,
  /** Balance of the user's account in the talent portal. */
  talentWallet: 5,
} as const
export type PayType = (typeof PayType)[keyof typeof PayType]
