/**
 * The server now and then answers with another kind of value than usual: `''` or `{}` for a list, a number or a list
 * for a text. Such a value counts as nothing.
 */

/** The rows of a list, whatever came: `listOf(reply.data).map(…)`. */
export function arrayOrEmpty<Row>(given: readonly Row[] | null | undefined): NonNullable<Row>[]
export function arrayOrEmpty<Row = unknown>(given: unknown): NonNullable<Row>[]
export function arrayOrEmpty(given: unknown) {
  return Array.isArray(given) ? given.filter((row) => row !== null && row !== undefined && row !== '') : []
}

/** Whether there is anything in it: a list without rows and a record without fields are nothing. */
export const hasContent = (given: unknown) =>
  typeof given === 'object' ? Object.keys(given ?? {}).length > 0 : Boolean(given)

/** Words to show, whatever came; numbers are words, too. */
export const toText = (given: unknown) => (typeof given === 'string' || typeof given === 'number' ? String(given) : '')

/** A record among words leaves nothing there, where it would say "[object Object]". */
const blankPrototype = Object.create(Object.prototype, { toString: { value: () => '' } }) as object

/** Makes all records of an answer such ones, however a page puts its texts together. */
export function withBlankToString<Data>(given: Data): Data {
  if (!given || typeof given !== 'object') return given
  if (!Array.isArray(given)) Object.setPrototypeOf(given, blankPrototype)
  Object.values(given).forEach(withBlankToString)
  return given
}

/** What a field holds as JSON. Nothing where that can't be read: `parseJson<Address>(order.address_data)?.city`. */
export function parseJson<T extends object>(given: unknown): T | undefined {
  try {
    // Some replies hold the record itself instead of its text.
    const value: unknown = typeof given === 'string' ? withBlankToString(JSON.parse(given)) : given
    return value && typeof value === 'object' ? (value as T) : undefined
  } catch {
    return undefined
  }
}
