/*
 * Checks the page that each list opens for a category.
 */
import { expect, test } from 'vitest'
import { opens } from './categories'
import type { TalentCategory } from './records'

const below = [{ id: 9 }]

// ID 73 leads to three pages: `ctwolist` with entries in `upper`, `commonMould` with an empty
// `upper`, and `comSee` in `several`.
test.each<[keyof typeof opens, TalentCategory, string]>([
  ['services', { id: 51, upper: below }, 'comSee'],
  ['services', { id: 8, title: '交通', upper: below }, 'comSee'],
  ['services', { id: 73, upper: below }, 'ctwolist'],
  ['services', { id: 73, upper: [] }, 'commonMould'],
  ['several', { id: 73 }, 'comSee'],
  ['several', { id: 8, title: '交通' }, 'commonMould'],
  ['policies', { id: 8 }, 'comSee'],
])('among %s %o opens %s', (list, category, page) => {
  expect(opens[list](category)).toBe(`pages/userModule/talent/index/${page}`)
})
