// @vitest-environment happy-dom
// @vitest-environment-options { "settings": { "enableIframePageLoading": true } }
import { test } from 'vitest'
import { checkAllPages } from './checkAllPages.ts'
import { openPhoneWithoutBrowser } from './phoneWithoutBrowser.ts'

// `pages.test.ts` and `damagedLong.test.ts` open the pages in a browser to find layout problems as well.
test.each([
  ['replies lack some of their fields', 'missing'],
  ['values in replies have the wrong type', 'kinds'],
  ['nested lists and objects in replies have the wrong type', 'parts'],
  ['replies contain the wrong type of data', 'payload'],
  ['the server refuses all requests', 'refused'],
] as const)('opens every page without new faults although %s', { timeout: 1_800_000 }, (_, run) =>
  checkAllPages(run, openPhoneWithoutBrowser),
)
