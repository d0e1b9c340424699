import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { openPhone } from './browser.ts'
import { builtPages } from './samples.ts'
import { tryAll } from './tryAll.ts'

test('every page says its title', () => {
  const untitled = builtPages.filter((path) => !/window: \{[^}]*\btitle:/.test(readFileSync(`src/${path}.vue`, 'utf8')))
  expect(untitled).toEqual([])
})

test('every page shows something sensible, before, with and without its answers', { timeout: 900_000 }, () =>
  tryAll('good', openPhone, 6),
)
