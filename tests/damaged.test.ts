// @vitest-environment happy-dom
// @vitest-environment-options { "settings": { "enableIframePageLoading": true } }
import { test } from 'vitest'
import { openPhoneWithoutBrowser } from './phoneWithoutBrowser.ts'
import { checkAllPages } from './checkAllPages.ts'

// `pages.test.ts` and `damagedLong.test.ts` open the pages in a browser to find layout problems as well.
test.each(['missing', 'kinds', 'parts', 'payload', 'refused'] as const)(
  'opens every page without new faults although the server sends faulty replies: %s',
  { timeout: 900_000 },
  (run) => checkAllPages(run, openPhoneWithoutBrowser),
)
