/** Whether a rider accepts orders at the moment: the rider's `status`. The local server uses the same values. */
export const DutyStatus = { on: 1, off: 2 } as const
