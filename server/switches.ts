import { kept } from './kept.ts'

export interface Switch {
  /** A path, or a pattern with "*": `/api/good/*`. */
  path: string
  /** Milliseconds that the answer is late. */
  delay?: number
  /** The server does what it was asked, but the answer gets lost. */
  drop?: boolean
  /** Refuses with this message, doing nothing. */
  refuse?: string
  /** Spoils the fields of the payload: gone, null, words for numbers, very long texts. */
  damage?: 'missing' | 'null' | 'text' | 'long'
  /** Spoils only the fields with these names. */
  fields?: string[]
}

export interface Received {
  time: number
  path: string
  fields: Record<string, unknown>
  personId?: number
  /** Of the answer. */
  code?: number
}

const switches = kept('switches', (): Switch[] => [])
/** The calls that arrived, latest last. */
export const received = kept('received', (): Received[] => [])

/** Makes calls go wrong, for tests. A switch replaces the one with the same path; without effects it takes it away. */
export function setSwitch({ path, ...effects }: Switch) {
  const at = switches.findIndex((one) => one.path === path)
  if (at >= 0) switches.splice(at, 1)
  if (Object.keys(effects).length) switches.push({ path, ...effects })
}

export function resetSwitches() {
  switches.length = 0
  received.length = 0
}

export function note(call: Received) {
  received.push(call)
  if (received.length > 2000) received.shift()
}

const matches = (pattern: string, path: string) =>
  new RegExp(`^${pattern.replace(/[.+?^${}()|[\]\\]/g, '\\$&').replaceAll('*', '.*')}$`).test(path)

/** All that is switched on for a path. */
export const effectsFor = (path: string): Partial<Switch> =>
  Object.assign({}, ...switches.filter((one) => matches(one.path, path)))

const spoiled = (value: unknown, how: Switch['damage']): unknown => {
  if (how === 'null') return null
  if (how === 'text') return value !== '' && Number.isFinite(Number(value)) ? '很多' : value
  return typeof value === 'string' ? '很长很长的文字'.repeat(60) : value
}

/** A copy of a payload with its fields spoiled. */
export function damage(payload: unknown, how: Switch['damage'], names?: string[]): unknown {
  if (Array.isArray(payload)) return payload.map((one) => damage(one, how, names))
  if (!payload || typeof payload !== 'object') return payload
  const fields = Object.entries(payload).map(([name, value]) => {
    const chosen = names ? names.includes(name) : value === null || typeof value !== 'object'
    return [name, chosen ? (how === 'missing' ? undefined : spoiled(value, how)) : damage(value, how, names)]
  })
  return Object.fromEntries(fields)
}
