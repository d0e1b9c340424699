/**
 * Conversions for values whose type can't be trusted. The server sometimes sends `''` or `{}` instead of a list, or a
 * number or a list instead of a string. These functions treat values of the wrong type as missing.
 */

/** Returns the items of an array without empty ones, or an empty array if the value isn't an array. */
export function arrayOrEmpty<Item>(value: readonly Item[] | null | undefined): NonNullable<Item>[]
export function arrayOrEmpty<Item = unknown>(value: unknown): NonNullable<Item>[]
export function arrayOrEmpty(value: unknown) {
  if (!Array.isArray(value)) return []
  return value.filter((item) => item !== null && item !== undefined && item !== '')
}

/** Returns whether a value contains any data. Arrays without items and objects without fields count as empty. */
export const hasContent = (value: unknown) =>
  typeof value === 'object' ? Object.keys(value ?? {}).length > 0 : Boolean(value)

/** Converts a string or number to a string. Returns an empty string for all other types. */
export const toText = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '')

const blankPrototype = Object.create(Object.prototype, { toString: { value: () => '' } }) as object

/**
 * Changes all objects within the data so that they convert to an empty string. Otherwise, pages that build a text from
 * an unexpected object would show "[object Object]".
 */
export function makeObjectsBlankInText<Data>(data: Data): Data {
  if (!data || typeof data !== 'object') return data
  if (!Array.isArray(data)) Object.setPrototypeOf(data, blankPrototype)
  Object.values(data).forEach(makeObjectsBlankInText)
  return data
}

/**
 * Parses the JSON text of an object or array. Returns undefined if the text isn't valid JSON or contains anything else.
 */
export function parseJson<T extends object>(json: unknown): T | undefined {
  try {
    // Some replies contain the object itself instead of its JSON text.
    const value: unknown = typeof json === 'string' ? makeObjectsBlankInText(JSON.parse(json)) : json
    return value && typeof value === 'object' ? (value as T) : undefined
  } catch {
    return undefined
  }
}
