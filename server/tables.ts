import { formatTime } from '../src/common/time.ts'

interface PersistentState {
  /** When this process started or last reset the sample data, whose dates are all relative to this time. */
  started: number
  [name: string]: unknown
}

/** State that survives changes to the server's code. After a change, Vite reloads all modules in the same process. */
const persistentState = ((globalThis as { localServer?: PersistentState }).localServer ??= { started: Date.now() })

/** Creates a value only once, even if Vite reloads the server: `keepAcrossReloads('sessions', () => new Map())`. */
export const keepAcrossReloads = <Value>(name: string, createValue: () => Value) =>
  (persistentState[name] ??= createValue()) as Value

interface Table {
  rows: unknown[]
  /** The rows that the table started with, as JSON. */
  initialRowsJson: string
  createInitialRows: () => unknown[]
}
const tables = keepAcrossReloads('tables', () => new Map<string, Table>())

/**
 * Creates a table of rows that change while people use the app:
 *
 *     export const cartLines = table('cart', (): CartLine[] => [])
 *
 * When Vite reloads the server, the table keeps its current rows unless the code of its initial rows has changed.
 */
export function table<Row>(name: string, createInitialRows: () => Row[]): Row[] {
  const initialRows = createInitialRows()
  const initialRowsJson = JSON.stringify(initialRows)
  const previousTable = tables.get(name)
  const canKeepRows = previousTable?.initialRowsJson === initialRowsJson
  const rows = canKeepRows ? previousTable.rows : initialRows
  tables.set(name, { rows, initialRowsJson, createInitialRows })
  return rows as Row[]
}

/** Restores the initial rows of all tables. Their dates are recalculated, since the process may run for days. */
export function resetTables() {
  persistentState.started = Date.now()
  for (const savedTable of tables.values()) {
    const initialRows = savedTable.createInitialRows()
    savedTable.initialRowsJson = JSON.stringify(initialRows)
    // Other modules hold a reference to this array, so change it in place.
    savedTable.rows.splice(0, Infinity, ...initialRows)
  }
}

export const nextId = (rows: { id?: number }[]) => Math.max(0, ...rows.map(({ id }) => id ?? 0)) + 1

const getStartOfDayInSeconds = (timeInMs: number) => new Date(timeInMs).setHours(0, 0, 0, 0) / 1000

/**
 * Returns the Unix time of a past event in the sample data. Nobody orders at night, so times before today are shifted
 * into the hours from 7:00 to 21:00. They keep their order and are rounded down to 5 minutes.
 */
export function hoursAgo(hours: number) {
  const time = Math.floor(persistentState.started / 1000 - hours * 3600)
  const startOfDay = getStartOfDayInSeconds(time * 1000)
  const isToday = startOfDay === getStartOfDayInSeconds(persistentState.started)
  if (isToday) return time

  const partOfDay = (time - startOfDay) / 86_400
  const secondsAfterOpening = partOfDay * 14 * 3600
  const roundedSeconds = Math.floor(secondsAfterOpening / 300) * 300
  return startOfDay + 7 * 3600 + roundedSeconds
}
/** Returns the same time as `hoursAgo` in the format that pages show: 2026-12-23 16:20. */
export const formatHoursAgo = (hours: number) => formatTime(hoursAgo(hours))
export const nowInSeconds = () => Math.floor(Date.now() / 1000)
