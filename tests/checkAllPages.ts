import { expect } from 'vitest'
import { startTestRun, findPageProblems, type TestRun } from '../scripts/findPageProblems.ts'
import type { Phone } from '../scripts/phone.ts'
import { knownFaults, intermittentFaults } from './known.ts'
import { allPagePaths, getStoredSampleValues, sampleQueries, getSampleUser } from './samples.ts'

/** Only test pages whose path contains this text, for example `PAGES=wmall npx vitest run tests/pages`. */
const pathFilter = process.env.PAGES ?? ''

/** Returns the pages to test, sorted by user, so that the tests rarely have to switch users. */
export function getPagesToCheck() {
  const pagePaths = allPagePaths.filter((path) => path.includes(pathFilter))
  if (!pagePaths.length) throw new Error(`There is no page whose path contains "${pathFilter}".`)
  return pagePaths.toSorted((a, b) => getSampleUser(a).localeCompare(getSampleUser(b)))
}

/**
 * Fails if a test run has found new faults, or if known faults no longer occur. Each fault is a line of text that
 * begins with the name of the run.
 */
export function expectOnlyKnownFaults(run: string, faults: ReadonlySet<string>) {
  const acceptedFaults = [...knownFaults, ...intermittentFaults]
  const expectedFaults = knownFaults.filter((fault) => fault.startsWith(`${run} · `) && fault.includes(pathFilter))
  expect({
    'new faults': [...faults].filter((fault) => !acceptedFaults.includes(fault)).sort(),
    'fixed faults, to be deleted from tests/known.ts': expectedFaults.filter((fault) => !faults.has(fault)),
  }).toEqual({ 'new faults': [], 'fixed faults, to be deleted from tests/known.ts': [] })
}

/**
 * Opens every page as a user who may see it, and fails if there are new faults. Several phones can share the pages to
 * save time.
 */
export async function checkAllPages(run: TestRun, openPhone: (user: { as: string }) => Promise<Phone>, phoneCount = 1) {
  startTestRun(run)
  const faults = new Set<string>()
  const remainingPages = getPagesToCheck()

  async function openNewPhone(nickname: string) {
    const phone = await openPhone({ as: nickname })
    // Only the run with valid replies checks pictures, and pages appear much faster without them.
    if (run !== 'good') await phone.blockPictures()
    await phone.startApp()
    // Ignore the faults of the home page, which is tested separately.
    phone.errors.length = 0
    phone.refusedRequests.length = 0
    return phone
  }

  async function testRemainingPages() {
    let phone: Phone | undefined
    let currentUser = ''
    for (let path = remainingPages.shift(); path; path = remainingPages.shift()) {
      // Some pages sign the user out.
      const isSignedIn = await phone?.isSignedIn()
      if (!phone || !isSignedIn || currentUser !== getSampleUser(path)) {
        currentUser = getSampleUser(path)
        await phone?.close()
        phone = await openNewPhone(currentUser)
      }
      await phone.setStoredValues(getStoredSampleValues(path))
      // If a page can't be tested at all, report the error as a fault and continue with the next page.
      const pageFaults = await findPageProblems(run, phone, path, sampleQueries[path]).catch((error: Error) => [
        error.message,
      ])
      for (const fault of pageFaults) {
        const firstLine = fault.split('\n')[0]
        faults.add(`${run} · ${path} · ${firstLine}`)
      }
    }
  }
  await Promise.all(Array.from({ length: phoneCount }, testRemainingPages))
  expectOnlyKnownFaults(run, faults)
}
