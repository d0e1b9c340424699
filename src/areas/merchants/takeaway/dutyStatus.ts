/** Values of a rider's `status`. Riders can only accept orders while on duty. The local server uses the same values. */
export const DutyStatus = { on: 1, off: 2 } as const
