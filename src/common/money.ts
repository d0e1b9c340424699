/** Money is counted in whole cents, so that sums are exact; the server's yuan come as text or number. */
export function toCents(yuan: string | number | null | undefined): number {
  const cents = Math.round(Number(yuan) * 100)
  return Number.isFinite(cents) ? cents : 0
}

/** Cents as yuan with two decimals: 2680 is "26.80". */
export const toYuan = (cents: number) => (Math.round(cents) / 100).toFixed(2)

/** A server's amount with two decimals, whatever form it came in. */
export const yuan = (amount: string | number | null | undefined) => toYuan(toCents(amount))

/** An amount in a row of other values: `['手续费', { yuan: row.fee }]`. Nothing stands there until it is known. */
export interface Amount {
  yuan: string | number | null | undefined
}

export const isAmount = (value: unknown): value is Amount => typeof value === 'object' && !!value && 'yuan' in value

/** Parts the thousands of a figure, whatever stands around it: ¥7,206.80. */
export const partThousands = (figure: string | number) =>
  String(figure).replace(/\d+/, (whole) => whole.replace(/\B(?=(\d{3})+$)/g, ','))
