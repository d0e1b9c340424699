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

/** Returns the part of a payment that the customer covered with a city voucher. */
const getVoucherCents = ({ order_type, subsidy }: AccountLogRecord) =>
  Number(order_type) === OrderKind.scanToPay ? toCents(subsidy) : 0

/** Returns the time at which a coupon was redeemed, or the value of a city voucher. Undefined for all other income. */
function findIncomeSubtitle(record: AccountLogRecord) {
  if (Number(record.order_type) === OrderKind.coupon) return `(核销于:${timeP(record.use_time ?? 0)})`
  const voucherCents = getVoucherCents(record)
  return voucherCents ? `(含券${voucherCents / 100})` : undefined
}

/** Converts an income record to the title, subtitle and amount of a row in the wallet. */
export const toIncomeRow = (record: AccountLogRecord) => ({
  title: getCodeLabel(fullIncomeLabels, Number(record.order_type)) || record.order_pay_way,
  subtitle: findIncomeSubtitle(record),
  // The record's amount doesn't include the voucher.
  money: toYuan(toCents(getTransactionAmountInYuan(record)) + getVoucherCents(record)),
})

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
