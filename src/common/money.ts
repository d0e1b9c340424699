/** Money is counted in whole cents, so that sums are exact; the server's yuan come as text or number. */
export function toCents(yuan: string | number | null | undefined): number {
  const cents = Math.round(Number(yuan) * 100)
  return Number.isFinite(cents) ? cents : 0
}

/** Cents as yuan with two decimals: 2680 is "26.80". */
export const toYuan = (cents: number) => (Math.round(cents) / 100).toFixed(2)

/** A server's amount with two decimals, whatever form it came in. */
export const formatYuan = (amount: string | number | null | undefined) => toYuan(toCents(amount))

/**
 * What goods cost in cents, with what is below a cent cut off once, at the sum: three at 0.125 are 37 cents. To round
 * each price before, as `toCents` does, would give 39.
 */
export const truncateSumToCents = (lines: PricedLines) => Math.trunc(sumExactCents(lines)) || 0
/** The same, rounded once, at the sum. */
export const roundSumToCents = (lines: PricedLines) => Math.round(sumExactCents(lines)) || 0

type PricedLines = readonly (readonly [price: string | number | null | undefined, count?: unknown])[]
const sumExactCents = (lines: PricedLines) =>
  lines.reduce((sum, [price, count = 1]) => sum + Math.round((Number(price) || 0) * 1e6) * Number(count), 0) / 1e4

/** An amount in a row of other values: `['手续费', { yuan: row.fee }]`. Nothing stands there until it is known. */
export interface YuanAmount {
  yuan: string | number | null | undefined
  /** A former price, struck through. */
  old?: boolean
}

export const isYuanAmount = (value: unknown): value is YuanAmount =>
  typeof value === 'object' && !!value && 'yuan' in value

/** Parts the thousands of a figure, whatever stands around it: ¥7,206.80. */
export const addThousandsSeparators = (figure: string | number) =>
  String(figure).replace(/\d+/, (whole) => whole.replace(/\B(?=(\d{3})+$)/g, ','))
