import { expect, test } from 'vitest'
import { getWorkplaceLocation } from './jobPostings'

test.each([
  ['重庆市青禾县书院街8号-3-2-501', '重庆市青禾县书院街8号3-2-501'],
  ['重庆市青禾县人民路12-3号-二楼', '重庆市青禾县人民路12-3号-二楼'],
])('shows the workplace %s as %s', (address, shownAddress) => {
  expect(getWorkplaceLocation({ address }).address).toBe(shownAddress)
})
