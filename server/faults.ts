import { keepAcrossReloads } from './tables.ts'

/** What can be wrong with the payload of an answer. */
export type Corruption =
  /** Fields are missing or null. */
  | 'missing'
  /** Numbers are words. */
  | 'text'
  /** Texts are very long. */
  | 'long'
  /** Texts are numbers, lists, records or true. */
  | 'kind'
  /** Ids are text. */
  | 'ids'
  /** Lists hold null. */
  | 'gaps'
  /** Lists and records within it are something else. */
  | 'parts'
  /** It is something else as a whole. */
  | 'payload'
  /** Nothing is wrong with it, but others have changed all words and sums meanwhile. */
  | 'newer'

export interface Fault {
  /** A path, or a pattern with "*": `/api/good/*`. */
  path: string
  /** Milliseconds that the answer is late, or what it waits for. */
  delay?: number | Promise<unknown>
  /** The server does what it was asked, but the answer gets lost. */
  drop?: boolean
  /** The request gets lost, so nothing is done. */
  lose?: boolean
  /** Refuses with this message, doing nothing. */
  refuse?: string
  /** For so many calls alone; the next ones go well. */
  times?: number
  /** Spoils the payload, in one way after the other. */
  damage?: Corruption[]
  /** Spoils only the fields with these names. */
  fields?: string[]
  /** These fields of the record stay as they are, whatever happens to it. */
  keeps?: string[]
}

interface ReceivedRequest {
  time: number
  path: string
  fields: Record<string, unknown>
  personId?: number
  /** Of the answer. */
  code?: number
}

const faults = keepAcrossReloads('switches', (): Fault[] => [])
/** The calls that arrived, latest last. */
export const receivedRequests = keepAcrossReloads('received', (): ReceivedRequest[] => [])

/** Makes calls go wrong, for tests. A switch replaces the one with the same path; without effects it takes it away. */
export function setFault({ path, ...effects }: Fault) {
  const at = faults.findIndex((one) => one.path === path)
  if (at >= 0) faults.splice(at, 1)
  if (Object.keys(effects).length) faults.push({ path, ...effects })
}

export function resetFaults() {
  faults.length = 0
  receivedRequests.length = 0
}

export function recordRequest(call: ReceivedRequest) {
  receivedRequests.push(call)
  if (receivedRequests.length > 2000) receivedRequests.shift()
}

const matches = (pattern: string, path: string) =>
  new RegExp(`^${pattern.replace(/[.+?^${}()|[\]\\]/g, '\\$&').replaceAll('*', '.*')}$`).test(path)

/** All that is switched on for a path, asked once for each call. */
export function takeFaultsFor(path: string): Partial<Fault> {
  const here = faults.filter((one) => one.times !== 0 && matches(one.path, path))
  for (const one of here) if (one.times) one.times--
  return Object.assign({}, ...here)
}

/** One of several, always the same for a name: a fault that a run has found shows again. */
const pick = (name: string, choice: unknown[]) =>
  choice[[...name].reduce((sum, letter) => sum + letter.charCodeAt(0), 0) % choice.length]

/** A number that was spoiled already stays like this, so that what is reckoned with it shows. */
const noNumber = '很多'

/** What one knows things by, or what decides how they go on, stays as it is. */
const isFixed = (name: string) => /id$|token|status|state|type|flag|code|auth|level|choose/i.test(name)
function newer(value: unknown, name: string) {
  if (isFixed(name) || value === '') return value
  if (typeof value === 'number') return value < 100 && Number.isInteger(value) ? value : value + 1
  if (typeof value !== 'string' || /^\d{1,4}$|^[[{]/.test(value)) return value
  // A date, a sum and a phone number are still ones then.
  if (/^\d{4}-/.test(value)) return value.replace(/^\d+/, (year) => String(Number(year) + 1))
  if (/^\d+\.\d+$/.test(value)) return value.replace(/^\d+/, (whole) => String(Number(whole) + 1))
  if (/^\d+$/.test(value)) return value.replace(/\d$/, (last) => String((Number(last) + 1) % 10))
  return `${value}新`
}

function spoilField(value: unknown, how: Corruption, name: string): unknown {
  if (how === 'newer') return newer(value, name)
  if (how === 'missing') return pick(name, [null, undefined])
  if (how === 'text') return value !== '' && Number.isFinite(Number(value)) ? noNumber : value
  if (how === 'ids') return /(^|_)id$|Id$/.test(name) && typeof value === 'number' ? String(value) : value
  if (typeof value !== 'string') return value
  // Letters without a space don't part by themselves.
  if (how === 'long') return '很长很长的文字'.repeat(60) + 'long'.repeat(60)
  return how === 'kind' && value !== noNumber ? pick(name, [7, [], true, ['a', 'b'], { a: 'b' }]) : value
}

/** A copy of a payload, spoiled; `name` is the path that answers it. */
export function corruptPayload(payload: unknown, how: Corruption, name: string, names?: string[]): unknown {
  if (!payload || typeof payload !== 'object') return payload
  if (how === 'payload') return pick(name, Array.isArray(payload) ? ['', {}, 5, null] : ['', [], 5, null])
  const part = (value: unknown, field: string): unknown => {
    const whole = value !== null && typeof value === 'object'
    if (names && !names.includes(field)) return whole ? corruptPayload(value, how, field, names) : value
    if (!whole) return spoilField(value, how, field)
    return how === 'parts' ? corruptPayload(value, 'payload', field) : corruptPayload(value, how, field, names)
  }
  if (!Array.isArray(payload)) {
    return Object.fromEntries(Object.entries(payload).map(([field, value]) => [field, part(value, field)]))
  }
  const rows = payload.map((row) => (row && typeof row === 'object' ? corruptPayload(row, how, name, names) : row))
  return how === 'gaps' ? [null, ...rows] : rows
}
