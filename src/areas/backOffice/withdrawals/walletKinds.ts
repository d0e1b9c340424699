import type { RequestParams } from '@/api/replies'
import type { Reply } from '@/api/request'
import type { Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'

/** A row in a wallet's list of income or withdrawals. */
export interface WalletTransaction {
  id?: Numeric
  title?: string
  /** Text below the title. */
  subtitle?: string
  time?: string
  money?: Numeric | null
}

/** Options for one kind of wallet. Users can withdraw money to WeChat from all of these wallets. */
export interface WalletKind {
  /** Maximum amount of one withdrawal, and the message for users who enter more. */
  maxAmount?: { yuan: number; message: string }
  /**
   * Text of the button for linking another WeChat account. Omit this text if withdrawals go to the WeChat account in
   * which the user has opened the page.
   */
  relinkButtonText?: string
  namePlaceholder: string
  /** Text before the fee rate. */
  feeText: string
  /** Text about the daily limit, shown after the fee rate. */
  dailyLimitText: string
  /** Returns the request params that aren't in the form. `isMerchants` is the page's query parameter. */
  getRequestParams: (isMerchants: string) => Pick<RequestParams['merchant.doCash'], 'isMerchants' | 'type' | 'openid'>
  /** Whether this is the shop's old wallet. It shows fewer details, and its form stays open after a withdrawal. */
  isOldWallet?: boolean
  /** Replaces the usual lists of income and withdrawals. `type` is 1 for the first tab and 2 for the second. */
  customRecords?: {
    tabs: [income: string, outgoing: string]
    load: (page: number, type: 1 | 2) => Promise<Reply<WalletTransaction[] | null>>
  }
}

/** The usual wallet in the app. */
const appWallet: WalletKind = {
  maxAmount: { yuan: 300, message: '单笔提现金额不可超过300元' },
  relinkButtonText: '重新绑定',
  namePlaceholder: '与微信实名认证的一致',
  feeText: '*商户号提现提现费率',
  dailyLimitText: '上限300,超过请分日提现或者使用公众号大额提现入口。',
  getRequestParams: (isMerchants) => ({ isMerchants, type: 1 }),
}

/** The wallet on the website. Users open it in WeChat to withdraw larger amounts. */
const webWallet: WalletKind = {
  maxAmount: { yuan: 20_000, message: '单笔提现金额不可超过2万元' },
  namePlaceholder: '与当前微信实名认证一致',
  feeText: '*商户号提现提现费率',
  dailyLimitText: '上限20000,超过请分日提现。',
  getRequestParams: (isMerchants) => ({ isMerchants, type: 2, openid: storage.get('openid') ?? '' }),
}

const oldWallet: WalletKind = {
  relinkButtonText: '去更改',
  namePlaceholder: '未填写',
  feeText: '*提现费率',
  dailyLimitText: '上限5000,超过请分日提现。',
  getRequestParams: () => ({}),
  isOldWallet: true,
}

export const walletKinds = { app: appWallet, web: webWallet, old: oldWallet }
