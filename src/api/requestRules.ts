type PathCheck = (path: string) => boolean

/**
 * Rules for requests that mustn't be sent twice. The real rules in `idempotency.ts` load together with the catalogue of
 * API methods. Requests before that only read data, so they need no rules.
 */
export const requestRules: { needsIdempotencyKey: PathCheck; needsRepeatConfirmation: PathCheck } = {
  needsIdempotencyKey: () => false,
  needsRepeatConfirmation: () => false,
}
