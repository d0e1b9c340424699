import { formatTime } from '../src/common/time.ts'

interface PersistentState {
  /** When the sample data was created or last reset, in milliseconds. All sample dates are relative to this time. */
  sampleDataTime: number
  [name: string]: unknown
}

const globalObject = globalThis as { localServer?: PersistentState }

/** Stored in a global variable, so that it survives when Vite reloads the server's modules after a code change. */
const persistentState = (globalObject.localServer ??= { sampleDataTime: Date.now() })

/**
 * Returns a value that stays the same when Vite reloads the server. `createValue` creates it the first time:
 *
 *     const sessions = keepAcrossReloads('sessions', () => new Map())
 */
export function keepAcrossReloads<Value>(name: string, createValue: () => Value) {
  persistentState[name] ??= createValue()
  return persistentState[name] as Value
}

interface Table {
  rows: unknown[]
  /** The sample data that the table started with, as JSON. */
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

/** Restores the sample data in all tables, and updates its dates, because the server may have been running for days. */
export function resetTables() {
  persistentState.sampleDataTime = Date.now()
  for (const savedTable of tables.values()) {
    const initialRows = savedTable.createInitialRows()
    savedTable.initialRowsJson = JSON.stringify(initialRows)
    // Other modules have references to this array, so replace its rows instead of the array.
    savedTable.rows.splice(0, savedTable.rows.length, ...initialRows)
  }
}

/** The last ID that a new row has got. All rows of the sample data have lower IDs. */
const idCounter = keepAcrossReloads('idCounter', () => ({ lastId: 40_000_000 }))

/**
 * Returns the ID for a new row. No two rows ever get the same ID, even if one of them has been deleted. Otherwise, a
 * page that still shows the deleted row would change the new one.
 */
export const nextId = () => ++idCounter.lastId

const secondsPerHour = 3600
const secondsPerDay = 24 * secondsPerHour
const fiveMinutesInSeconds = 5 * 60

const getStartOfDayInSeconds = (timeInMs: number) => new Date(timeInMs).setHours(0, 0, 0, 0) / 1000

/**
 * Returns the Unix time for an event in the sample data that happened this many hours ago. Nobody orders at night, so
 * times before today are moved to between 7:00 and 21:00, and rounded down to 5 minutes.
 */
export function hoursAgo(hours: number) {
  const time = Math.floor(persistentState.sampleDataTime / 1000 - hours * secondsPerHour)
  const startOfDay = getStartOfDayInSeconds(time * 1000)
  const isToday = startOfDay === getStartOfDayInSeconds(persistentState.sampleDataTime)
  if (isToday) return time

  // Map the whole day to the daytime, so that events stay in the same order.
  const daytimeStart = startOfDay + 7 * secondsPerHour
  const daytimeHours = 14
  const partOfDay = (time - startOfDay) / secondsPerDay
  const secondsSinceDaytimeStart = partOfDay * daytimeHours * secondsPerHour
  return daytimeStart + Math.floor(secondsSinceDaytimeStart / fiveMinutesInSeconds) * fiveMinutesInSeconds
}

/** Returns the same time as `hoursAgo` in the format that pages show: 2026-12-23 16:20. */
export const formatHoursAgo = (hours: number) => formatTime(hoursAgo(hours))

/** Returns the date `days` days from now, such as 2026-03-05. Pass a negative number for a date in the past. */
export function formatDateFromNow(days: number) {
  // Future dates have a negative age.
  const ageInHours = -24 * days
  const [date = ''] = formatHoursAgo(ageInHours).split(' ')
  return date
}

export const nowInSeconds = () => Math.floor(Date.now() / 1000)
