import { beforeEach, expect, test } from 'vitest'
import { storage } from '@/common/storage'
import { secrets } from './secrets'

beforeEach(() => localStorage.clear())

test('a secret stands in no plain storage, and is gone with its user', async () => {
  storage.switchToUser(1)
  await secrets.set('talent_password', 'qinghe123')
  expect(await secrets.get('talent_password')).toBe('qinghe123')
  expect(JSON.stringify(Object.entries(localStorage))).not.toContain('qinghe123')
  storage.clearUserData()
  expect(await secrets.get('talent_password')).toBeUndefined()
  storage.switchToUser(1)
  expect(await secrets.get('talent_password')).toBeUndefined()
})

test("the password of a pupil's card waits with the card", async () => {
  await secrets.set('student_password', 'guest')
  storage.switchToUser(1)
  expect(await secrets.get('student_password')).toBe('guest')
  storage.clearUserData()
  storage.switchToUser(2)
  await secrets.sweep()
  expect(await secrets.get('student_password')).toBeUndefined()
  storage.clearUserData()
  storage.switchToUser(1)
  expect(await secrets.get('student_password')).toBe('guest')
})

test('what was being kept when its user left reaches nobody', async () => {
  storage.switchToUser(1)
  const kept = secrets.set('talent_password', 'late')
  storage.clearUserData()
  storage.switchToUser(2)
  await kept
  expect(await secrets.get('talent_password')).toBeUndefined()
})
