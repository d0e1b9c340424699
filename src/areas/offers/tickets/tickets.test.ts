/*
 * Checks the pure helpers for scanned tickets and month ranges with tables of cases. A scanned
 * code first has to yield a page URL; the ids in that URL then decide which ticket is looked up
 * and how often it can still be redeemed. The cases need no server, as tickets are passed in as
 * plain objects.
 */
import { expect, test } from 'vitest'
import { findTicketCheckUrl, findScannedTicket, getMonthTimeRange } from './tickets'

const webPageBaseUrl = 'https://web.town/index/school/index/#'

// The pattern is anchored at the start and wants "?" right after "tickethx". That rules out the
// result page "tickethxres", and also a page that merely carries the ticket path in its query. A
// barcode without "#" leaves an empty page URL.
test.each([
  [`${webPageBaseUrl}/pages/ticket/tickethx?id=5&destroyid=51`, '/pages/ticket/tickethx?id=5&destroyid=51'],
  [`${webPageBaseUrl}/pages/ticket/tickethx?id=5#more`, '/pages/ticket/tickethx?id=5'],
  ['/pages/ticket/tickethx?id=5', undefined],
  [`${webPageBaseUrl}/pages/ticket/tickethx`, undefined],
  [`${webPageBaseUrl}/pages/ticket/tickethxres?type=suc`, undefined],
  [`${webPageBaseUrl}/pages/publicPage/successpay?x=/pages/ticket/tickethx?id=5`, undefined],
  ['6901234567892', undefined],
])('opens the page for checking a ticket only if the scanned code %s is from a ticket', (code, page) => {
  expect(findTicketCheckUrl(code)).toBe(page)
})

// The range ends when the last day begins, so the difference is one less than the length of the
// month: 30 for December, and 28 for the 29 days of February 2028.
test.each([
  ['2026-12', 30],
  ['2028-02', 28],
])('the time range of %s begins on its first day and ends %i days later', (month, days) => {
  const [start, end] = getMonthTimeRange(month).split(',').map(Number) as [number, number]
  expect(new Date(start * 1000).toString()).toContain('01 ')
  expect((end - start) / 86_400).toBe(days)
})

const includedTickets = JSON.stringify([
  { id: 51, title: '摩天轮', status: 1 },
  { id: 52, title: '川剧', status: 2 },
  // The package includes this ticket for two people, and one of them is already inside.
  { id: 53, title: '温泉', status: 2 },
  { id: 53, title: '温泉', status: 1 },
])
// A combination ticket's own status is ignored: with status 3, ticket 51 still counts as unused.
// Id 53 matches two entries, of which only the one with status 1 counts. Unreadable JSON gives no
// match.
test.each([
  // Tickets stay valid after the merchant has stopped selling them.
  [{ status: 2, ticketing: { type: 1, title: '温泉', status: 1 } }, undefined, { title: '温泉', unusedCount: 1 }],
  [{ status: 3, ticketing: { type: 1, title: '温泉', status: 2 } }, undefined, { title: '温泉', unusedCount: 0 }],
  [{ status: 3, ticketing: { type: '2' }, ticketing_data: includedTickets }, '51', { title: '摩天轮', unusedCount: 1 }],
  [{ status: 2, ticketing: { type: 2 }, ticketing_data: includedTickets }, '52', { title: '川剧', unusedCount: 0 }],
  [{ status: 2, ticketing: { type: 2 }, ticketing_data: includedTickets }, '53', { title: '温泉', unusedCount: 1 }],
  [{ status: 2, ticketing: { type: 2 }, ticketing_data: includedTickets }, undefined, undefined],
  [{ status: 2, ticketing: { type: 2 }, ticketing_data: '[' }, '51', undefined],
])(
  'finds out how many people can use the scanned ticket: %o, included ticket %s',
  (ticket, includedTicketId, expected) => {
    const scanned = findScannedTicket(ticket, includedTicketId)
    expect(scanned && { title: scanned.summary.title, unusedCount: scanned.unusedCount }).toEqual(expected)
  },
)
