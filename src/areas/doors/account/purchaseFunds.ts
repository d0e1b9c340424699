import { api } from '@/api'
import { walletKinds, type WalletKind, type WalletTransaction } from '@/areas/backOffice/withdrawals/walletKinds'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber } from '@/common/numeric'
import { timeFMD } from '@/common/time'
import type { PurchaseFundEntry } from './replies'

/**
 * Converts a payment to the wallet's format. For final payments, the server uses different fields than for all others.
 */
function toWalletTransaction(entry: PurchaseFundEntry): WalletTransaction {
  const { id } = entry
  const isFinalPayment = isSameNumber(entry.use_type, 2)
  if (isFinalPayment) {
    const { order_pay_wayb: title, small_balance_time: time, small_balance: money } = entry
    return { id, title, time: timeFMD(time ?? 0), money }
  }
  const { order_pay_way: title, deposit_time: time, deposit: money } = entry
  return { id, title, time: timeFMD(time ?? 0), money }
}

/**
 * The wallet that dealers use to pay for doors. Its balance is the user's normal balance, but its payment history is
 * separate.
 */
export const purchaseFunds: WalletKind = {
  ...walletKinds.app,
  getRequestParams: () => ({ isMerchants: 2, type: 2 }),
  customRecords: {
    tabs: ['充值记录', '支付记录'],
    async load(page, type) {
      const reply = await api.door.moneyLog({ page, type })
      return { ...reply, data: reply.data && arrayOrEmpty(reply.data).map(toWalletTransaction) }
    },
  },
}
