import { afterEach, beforeEach, expect } from 'vitest'
import { resetTables } from '../server/tables.ts'
import { resetFaults } from '../server/faults.ts'
import { phones } from './phones.ts'

// Every test begins in a fresh town, and closes its phones.
beforeEach(() => {
  resetTables()
  resetFaults()
})
afterEach(async ({ task }) => {
  const all = phones.splice(0)
  if (task.result?.state === 'fail') {
    const open = all.filter(({ page }) => !page.isClosed())
    // Windows takes no such signs in the name of a file.
    const name = task.name.replace(/[\\/:*?"<>|]/g, '-')
    for (const [n, { page }] of open.entries()) await page.screenshot({ path: `shots/failed/${name}-${n + 1}.png` })
  }
  await Promise.all(all.map((phone) => phone.close()))
  expect(all.flatMap(({ errors }) => errors)).toEqual([])
})
