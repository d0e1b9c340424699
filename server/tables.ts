import { formatTime } from '../src/common/time.ts'

interface Store {
  /** When the town began, with this process or for a test; its dates are counted back from here. */
  started: number
  [name: string]: unknown
}

/** Vite loads the server anew at every edit, in the same process: what stands here stays. */
const store = ((globalThis as { localServer?: Store }).localServer ??= { started: Date.now() })

/** A thing that outlives edits of the server: `kept('sessions', () => new Map())`. */
export const keepAcrossReloads = <T>(name: string, make: () => T) => (store[name] ??= make()) as T

interface Kept {
  seed: string
  rows: unknown[]
  make: () => unknown[]
}
const tables = keepAcrossReloads('tables', () => new Map<string, Kept>())

/**
 * Rows that change while people use the app, and the ones they begin with:
 *
 *     export const cart = table('cart', (): CartLine[] => [])
 *
 * Editing the first rows starts the table again; other edits leave its state alone.
 */
export function table<Row>(name: string, make: () => Row[]): Row[] {
  const rows = make()
  const seed = JSON.stringify(rows)
  const old = tables.get(name)
  const current = old?.seed === seed ? old.rows : rows
  tables.set(name, { seed, rows: current, make })
  return current as Row[]
}

/** A fresh town, on this very day: the process may have begun on another one. */
export function resetTables() {
  store.started = Date.now()
  for (const one of tables.values()) {
    const rows = one.make()
    one.seed = JSON.stringify(rows)
    one.rows.splice(0, Infinity, ...rows)
  }
}

export const nextId = (rows: { id?: number }[]) => Math.max(0, ...rows.map(({ id }) => id ?? 0)) + 1

/**
 * Unix seconds, so many hours before the town began. On other days than that nobody orders at night, nor all in the
 * same minute of the hour: the whole day is squeezed into full five minutes from 7 to 21 o'clock, in the same order.
 */
export function hoursAgo(hours: number) {
  const time = Math.floor(store.started / 1000 - hours * 3600)
  const midnight = new Date(time * 1000).setHours(0, 0, 0, 0) / 1000
  if (midnight === new Date(store.started).setHours(0, 0, 0, 0) / 1000) return time
  return midnight + 7 * 3600 + Math.floor((((time - midnight) / 86_400) * 14 * 3600) / 300) * 300
}
/** The same as pages show it: 2026-12-23 16:20. */
export const formatHoursAgo = (hours: number) => formatTime(hoursAgo(hours))
export const nowInSeconds = () => Math.floor(Date.now() / 1000)
