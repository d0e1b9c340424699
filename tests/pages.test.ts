import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { openPhone } from './browser.ts'
import { builtPages } from './samples.ts'
import { tryAll } from './tryAll.ts'

test('gives every page a title', () => {
  const pagesWithoutTitle = builtPages.filter(
    (path) => !/window: \{[^}]*\btitle:/.test(readFileSync(`src/${path}.vue`, 'utf8')),
  )
  expect(pagesWithoutTitle).toEqual([])
})

test(
  'shows every page without faults: while it loads, with all replies and without any reply',
  { timeout: 900_000 },
  () => tryAll('good', openPhone, 6),
)
