import { getCodeLabel } from '@/common/labels'
import { toCents, toYuan } from '@/common/money'
import type { Numeric } from '@/common/numeric'
import { timeP } from '@/common/time'
import { fullIncomeLabels, incomeLabels } from '@/records/bill'
import { OrderKind } from '@/records/orderKind'
import type { AccountLogRecord } from './replies'

/** Returns the amount of a wallet transaction in yuan. Some transactions only have an `order_price`. */
export const getTransactionAmountInYuan = ({ now_money, order_price }: AccountLogRecord) => now_money ?? order_price

/** Returns the label that says whether a withdrawal went to a bank card or to WeChat. */
export const getWithdrawalMethodLabel = ({ order_pay_way }: AccountLogRecord) =>
  order_pay_way?.includes('银行卡') ? '银行卡提现' : '微信提现'

/** Converts an income record to the title, subtitle and amount of a row in the wallet. */
export function toIncomeRow(record: AccountLogRecord) {
  const orderType = Number(record.order_type)
  // If the customer used a city voucher, add the voucher's value, which the record's amount doesn't include.
  const voucherCents = orderType === OrderKind.scanToPay ? toCents(record.subsidy) : 0
  let subtitle: string | undefined
  if (orderType === OrderKind.coupon) subtitle = `(核销于:${timeP(record.use_time ?? 0)})`
  else if (voucherCents) subtitle = `(含券${voucherCents / 100})`
  return {
    title: getCodeLabel(fullIncomeLabels, orderType) || record.order_pay_way,
    subtitle,
    money: toYuan(toCents(getTransactionAmountInYuan(record)) + voucherCents),
  }
}

/** Converts an income record to a row in the old wallet, which shows fewer details. */
export const toOldWalletIncomeRow = ({ order_type, order_price }: AccountLogRecord) => ({
  title: getCodeLabel(incomeLabels, order_type),
  money: order_price,
})

/** Returns the bank's fee for a withdrawal to a bank card, in yuan. Large amounts need several transfers. */
export function getBankWithdrawalFee(yuan: Numeric) {
  const feePerTransfer = 1
  const maxCentsPerTransfer = 40_000_00
  const transferCount = Math.ceil(toCents(yuan) / maxCentsPerTransfer)
  return transferCount * feePerTransfer
}
