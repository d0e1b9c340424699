import { beforeEach, expect, test } from 'vitest'
import { storage } from '@/common/storage'
import { secrets } from './secrets'

beforeEach(() => localStorage.clear())

test('a secret stands in no plain storage, and is gone with its user', async () => {
  storage.meetUser(1)
  await secrets.set('talent_password', 'qinghe123')
  expect(await secrets.get('talent_password')).toBe('qinghe123')
  expect(JSON.stringify(Object.entries(localStorage))).not.toContain('qinghe123')
  storage.forgetUser()
  expect(await secrets.get('talent_password')).toBeUndefined()
  storage.meetUser(1)
  expect(await secrets.get('talent_password')).toBeUndefined()
})

test("the password of a pupil's card waits with the card", async () => {
  await secrets.set('student_password', 'guest')
  storage.meetUser(1)
  expect(await secrets.get('student_password')).toBe('guest')
  storage.forgetUser()
  storage.meetUser(2)
  await secrets.sweep()
  expect(await secrets.get('student_password')).toBeUndefined()
  storage.forgetUser()
  storage.meetUser(1)
  expect(await secrets.get('student_password')).toBe('guest')
})

test('what was being kept when its user left reaches nobody', async () => {
  storage.meetUser(1)
  const kept = secrets.set('talent_password', 'late')
  storage.forgetUser()
  storage.meetUser(2)
  await kept
  expect(await secrets.get('talent_password')).toBeUndefined()
})
