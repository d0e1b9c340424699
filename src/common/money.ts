/** Converts an amount from the server to cents. The app calculates in whole cents to avoid rounding errors. */
export function toCents(yuan: string | number | null | undefined): number {
  const cents = Math.round(Number(yuan) * 100)
  return Number.isFinite(cents) ? cents : 0
}

/** Converts cents to yuan with two decimals: 2680 becomes "26.80". */
export const toYuan = (cents: number) => (Math.round(cents) / 100).toFixed(2)

/** Formats an amount from the server with two decimals. A missing or invalid amount becomes "0.00". */
export const formatYuan = (amount: string | number | null | undefined) => toYuan(toCents(amount))

type PricedLines = readonly (readonly [price: string | number | null | undefined, count?: unknown])[]

/** Adds up prices in yuan, multiplied by their quantities. Returns cents, which can have decimals. */
const sumExactCents = (lines: PricedLines) =>
  lines.reduce((sum, [price, count = 1]) => {
    const millionthsOfYuan = Math.round((Number(price) || 0) * 1e6)
    return sum + millionthsOfYuan * Number(count)
  }, 0) / 1e4

/**
 * Returns the total price in cents, without fractions of a cent. Only the total is truncated: three items for 0.125
 * yuan cost 37 cents. Rounding each price first, as `toCents` does, would result in 39 cents.
 */
export const truncateSumToCents = (lines: PricedLines) => Math.trunc(sumExactCents(lines)) || 0

/** Returns the total price in cents. Only the total is rounded, not the individual prices. */
export const roundSumToCents = (lines: PricedLines) => Math.round(sumExactCents(lines)) || 0

/**
 * Marks a value in a list of facts as an amount of money: `['手续费', { yuan: row.fee }]`. The list stays empty there
 * until the amount is known.
 */
export interface YuanAmount {
  yuan: string | number | null | undefined
  /** Cross out the amount, because it is a former price. */
  old?: boolean
}

export const isYuanAmount = (value: unknown): value is YuanAmount =>
  typeof value === 'object' && !!value && 'yuan' in value

/** Adds thousands separators to the first number in a text: "¥7206.80" becomes "¥7,206.80". */
export const addThousandsSeparators = (amount: string | number) =>
  String(amount).replace(/\d+/, (digits) => digits.replace(/\B(?=(\d{3})+$)/g, ','))
