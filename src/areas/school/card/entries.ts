/*
 * Turns one transaction, in the field names of its card system, into a `CardEntry` for display.
 * The methods of `entryOf` share no state. What marks a purchase differs by system (a code in the
 * text, the sign of the amount or a state number), so each method sets `spent` and the sign
 * itself.
 */
import { toText } from '@/common/coerce'
import { getLabel } from '@/common/labels'
import type { BashuEntry, DlEntry, DonglEntry, OwnEntry, SxEntry } from './records'
import type { CardEntry } from './systems'

const sxSpending = ['2041', '2048', '3032', '2032', '1022']
/** Of meals at the counter the time that counts stands in the explanation: the till sends them in later. */
const atCounter = '3032独立售饭'

function mealTime({ HappenTime, TradeExplain }: SxEntry) {
  const text = toText(TradeExplain)
  // "指盘汇总--20261222070001-早餐" gives "20261222070001", which becomes "2026-12-22 07:00:01". Text
  // without 14 leading digits in that place falls back to `HappenTime`.
  const stamp = (text.includes('指盘汇总') ? text.split('--')[1] : text)?.split('-')[0] ?? ''
  const parts = /^(\d{4})(\d\d)(\d\d)(\d\d)(\d\d)(\d\d)/.exec(stamp)
  if (!parts) return toText(HappenTime)
  const [, year, month, day, ...time] = parts
  return `${year}-${month}-${day} ${time.join(':')}`
}

const signed = (amount: number | string | undefined) => `${Number(amount) > 0 ? '+' : ''}${toText(amount)}`

/** What was paid with a card, or put on it, as each system tells it. */
export const entryOf = {
  SX(entry: SxEntry): CardEntry {
    const { HappenTime, TradeKind, TradeMoney } = entry
    const kind = toText(TradeKind)
    const spent = sxSpending.some((code) => kind.includes(code))
    // The sign follows from the kind, not from the amount: "12.50" of kind "3032独立售饭" becomes
    // "-12.50". A zero that wasn't spent gets no sign.
    const sign = spent ? '-' : Number(TradeMoney) === 0 ? '' : '+'
    return {
      time: kind === atCounter ? mealTime(entry) : toText(HappenTime),
      kind,
      amount: sign + toText(TradeMoney),
      spent,
    }
  },
  DL: ({ dealTime, feeName, monDeal }: DlEntry): CardEntry => ({
    time: toText(dealTime),
    kind: toText(feeName),
    amount: Number(monDeal) === 0 ? '' : signed(monDeal),
    spent: Number(monDeal) < 0,
  }),
  Dongl({ paytime, paytype, grpName, winNo, fee }: DonglEntry): CardEntry {
    // 150 cents become "+1.5". A missing `fee` becomes NaN, which shows a dash and isn't spent,
    // while 0 counts as spent.
    const yuan = Number(fee) / 100
    return {
      time: toText(paytime),
      kind: `${toText(paytype)}--${toText(grpName)}--机号:${toText(winNo)}`,
      amount: Number.isNaN(yuan) ? '–' : signed(yuan),
      spent: yuan <= 0,
    }
  },
  // The pattern covers only the first 12 characters, so the seconds stay behind the last colon:
  // "20261223120531" becomes "2026/12/23 12:05:31".
  Bashu: ({ tranDt, mercName, tranName, tranAmt }: BashuEntry): CardEntry => ({
    time: toText(tranDt).replace(/^(.{4})(..)(..)(..)(..)/, '$1/$2/$3 $4:$5:'),
    kind: `${toText(mercName)}--${toText(tranName)}`,
    amount: signed(tranAmt),
    spent: !(Number(tranAmt) > 0),
  }),
  own({ time, deal_state, amount }: OwnEntry): CardEntry {
    const spent = Number(deal_state) === 1
    return {
      time: toText(time),
      kind: getLabel({ 1: '扣款', 2: '回退', 3: '充值', 4: '退款' }, deal_state),
      amount: (spent ? '-' : '') + toText(amount),
      spent,
    }
  },
}
