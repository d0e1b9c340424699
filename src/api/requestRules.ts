type Test = (path: string) => boolean

/**
 * Which requests need care: `neverTwice.ts`, whose list comes with the catalogue. What goes out before only asks for
 * something.
 */
export const requestRules: { needsIdempotencyKey: Test; needsRepeatConfirmation: Test } = {
  needsIdempotencyKey: () => false,
  needsRepeatConfirmation: () => false,
}
