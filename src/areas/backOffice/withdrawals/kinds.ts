import type { RequestParams } from '@/api/replies'
import type { Reply } from '@/api/request'
import type { Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'

/** A movement of money, as `BillRow` draws it. */
export interface WalletLine {
  id?: Numeric
  title?: string
  number?: string
  time?: string
  money?: Numeric | null
}

/** In what the wallets differ whose money goes to WeChat. */
export interface WalletKind {
  /** Most that goes out at once, and what is said above it. */
  most?: { yuan: number; words: string }
  /** Leads to the user's linked WeChat. Without it the money goes to the WeChat that opened the page. */
  relink?: string
  nameHint: string
  /** Stand before and behind the fee. */
  feeWords: string
  limitWords: string
  /** What a withdrawal says besides what is typed. */
  request: (isMerchants: string) => Pick<RequestParams['merchant.doCash'], 'isMerchants' | 'type' | 'openid'>
  /** The shop's money as it is now, in shorter words; the form stays open for another withdrawal. */
  older?: boolean
  /** What came in (1) and what left (2), where that is kept by itself. */
  log?: {
    tabs: [came: string, left: string]
    load: (page: number, type: 1 | 2) => Promise<Reply<WalletLine[] | null>>
  }
}

const ownWallet: WalletKind = {
  most: { yuan: 300, words: '单笔提现金额不可超过300元' },
  relink: '重新绑定',
  nameHint: '与微信实名认证的一致',
  feeWords: '*商户号提现提现费率',
  limitWords: '上限300,超过请分日提现或者使用公众号大额提现入口。',
  request: (isMerchants) => ({ isMerchants, type: 1 }),
}

const webWallet: WalletKind = {
  most: { yuan: 20_000, words: '单笔提现金额不可超过2万元' },
  nameHint: '与当前微信实名认证一致',
  feeWords: '*商户号提现提现费率',
  limitWords: '上限20000,超过请分日提现。',
  request: (isMerchants) => ({ isMerchants, type: 2, openid: storage.get('openid') ?? '' }),
}

const olderWallet: WalletKind = {
  relink: '去更改',
  nameHint: '未填写',
  feeWords: '*提现费率',
  limitWords: '上限5000,超过请分日提现。',
  request: () => ({}),
  older: true,
}

export const walletKinds = { own: ownWallet, web: webWallet, older: olderWallet }
