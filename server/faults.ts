import { keepAcrossReloads } from './tables.ts'

/** Ways to corrupt the data of a reply. */
export type Corruption =
  /** Leave fields out or set them to null. */
  | 'missing'
  /** Replace numbers with text. */
  | 'text'
  /** Replace strings with very long ones. */
  | 'long'
  /** Replace strings with numbers, arrays, objects or `true`. */
  | 'kind'
  /** Convert numeric IDs to strings. */
  | 'ids'
  /** Add null to arrays. */
  | 'gaps'
  /** Replace nested arrays and objects with values of other types. */
  | 'parts'
  /** Replace the data as a whole with a value of another type. */
  | 'payload'
  /** Change text, dates and amounts to other valid values, as if somebody had edited the data in the meantime. */
  | 'newer'

/** A failure that the server simulates in tests. */
export interface Fault {
  /** URL path of the affected requests. `*` matches any characters: `/api/good/*`. */
  path: string
  /** Delay the request by this many milliseconds, or until the promise resolves. */
  delay?: number | Promise<unknown>
  /** Process the request, but drop the response. */
  drop?: boolean
  /** Drop the request before the server processes it. */
  lose?: boolean
  /** Reply with this error message instead of processing the request. */
  refuse?: string
  /**
   * Return the previous reply to the same request, like a database replica that lags behind. A reload right after a
   * change then still returns the old data, and the next reload returns the new data.
   */
  stale?: boolean
  /** Number of requests to affect. By default, all requests are affected. */
  times?: number
  /** Ways to corrupt the data of the reply, applied in this order. */
  damage?: Corruption[]
  /** Corrupt only fields with these names. */
  fields?: string[]
  /** Never corrupt these top-level fields. */
  keeps?: string[]
}

interface ReceivedRequest {
  time: number
  path: string
  fields: Record<string, unknown>
  personId?: number
  /** The code of the server's reply. */
  code?: number
}

const faults = keepAcrossReloads('switches', (): Fault[] => [])

/** Number of requests, and of replies, that the server remembers. */
const maxRememberedRequests = 2000
/** The latest requests that the server has received, with the most recent one last. */
export const receivedRequests = keepAcrossReloads('received', (): ReceivedRequest[] => [])

/** Replaces the fault that is set for a path. Pass only `path` to remove the fault. */
export function setFault({ path, ...effects }: Fault) {
  const oldIndex = faults.findIndex((fault) => fault.path === path)
  if (oldIndex >= 0) faults.splice(oldIndex, 1)
  const hasEffects = Object.keys(effects).length > 0
  if (hasEffects) faults.push({ path, ...effects })
}

/** The latest reply to each request as JSON, keyed by the user, the path and the fields of the request. */
const latestReplies = keepAcrossReloads('latestReplies', () => new Map<string, string>())

/** The time of each user's latest change, in ms. Undefined unless the server returns stale data after each change. */
let latestChanges: Map<number, number> | undefined
/** How long the server returns stale data after a change, in ms. */
const stalePeriod = 1000

/**
 * Makes the server behave as if it read from a database replica that lags behind: for a second after a change, the user
 * who made the change gets the old data.
 */
export function returnStaleDataAfterChanges() {
  latestChanges = new Map()
}

/** Call this after each request of a user that may have changed data. */
export function recordChange(personId: number | undefined) {
  if (personId !== undefined) latestChanges?.set(personId, Date.now())
}

const getReplyKey = ({ personId, path, fields }: ReceivedRequest) => JSON.stringify([personId, path, fields])

/**
 * Returns the user's latest reply to the same request from before a change, as JSON. Returns undefined if there is
 * none, or if the change is more than a second ago.
 */
export function findReplyBeforeChange(request: ReceivedRequest) {
  const changeTime = latestChanges?.get(request.personId ?? 0) ?? 0
  const isStale = Date.now() < changeTime + stalePeriod
  return isStale ? latestReplies.get(getReplyKey(request)) : undefined
}

/** Removes all faults, and forgets all requests and replies. */
export function resetFaultsAndRequests() {
  faults.length = 0
  receivedRequests.length = 0
  latestReplies.clear()
  latestChanges?.clear()
}

/** Stores the reply to a request as JSON. Returns the previous reply, or the new one if there is none. */
export function replaceLatestReply(request: ReceivedRequest, reply: object) {
  const key = getReplyKey(request)
  const newReply = JSON.stringify(reply)
  const previousReply = latestReplies.get(key) ?? newReply
  latestReplies.set(key, newReply)
  const [oldestKey] = latestReplies.keys()
  if (latestReplies.size > maxRememberedRequests) latestReplies.delete(oldestKey!)
  return previousReply
}

/** Adds a request to `receivedRequests`, and removes the oldest one if there are too many. */
export function recordRequest(request: ReceivedRequest) {
  receivedRequests.push(request)
  if (receivedRequests.length > maxRememberedRequests) receivedRequests.shift()
}

/** Whether a path matches a pattern in which `*` stands for any characters, such as `/api/good/*`. */
function matchesPathPattern(path: string, pattern: string) {
  // Escape all characters that have a meaning in regular expressions, except `*`.
  const escapedPattern = pattern.replace(/[.+?^${}()|[\]\\]/g, '\\$&')
  return new RegExp(`^${escapedPattern.replaceAll('*', '.*')}$`).test(path)
}

/**
 * Returns the effects of all faults that are set for a path, combined into one object. Call this function only once per
 * request, because each call counts as a request towards the limit in `times`.
 */
export function consumeFaultsFor(path: string): Partial<Fault> {
  const activeFaults = faults.filter((fault) => fault.times !== 0 && matchesPathPattern(path, fault.path))
  for (const fault of activeFaults) {
    // Faults without `times` affect all requests.
    if (fault.times) fault.times--
  }
  return Object.assign({}, ...activeFaults)
}

/** Picks one of the values. The choice depends only on `name`, so that failed tests can be reproduced. */
function pickReproducibleValue(name: string, values: unknown[]) {
  const sumOfCharCodes = [...name].reduce((sum, letter) => sum + letter.charCodeAt(0), 0)
  return values[sumOfCharCodes % values.length]
}

const isObject = (value: unknown): value is object => value !== null && typeof value === 'object'

/** Text that replaces numbers, to reveal errors in calculations. */
const corruptedNumber = '很多'

/** Guesses from a field's name whether the field contains an ID, a status or a similar code. */
const isIdOrStateField = (fieldName: string) =>
  /id$|token|status|state|type|flag|code|auth|level|choose/i.test(fieldName)

/** Changes a value as if somebody had edited it. Dates, amounts and phone numbers remain valid. */
function changeToNewerValue(value: unknown, fieldName: string) {
  if (isIdOrStateField(fieldName) || value === '') return value
  if (typeof value === 'number') {
    const isSmallInteger = value < 100 && Number.isInteger(value)
    return isSmallInteger ? value : value + 1
  }
  if (typeof value !== 'string') return value

  const isShortNumber = /^\d{1,4}$/.test(value)
  const isJson = /^[[{]/.test(value)
  if (isShortNumber || isJson) return value
  const isDate = /^\d{4}-/.test(value)
  const isAmount = /^\d+\.\d+$/.test(value)
  if (isDate || isAmount) return value.replace(/^\d+/, (yearOrYuan) => String(Number(yearOrYuan) + 1))
  const isLongNumber = /^\d+$/.test(value)
  if (isLongNumber) return value.replace(/\d$/, (lastDigit) => String((Number(lastDigit) + 1) % 10))
  return `${value}新`
}

/**
 * Text that makes the names of shops and people very long. Pages may cut off these names, so `findPageProblems` ignores
 * any text that contains this string.
 */
export const longNameText = '很长很长的名字'

/** Makes text very long. Doesn't change dates, because real dates are never long. */
function lengthenText(text: string, fieldName: string) {
  const isDate = /^\d{4}-\d|^\d+月\d+日/.test(text)
  if (isDate) return text
  const isNameOfShopOrPerson = /^(merchant|shop|user|member|staff|love|wx)_.*name$/.test(fieldName)
  const addition = isNameOfShopOrPerson ? longNameText : '很长很长的文字'
  // Browsers don't wrap a long word of Latin letters by default.
  const longWord = 'long'.repeat(60)
  // Keep the original text at the start, so that each text stays unique. If a text appears several times on a page,
  // `findPageProblems` doesn't report that one of them is cut off.
  return text + addition.repeat(60) + longWord
}

function corruptValue(value: unknown, corruption: Corruption, fieldName: string): unknown {
  if (corruption === 'newer') return changeToNewerValue(value, fieldName)
  if (corruption === 'missing') return pickReproducibleValue(fieldName, [null, undefined])
  if (corruption === 'text') {
    const isNumeric = value !== '' && Number.isFinite(Number(value))
    return isNumeric ? corruptedNumber : value
  }
  if (corruption === 'ids') {
    const isId = /(^|_)id$|Id$/.test(fieldName)
    return isId && typeof value === 'number' ? String(value) : value
  }
  if (typeof value !== 'string') return value
  if (corruption === 'long') return lengthenText(value, fieldName)
  // If 'text' has already replaced a number, keep that replacement.
  if (corruption === 'kind' && value !== corruptedNumber) {
    return pickReproducibleValue(fieldName, [7, [], true, ['a', 'b'], { a: 'b' }])
  }
  return value
}

/** Returns the corrupted value of one field. Pass `onlyFields` to corrupt only fields with these names. */
function corruptField(value: unknown, corruption: Corruption, fieldName: string, onlyFields?: string[]) {
  const isAffected = !onlyFields || onlyFields.includes(fieldName)
  if (!isObject(value)) return isAffected ? corruptValue(value, corruption, fieldName) : value
  // 'parts' replaces nested data in the same way as 'payload' replaces the data as a whole.
  const nestedCorruption = isAffected && corruption === 'parts' ? 'payload' : corruption
  return corruptPayload(value, nestedCorruption, fieldName, onlyFields)
}

/**
 * Returns a corrupted copy of the data in a reply. `name` is the request's path or, for nested data, the field's name.
 * The same name always gets the same replacement values.
 */
export function corruptPayload(payload: unknown, corruption: Corruption, name: string, onlyFields?: string[]): unknown {
  if (!isObject(payload)) return payload
  if (corruption === 'payload') {
    const emptyValueOfWrongType = Array.isArray(payload) ? {} : []
    return pickReproducibleValue(name, ['', emptyValueOfWrongType, 5, null])
  }
  if (Array.isArray(payload)) {
    const corruptedRows = payload.map((row) => corruptPayload(row, corruption, name, onlyFields))
    return corruption === 'gaps' ? [null, ...corruptedRows] : corruptedRows
  }
  const corruptedFields = Object.entries(payload).map(([fieldName, value]) => {
    const corruptedValue = corruptField(value, corruption, fieldName, onlyFields)
    return [fieldName, corruptedValue]
  })
  return Object.fromEntries(corruptedFields)
}
