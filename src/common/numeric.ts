/** An id, code or amount from the server. Some replies contain a number, others a string. */
export type Numeric = string | number

/** Returns whether two numbers are equal, even if one of them is a string. A missing number counts as 0. */
export const isSameNumber = (first: Numeric | null | undefined, second: Numeric | null | undefined) =>
  Number(first || 0) === Number(second || 0)
