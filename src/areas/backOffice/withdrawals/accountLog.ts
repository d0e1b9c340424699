import { getCodeLabel } from '@/common/labels'
import { toCents, toYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import { timeP } from '@/common/time'
import { fullIncomeLabels, incomeLabels } from '@/records/bill'
import { OrderKind } from '@/records/orderKind'
import type { AccountLogRecord } from './replies'

/** Returns the amount of an income or withdrawal, in yuan. */
export const getAccountLogAmount = ({ now_money, order_price }: AccountLogRecord) => now_money ?? order_price

/** Returns the label of a withdrawal, which went either to a bank card or to WeChat. */
export const getWithdrawalLabel = ({ order_pay_way }: AccountLogRecord) =>
  order_pay_way?.includes('银行卡') ? '银行卡提现' : '微信提现'

/** Converts an income record to the title, note and amount of a row in the wallet. */
export function toIncomeRow(record: AccountLogRecord) {
  const orderType = Number(record.order_type)
  const voucherCents = orderType === OrderKind.scanToPay ? toCents(record.subsidy) : 0
  let note: string | undefined
  if (orderType === OrderKind.coupon) note = `(核销于:${timeP(record.use_time ?? 0)})`
  else if (voucherCents) note = `(含券${voucherCents / 100})`
  return {
    title: getCodeLabel(fullIncomeLabels, orderType) || record.order_pay_way,
    number: note,
    money: toYuan(toCents(getAccountLogAmount(record)) + voucherCents),
  }
}

/** Converts an income record to a row in the old wallet, which shows fewer details. */
export const toOldWalletIncomeRow = ({ order_type, order_price }: AccountLogRecord) => ({
  title: getCodeLabel(incomeLabels, order_type),
  money: order_price,
})

/**
 * Returns the bank's fee for a withdrawal to a bank card, in yuan. The bank charges 1 yuan for each transfer, and a
 * transfer can't exceed 40,000 yuan.
 */
export const getBankFee = (yuan: Numeric) => Math.ceil(toCents(yuan) / 40_000_00)
