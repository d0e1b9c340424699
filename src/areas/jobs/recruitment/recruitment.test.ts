import { expect, test } from 'vitest'
import { workplaceOf } from './recruitment'

test.each([
  ['重庆市青禾县书院街8号-3-2-501', '重庆市青禾县书院街8号3-2-501'],
  ['重庆市青禾县人民路12-3号-二楼', '重庆市青禾县人民路12-3号-二楼'],
])('%s is read as %s', (address, read) => {
  expect(workplaceOf({ address }).address).toBe(read)
})
