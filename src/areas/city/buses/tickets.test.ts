import { expect, test } from 'vitest'
import { parseUrl } from '@/runtime'
import { spentBy, stationPage, ticketCode } from './tickets'

const now = Date.now() / 1000
test.each([
  [{ status: 1, end_time: now + 60 }, undefined],
  [{ status: '1', end_time: now - 60 }, '已过期'],
  [{ status: 2, end_time: now + 60 }, '已核销'],
  [{ status: 3, end_time: now + 60 }, '已过期'],
])('%o lets nobody in because it is %s', (ticket, why) => expect(spentBy(ticket)).toBe(why))

test('a code opens the ticket it was made for, whatever the rider is called', () => {
  const code = ticketCode({ id: 12, yunba_code: 'A1B2', name: '林&id=13' })
  expect(parseUrl(stationPage(code)!)).toEqual({
    path: 'pages/cloud/hx',
    query: { id: '12', yunba_code: 'A1B2', name: '林&id=13' },
  })
})

test.each(['/pages/cloud/hxres?type=suc', '/pages/cloud/hx', 'https://a.cn/#/pages/cloud/hx?id=1', '6901234567892'])(
  'the station opens nothing for %s',
  (text) => expect(stationPage(text)).toBeUndefined(),
)
