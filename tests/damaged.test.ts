// @vitest-environment happy-dom
// @vitest-environment-options { "settings": { "enableIframePageLoading": true } }
import { test } from 'vitest'
import { openPlainPhone } from './plainPhone.ts'
import { tryAll } from './tryAll.ts'

/** What only a browser sees is found by `pages.test.ts` and `damagedLong.test.ts`. */
test.each(['missing', 'kinds', 'parts', 'payload', 'refused'] as const)(
  'every page bears damaged answers: %s',
  { timeout: 900_000 },
  (run) => tryAll(run, openPlainPhone),
)
