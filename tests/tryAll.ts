import { expect } from 'vitest'
import { begin, faultsOf, type Run } from '../scripts/faults.ts'
import type { Phone } from '../scripts/phone.ts'
import { knownFaults, intermittentFaults } from './known.ts'
import { builtPages, keptFor, samples, visitorOf } from './samples.ts'

/** Only test pages whose path contains this text, for example `PAGES=wmall npx vitest run tests/pages`. */
const pathFilter = process.env.PAGES ?? ''

/** Returns the pages to test, sorted by user, so that the tests rarely have to sign in a different user. */
export function pagesToTry() {
  const pagePaths = builtPages.filter((path) => path.includes(pathFilter))
  if (!pagePaths.length) throw new Error(`There is no page whose path contains "${pathFilter}".`)
  return pagePaths.toSorted((a, b) => visitorOf(a).localeCompare(visitorOf(b)))
}

/**
 * Expects that a test run has found all of its known faults, and no new ones. Each fault is a line of text that begins
 * with the name of the run.
 */
export function expectOnlyKnown(run: string, faults: ReadonlySet<string>) {
  const acceptedFaults = [...knownFaults, ...intermittentFaults]
  const expectedFaults = knownFaults.filter((fault) => fault.startsWith(`${run} · `) && fault.includes(pathFilter))
  expect({
    'new faults': [...faults].filter((fault) => !acceptedFaults.includes(fault)).sort(),
    'fixed faults, to be deleted from tests/known.ts': expectedFaults.filter((fault) => !faults.has(fault)),
  }).toEqual({ 'new faults': [], 'fixed faults, to be deleted from tests/known.ts': [] })
}

/**
 * Opens every page as a user who may see it, and expects no faults except the known ones. With `phones`, several phones
 * share the pages among them.
 */
export async function tryAll(run: Run, openPhone: (who: { as: string }) => Promise<Phone>, phones = 1) {
  begin(run)
  const faults = new Set<string>()
  const remainingPages = pagesToTry()

  async function openNewPhone(nickname: string) {
    const phone = await openPhone({ as: nickname })
    if (run !== 'good') await phone.skipPictures()
    await phone.start()
    // Ignore the faults of the home page, which is tested separately.
    phone.errors.length = 0
    phone.refused.length = 0
    return phone
  }

  async function testRemainingPages() {
    let phone: Phone | undefined
    let currentUser = ''
    for (let path = remainingPages.shift(); path; path = remainingPages.shift()) {
      // Some pages sign the user out.
      const isSignedIn = await phone?.isSignedIn()
      if (!phone || !isSignedIn || currentUser !== visitorOf(path)) {
        currentUser = visitorOf(path)
        await phone?.close()
        phone = await openNewPhone(currentUser)
      }
      await phone.keep(keptFor(path))
      // If a page can't be tested at all, report the error as a fault and continue with the next page.
      const pageFaults = await faultsOf(run, phone, path, samples[path]).catch((error: Error) => [error.message])
      for (const fault of pageFaults) {
        const firstLine = fault.split('\n')[0]
        faults.add(`${run} · ${path} · ${firstLine}`)
      }
    }
  }
  await Promise.all(Array.from({ length: phones }, testRemainingPages))
  expectOnlyKnown(run, faults)
}
