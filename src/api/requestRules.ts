import type { Params } from './request'

interface RequestRules {
  needsIdempotencyKey: (path: string) => boolean
  mayChangeData: (path: string) => boolean
  needsConfirmationToRepeat: (path: string, params: Params) => boolean
}

/**
 * Rules that determine which requests change data, and prevent users from sending them twice by mistake. The real rules
 * from `idempotency.ts` replace these placeholders once the catalogue of API methods has loaded. Until then, the app
 * only reads data.
 */
export const requestRules: RequestRules = {
  needsIdempotencyKey: () => false,
  mayChangeData: () => false,
  needsConfirmationToRepeat: () => false,
}
