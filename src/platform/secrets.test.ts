/*
 * Checks that secrets follow the ids that `storage` keeps for each user: they vanish, survive or
 * stay hidden as users log out and in.
 */
import { beforeEach, expect, test } from 'vitest'
import { storage } from '@/common/storage'
import { secrets } from './secrets'

beforeEach(() => localStorage.clear())

test('keeps a secret out of the plain storage and deletes it when the user logs out', async () => {
  storage.switchToUser(1)
  await secrets.set('talent_password', 'qinghe123')
  expect(await secrets.get('talent_password')).toBe('qinghe123')
  expect(JSON.stringify(Object.entries(localStorage))).not.toContain('qinghe123')
  storage.clearUserData()
  expect(await secrets.get('talent_password')).toBeUndefined()
  storage.switchToUser(1)
  expect(await secrets.get('talent_password')).toBeUndefined()
})

test("keeps the password of a user's campus card until that user logs in again", async () => {
  await secrets.set('student_password', 'guest')
  storage.switchToUser(1)
  expect(await secrets.get('student_password')).toBe('guest')
  storage.clearUserData()
  storage.switchToUser(2)
  // The sweep runs while user 2 is logged in, yet must spare the password, because the id kept for
  // user 1 is still in the snapshot.
  await secrets.sweep()
  expect(await secrets.get('student_password')).toBeUndefined()
  storage.clearUserData()
  storage.switchToUser(1)
  expect(await secrets.get('student_password')).toBe('guest')
})

test('deletes a secret if its user logs out while it is being stored', async () => {
  storage.switchToUser(1)
  // Without `await`, `set` runs only up to its first `await`: the id is already stored for user 1,
  // but the secret isn't in the vault when the logout follows.
  const storing = secrets.set('talent_password', 'late')
  storage.clearUserData()
  storage.switchToUser(2)
  await storing
  expect(await secrets.get('talent_password')).toBeUndefined()
})
