/** Converts an amount from the server to cents. The app calculates in whole cents to avoid rounding errors. */
export function toCents(yuan: string | number | null | undefined): number {
  const cents = Math.round(Number(yuan) * 100)
  return Number.isFinite(cents) ? cents : 0
}

/**
 * Whether a price from the server is a number, including 0 for free products. The price can also be missing, or text
 * such as 面议 (negotiable).
 */
export const isNumericPrice = (price: string | number | null | undefined) =>
  String(price ?? '').trim() !== '' && Number.isFinite(Number(price))

/** Converts cents to yuan with two decimals: 2680 becomes "26.80". */
export const toYuan = (cents: number) => (Math.round(cents) / 100).toFixed(2)

/** Formats an amount from the server with two decimals. A missing or invalid amount becomes "0.00". */
export const formatYuan = (amount: string | number | null | undefined) => toYuan(toCents(amount))

type PricedLines = readonly (readonly [price: string | number | null | undefined, count?: unknown])[]

/** Adds up prices in yuan, multiplied by their quantities. Returns the total in cents, which can include fractions. */
function sumPricesInExactCents(lines: PricedLines) {
  // Calculate with millionths of a yuan. Whole numbers avoid rounding errors.
  const millionths = lines.reduce((sum, [price, count = 1]) => {
    const priceInMillionths = Math.round((Number(price) || 0) * 1_000_000)
    return sum + priceInMillionths * Number(count)
  }, 0)
  const millionthsPerCent = 10_000
  return millionths / millionthsPerCent
}

/**
 * Returns the total price in whole cents, rounded down. Rounds the total, not each price: three items at 0.125 yuan
 * each cost 37 cents. An invalid quantity results in 0.
 */
export const getTotalInCentsRoundedDown = (lines: PricedLines) => Math.trunc(sumPricesInExactCents(lines)) || 0

/** Returns the total price in whole cents. Rounds the total, not each price. An invalid quantity results in 0. */
export const getRoundedTotalInCents = (lines: PricedLines) => Math.round(sumPricesInExactCents(lines)) || 0

/**
 * An amount of money in a list of labelled values, such as `['手续费', { yuan: row.fee }]`. The value stays blank until
 * the amount is known.
 */
export interface YuanAmount {
  yuan: string | number | null | undefined
  /** Cross out the amount, because it is a former price. */
  old?: boolean
}

export const isYuanAmount = (value: unknown): value is YuanAmount =>
  typeof value === 'object' && value !== null && 'yuan' in value

/** Adds thousands separators to the first number in a text: "¥7206.80" becomes "¥7,206.80". */
export function addThousandsSeparators(amount: string | number) {
  // Matches each position that is followed by groups of three digits.
  const separatorPositions = /\B(?=(\d{3})+$)/g
  return String(amount).replace(/\d+/, (digits) => digits.replace(separatorPositions, ','))
}
