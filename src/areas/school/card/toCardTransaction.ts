import { toText } from '@/common/coerce'
import { getCodeLabel } from '@/common/labels'
import type { CardTransaction } from './cardSystems'
import type { BashuTransaction, DlTransaction, DonglTransaction, PlatformTransaction, SxTransaction } from './records'

/** Codes for purchases in the SX card system. Each transaction contains its code in `TradeKind`. */
const sxPurchaseCodes = ['2041', '2048', '3032', '2032', '1022']

/** The `TradeKind` of canteen meals in the SX card system. */
const sxCanteenMeal = '3032独立售饭'

/**
 * Returns when a student bought a canteen meal, according to `TradeExplain`. `HappenTime` is only a fallback: it's the
 * time when the canteen uploaded its sales.
 */
function getSxMealTime({ HappenTime, TradeExplain }: SxTransaction) {
  const explanation = toText(TradeExplain)
  // The explanation starts with the time, sometimes after a prefix: "指盘汇总--20261222070001-早餐".
  const hasPrefix = explanation.includes('指盘汇总')
  const explanationFromTime = hasPrefix ? (explanation.split('--')[1] ?? '') : explanation
  const timeParts = /^(\d{4})(\d\d)(\d\d)(\d\d)(\d\d)(\d\d)/.exec(explanationFromTime)
  if (!timeParts) return toText(HappenTime)
  const [, year, month, day, hours, minutes, seconds] = timeParts
  return `${year}-${month}-${day} ${hours}:${minutes}:${seconds}`
}

/** Adds a plus sign to a positive amount. Negative amounts already have a minus sign. */
function formatSignedAmount(amount: number | string | undefined) {
  const plusSign = Number(amount) > 0 ? '+' : ''
  return plusSign + toText(amount)
}

/** Functions that convert campus card transactions for display, one for each card system. */
export const toCardTransaction = {
  SX(transaction: SxTransaction): CardTransaction {
    const { HappenTime, TradeKind, TradeMoney } = transaction
    const description = toText(TradeKind)
    const isExpense = sxPurchaseCodes.some((code) => description.includes(code))
    let sign = '+'
    if (isExpense) sign = '-'
    else if (Number(TradeMoney) === 0) sign = ''
    return {
      time: description === sxCanteenMeal ? getSxMealTime(transaction) : toText(HappenTime),
      description,
      amount: sign + toText(TradeMoney),
      isExpense,
    }
  },

  DL: ({ dealTime, feeName, monDeal }: DlTransaction): CardTransaction => ({
    time: toText(dealTime),
    description: toText(feeName),
    amount: Number(monDeal) === 0 ? '' : formatSignedAmount(monDeal),
    isExpense: Number(monDeal) < 0,
  }),

  Dongl({ paytime, paytype, grpName, winNo, fee }: DonglTransaction): CardTransaction {
    const amountInYuan = Number(fee) / 100
    return {
      time: toText(paytime),
      description: `${toText(paytype)}--${toText(grpName)}--机号:${toText(winNo)}`,
      amount: Number.isNaN(amountInYuan) ? '–' : formatSignedAmount(amountInYuan),
      isExpense: amountInYuan <= 0,
    }
  },

  Bashu({ tranDt, mercName, tranName, tranAmt }: BashuTransaction): CardTransaction {
    const isTopUp = Number(tranAmt) > 0
    return {
      // Formats 20261223120531 as "2026/12/23 12:05:31".
      time: toText(tranDt).replace(/^(.{4})(..)(..)(..)(..)/, '$1/$2/$3 $4:$5:'),
      description: `${toText(mercName)}--${toText(tranName)}`,
      amount: formatSignedAmount(tranAmt),
      isExpense: !isTopUp,
    }
  },

  platform({ time, deal_state, amount }: PlatformTransaction): CardTransaction {
    const isExpense = Number(deal_state) === 1
    return {
      time: toText(time),
      description: getCodeLabel({ 1: '扣款', 2: '回退', 3: '充值', 4: '退款' }, deal_state),
      amount: (isExpense ? '-' : '') + toText(amount),
      isExpense,
    }
  },
}
