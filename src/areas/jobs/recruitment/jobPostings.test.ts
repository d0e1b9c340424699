import { expect, test } from 'vitest'
import { getWorkplaceLocation, splitWorkplaceAddress } from './jobPostings'

test.each([
  ['重庆市青禾县书院街8号-3-2-501', '重庆市青禾县书院街8号', '3-2-501', '重庆市青禾县书院街8号3-2-501'],
  ['青禾县人民路12-3号-二楼', '青禾县人民路12-3号', '二楼', '青禾县人民路12-3号二楼'],
  ['青禾县万达广场A-3-2楼', '青禾县万达广场A', '3-2楼', '青禾县万达广场A-3-2楼'],
])('splits the workplace %s into its street address and details', (address, streetAddress, details, shownAddress) => {
  expect(splitWorkplaceAddress(address)).toEqual([streetAddress, details])
  expect(getWorkplaceLocation({ address }).address).toBe(shownAddress)
})
