interface Store {
  /** When this process began; the town's dates are counted back from here. */
  started: number
  [name: string]: unknown
}

/** Vite loads the server anew at every edit, in the same process: what stands here stays. */
const store = ((globalThis as { localServer?: Store }).localServer ??= { started: Date.now() })

/** A thing that outlives edits of the server: `kept('sessions', () => new Map())`. */
export const kept = <T>(name: string, make: () => T) => (store[name] ??= make()) as T

interface Kept {
  seed: string
  rows: unknown[]
  make: () => unknown[]
}
const tables = kept('tables', () => new Map<string, Kept>())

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

/** A fresh town. */
export function resetTables() {
  for (const { rows, make } of tables.values()) rows.splice(0, Infinity, ...make())
}

export const nextId = (rows: { id?: number }[]) => Math.max(0, ...rows.map(({ id }) => id ?? 0)) + 1

/** Unix seconds, so many hours before the server started. */
export const hoursAgo = (hours: number) => Math.floor(store.started / 1000 - hours * 3600)
export const now = () => Math.floor(Date.now() / 1000)
