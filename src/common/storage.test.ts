import { expect, test } from 'vitest'
import { storage } from './storage'

test('a user who leaves takes his things along, not the mark that this phone has drawn today', () => {
  storage.set('token_mobile', 'abc')
  storage.set('5-3', 1)
  storage.forgetUser()
  expect(storage.get('token_mobile')).toBeUndefined()
  expect(storage.get('5-3')).toBe(1)
})
