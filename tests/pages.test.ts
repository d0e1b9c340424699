/*
 * Checks the page sources for a title, then has several phones go through the pages in a browser.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { openPhone } from './browser.ts'
import { checkAllPages } from './checkAllPages.ts'
import { allPagePaths } from './samples.ts'

/** Number of phones that share the pages among them. */
const phoneCount = 6

test('gives every page a title', () => {
  // The pattern stops at the first closing brace, so `title` must precede any nested object in
  // `window`.
  const pagesWithoutTitle = allPagePaths.filter(
    (path) => !/window: \{[^}]*\btitle:/.test(readFileSync(`src/${path}.vue`, 'utf8')),
  )
  expect(pagesWithoutTitle).toEqual([])
})

test(
  'shows every page without faults while it loads, after all replies from the server, and without any reply',
  { timeout: 1_800_000 },
  () => checkAllPages('good', openPhone, phoneCount),
)
