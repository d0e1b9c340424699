/*
 * Checks the labels of invalid tickets, the text in a ticket's QR code and the filter for scanned
 * texts.
 */
import { expect, test } from 'vitest'
import { parseUrl } from '@/runtime'
import { findInvalidBusTicketLabel, getBusTicketQrCodeText, findBusTicketPageUrl } from './tickets'

const now = Date.now() / 1000
// A redeemed ticket is reported as such even with time left. An unknown status such as 3 counts as
// expired.
test.each([
  [{ status: 1, end_time: now + 60 }, undefined],
  [{ status: '1', end_time: now - 60 }, '已过期'],
  [{ status: 2, end_time: now + 60 }, '已核销'],
  [{ status: 3, end_time: now + 60 }, '已过期'],
])('reports the problem with the ticket %o: %s', (ticket, problem) =>
  expect(findInvalidBusTicketLabel(ticket)).toBe(problem),
)

test("puts the ticket's own ID into its QR code, even if the passenger's name contains another ID", () => {
  // Unless the name is escaped, its `&id=13` would become a second `id` in the query.
  const qrCodeText = getBusTicketQrCodeText({ id: 12, yunba_code: 'A1B2', name: '林&id=13' })
  expect(parseUrl(findBusTicketPageUrl(qrCodeText)!)).toEqual({
    path: 'pages/cloud/hx',
    query: { id: '12', yunba_code: 'A1B2', name: '林&id=13' },
  })
})

// The text must start with the exact path, followed by a question mark and at least one more
// character.
test.each(['/pages/cloud/hxres?type=suc', '/pages/cloud/hx', 'https://a.cn/#/pages/cloud/hx?id=1', '6901234567892'])(
  'opens no page for the scanned text %s',
  (text) => expect(findBusTicketPageUrl(text)).toBeUndefined(),
)
