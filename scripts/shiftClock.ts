declare global {
  /** How far `Date` is ahead of the system's clock, in milliseconds. Undefined if it shows the system's time. */
  var clockOffset: number | undefined
}

/**
 * Moves the clock forward by a number of milliseconds, or back if the number is negative. Only changes `Date`, because
 * Chromium hangs if the system's clock changes. This function runs in the test processes and in the pages of the
 * simulated phones, so it can't use anything from outside.
 */
export function shiftClock(offset: number) {
  const SystemDate = Date
  const getSystemTime = Date.now
  // `new Date()` has to ignore a replaced `Date.now`, as usual. So both call this function.
  const getShiftedTime = () => getSystemTime() + offset
  const ShiftedDate = new Proxy(SystemDate, {
    construct: (_, params, newTarget) =>
      Reflect.construct(SystemDate, params.length ? params : [getShiftedTime()], newTarget),
    // Without `new`, `Date` returns the current time as text.
    apply: () => new SystemDate(getShiftedTime()).toString(),
  })
  SystemDate.now = getShiftedTime
  SystemDate.prototype.constructor = ShiftedDate
  globalThis.Date = ShiftedDate
  globalThis.clockOffset = offset
}
