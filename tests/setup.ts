import { afterEach, beforeEach, expect } from 'vitest'
import { resetFaultsAndRequests, returnStaleDataAfterChanges } from '../server/faults.ts'
import { resetTables } from '../server/tables.ts'
import { phones } from './phones.ts'

if (process.env.TEST_STALE_DATA) returnStaleDataAfterChanges()

// Each test starts with the original sample data and without faults.
beforeEach(() => {
  resetTables()
  resetFaultsAndRequests()
})
afterEach(async ({ task }) => {
  const openedPhones = phones.splice(0)
  if (task.result?.state === 'fail') {
    const phonesWithOpenPage = openedPhones.filter(({ page }) => !page.isClosed())
    // Windows doesn't allow these characters in file names.
    const fileName = task.name.replace(/[\\/:*?"<>|]/g, '-')
    for (const [index, { page }] of phonesWithOpenPage.entries()) {
      await page.screenshot({ path: `shots/failed/${fileName}-${index + 1}.png` })
    }
  }
  await Promise.all(openedPhones.map((phone) => phone.close()))
  // A test fails if the app has logged an error that the test hasn't removed.
  const loggedErrors = openedPhones.flatMap(({ errors }) => errors)
  expect(loggedErrors).toEqual([])
})
