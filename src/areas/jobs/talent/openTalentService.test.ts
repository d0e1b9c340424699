/*
 * Checks the page rules directly, without opening a page.
 */
import { expect, test } from 'vitest'
import { servicePageRules } from './openTalentService'
import type { TalentService } from './records'

const subServices = [{ id: 9 }]

// The title 交通 wins over existing sub-services in `allServices`, but `subServices` looks at the ID
// only, so ID 8 with that title opens `commonMould` there.
test.each<[keyof typeof servicePageRules, TalentService, string]>([
  ['allServices', { id: 51, upper: subServices }, 'comSee'],
  ['allServices', { id: 8, title: '交通', upper: subServices }, 'comSee'],
  ['allServices', { id: 73, upper: subServices }, 'ctwolist'],
  ['allServices', { id: 73, upper: [] }, 'commonMould'],
  ['subServices', { id: 73 }, 'comSee'],
  ['subServices', { id: 8, title: '交通' }, 'commonMould'],
  ['policies', { id: 8 }, 'comSee'],
])('in the list %s, the service %o opens %s', (listName, service, page) => {
  expect(servicePageRules[listName](service)).toBe(`pages/userModule/talent/index/${page}`)
})
