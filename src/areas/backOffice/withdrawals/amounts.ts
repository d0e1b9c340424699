import { getLabel } from '@/common/labels'
import { toCents, toYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import { timeP } from '@/common/time'
import { fullIncomeLabels, incomeLabels } from '@/records/bill'
import { OrderKind } from '@/records/orderKind'
import type { AccountLogRecord } from './replies'

export const moneyOf = ({ now_money, order_price }: AccountLogRecord) => now_money ?? order_price

/** Both of a merchant's wallets have their withdrawals in one list. */
export const wayOut = ({ order_pay_way }: AccountLogRecord) =>
  order_pay_way?.includes('银行卡') ? '银行卡提现' : '微信提现'

/** How a row tells what came in: what for, what belongs to it, and how much, a voucher's part included. */
export function incomeOf(row: AccountLogRecord) {
  const kind = Number(row.order_type)
  const voucher = kind === OrderKind.scanToPay ? toCents(row.subsidy) : 0
  return {
    title: getLabel(fullIncomeLabels, kind) || row.order_pay_way,
    number:
      kind === OrderKind.coupon
        ? `(核销于:${timeP(row.use_time ?? 0)})`
        : voucher
          ? `(含券${voucher / 100})`
          : undefined,
    money: toYuan(toCents(moneyOf(row)) + voucher),
  }
}

/** The same in the older wallet. */
export const plainIncomeOf = ({ order_type, order_price }: AccountLogRecord) => ({
  title: getLabel(incomeLabels, order_type),
  money: order_price,
})

/** The bank's fee in yuan: one for every started 40000. */
export const bankFee = (yuan: Numeric) => Math.ceil(toCents(yuan) / 40_000_00)
