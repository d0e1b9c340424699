import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from './storage'

beforeEach(() => localStorage.clear())

test('a user who leaves takes his things along, not the mark that this phone has drawn today', () => {
  storage.set('token_mobile', 'abc')
  storage.set('5-3', 1)
  storage.clearUserData()
  expect(storage.get('token_mobile')).toBeUndefined()
  expect(storage.get('5-3')).toBe(1)
})

const card = () => [storage.get('student_code'), storage.get('bashu'), storage.get('7286')?.name]

test('what is kept for a user waits for him alone', () => {
  storage.switchToUser(1)
  storage.set('student_code', 'his')
  storage.set('bashu', 1)
  storage.set('7286', { name: '2024001', merchant_id: 7286 })
  storage.set('historyList', ['药'])
  storage.clearUserData()
  expect(card()).toEqual([undefined, undefined, undefined])
  // The next one, who leaves nothing behind for the first either.
  storage.switchToUser(12)
  expect(card()).toEqual([undefined, undefined, undefined])
  storage.set('student_code', 'of the next')
  storage.clearUserData()

  storage.switchToUser(1)
  expect(card()).toEqual(['his', 1, '2024001'])
  expect(storage.get('historyList')).toBeUndefined()
})

test("a guest's card is his when he signs in, whole, in place of the one he had", () => {
  storage.switchToUser(1)
  storage.set('student_code', 'old')
  storage.set('bashu', 1)
  storage.clearUserData()
  storage.set('student_code', 'new')
  // The login page makes sure that nobody is signed in.
  storage.clearUserData()
  storage.switchToUser(1)
  expect(card()).toEqual(['new', undefined, undefined])
  storage.clearUserData()
  storage.switchToUser(2)
  expect(card()).toEqual([undefined, undefined, undefined])
})

test('a full disk signs nobody out: what it refuses is kept as long as the app runs', () => {
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  storage.set('token_mobile', 'abc')
  expect(storage.get('token_mobile')).toBe('abc')
  storage.clearUserData()
  expect(storage.get('token_mobile')).toBeUndefined()
  full.mockRestore()
})
