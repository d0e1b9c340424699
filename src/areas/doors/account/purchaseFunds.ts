import { api } from '@/api'
import { walletKinds, type WalletKind, type WalletLine } from '@/areas/backOffice/withdrawals/kinds'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber } from '@/common/numeric'
import { timeFMD } from '@/common/time'
import type { PurchaseFundEntry } from './replies'

const lineOf = (row: PurchaseFundEntry): WalletLine =>
  isSameNumber(row.use_type, 2)
    ? {
        id: row.id,
        title: row.order_pay_wayb,
        time: timeFMD(row.small_balance_time ?? 0),
        money: row.small_balance,
      }
    : { id: row.id, title: row.order_pay_way, time: timeFMD(row.deposit_time ?? 0), money: row.deposit }

/** The money with which a dealer pays for doors: it is his own balance, with records of its own. */
export const purchaseFunds: WalletKind = {
  ...walletKinds.own,
  request: () => ({ isMerchants: 2, type: 2 }),
  log: {
    tabs: ['充值记录', '支付记录'],
    async load(page, type) {
      const reply = await api.door.moneyLog({ page, type })
      return { ...reply, data: reply.data && arrayOrEmpty(reply.data).map(lineOf) }
    },
  },
}
