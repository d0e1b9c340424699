/*
 * Runs sequences of sign-ins and sign-outs against the real local storage, and checks which values
 * are deleted, archived under a user's id or restored. The last test makes each write fail, so
 * that values only exist in memory.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from './storage'

beforeEach(() => localStorage.clear())

test('deletes the login when the user signs out, but keeps the date of the phone’s last voucher draw', () => {
  storage.set('token_mobile', 'abc')
  storage.set('5-3', 1)
  storage.clearUserData()
  expect(storage.get('token_mobile')).toBeUndefined()
  expect(storage.get('5-3')).toBe(1)
})

const getCampusCard = () => [storage.get('student_code'), storage.get('bashu'), storage.get('7286')?.name]

test('restores a campus card only for the user who signed in to it', () => {
  storage.switchToUser(1)
  storage.set('student_code', 'first user')
  storage.set('bashu', 1)
  storage.set('7286', { name: '2024001', merchant_id: 7286 })
  // Search keywords have no archive group, so signing out deletes them for good.
  storage.set('historyList', ['药'])
  storage.clearUserData()
  expect(getCampusCard()).toEqual([undefined, undefined, undefined])

  // Ids 1 and 12 share a first digit, which shows that the prefix `1/` doesn't match keys such as
  // `12/student_code`.
  storage.switchToUser(12)
  expect(getCampusCard()).toEqual([undefined, undefined, undefined])
  storage.set('student_code', 'second user')
  storage.clearUserData()

  storage.switchToUser(1)
  expect(getCampusCard()).toEqual(['first user', 1, '2024001'])
  expect(storage.get('historyList')).toBeUndefined()
})

test('keeps the campus card of a guest who signs in, instead of the card that the user had before', () => {
  storage.switchToUser(1)
  storage.set('student_code', 'old')
  storage.set('bashu', 1)
  storage.clearUserData()
  // Signing out has removed `user_id`, so this value counts as a guest's.
  storage.set('student_code', 'new')
  // The login page always signs out first.
  storage.clearUserData()
  storage.switchToUser(1)
  // The guest's `student_code` replaces the whole group `card`, so the archived `bashu` is dropped
  // as well.
  expect(getCampusCard()).toEqual(['new', undefined, undefined])
  storage.clearUserData()
  storage.switchToUser(2)
  expect(getCampusCard()).toEqual([undefined, undefined, undefined])
})

test('keeps values in memory if the disk is full, so that the user stays signed in', () => {
  const setItem = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  storage.set('token_mobile', 'abc')
  expect(storage.get('token_mobile')).toBe('abc')
  storage.clearUserData()
  expect(storage.get('token_mobile')).toBeUndefined()
  setItem.mockRestore()
})
