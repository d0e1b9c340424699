type PathCheck = (path: string) => boolean

/**
 * Rules that prevent requests from being sent twice by mistake. The real rules from `idempotency.ts` replace these
 * placeholders once the catalogue of API methods has loaded. Until then, the app only reads data.
 */
export const requestRules: { needsIdempotencyKey: PathCheck; mustAskBeforeRepeating: PathCheck } = {
  needsIdempotencyKey: () => false,
  mustAskBeforeRepeating: () => false,
}
