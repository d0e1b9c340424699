/*
 * Opens the pages in a browser, with four phones working through one shared list.
 */
import { test } from 'vitest'
import { openPhone } from './browser.ts'
import { checkAllPages } from './checkAllPages.ts'

test('opens every page without new faults although replies contain very long text', { timeout: 1_800_000 }, () =>
  checkAllPages('long', openPhone, 4),
)
