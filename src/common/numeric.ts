/** Ids and amounts come as numbers or as text, by the endpoint. */
export type Numeric = string | number

/** Whether two ids are one, in whatever form they came; nothing is 0. */
export const isSameNumber = (one: Numeric | null | undefined, other: Numeric | null | undefined) =>
  Number(one || 0) === Number(other || 0)
