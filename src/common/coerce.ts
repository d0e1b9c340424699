/**
 * Conversions for values whose type can't be trusted. The server sometimes sends `''` or `{}` instead of a list, or a
 * number or a list instead of a string. These functions treat values of the wrong type as missing.
 */

/** Returns an array without its empty items: null, undefined and `''`. If the value isn't an array, returns `[]`. */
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

/** Prototype of objects whose `toString` method returns an empty string. */
const blankPrototype = Object.create(Object.prototype, { toString: { value: () => '' } }) as object

/**
 * Makes `toString` return an empty string for all objects in the data. Otherwise, pages would show "[object Object]" if
 * the server sends an object instead of a string.
 */
export function makeObjectsStringifyAsEmpty<Data>(data: Data): Data {
  if (!data || typeof data !== 'object') return data
  if (!Array.isArray(data)) Object.setPrototypeOf(data, blankPrototype)
  Object.values(data).forEach(makeObjectsStringifyAsEmpty)
  return data
}

/** Parses JSON text that contains an object or an array. Returns undefined for anything else, such as invalid JSON. */
export function parseJson<T extends object>(json: unknown): T | undefined {
  try {
    // Some replies already contain the object instead of JSON text.
    const value: unknown = typeof json === 'string' ? makeObjectsStringifyAsEmpty(JSON.parse(json)) : json
    const isObject = typeof value === 'object' && value !== null
    return isObject ? (value as T) : undefined
  } catch {
    return undefined
  }
}
