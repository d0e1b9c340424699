import { expect } from 'vitest'
import { begin, faultsOf, type Run } from '../scripts/faults.ts'
import type { Phone } from '../scripts/phone.ts'
import { known, sometimes } from './known.ts'
import { builtPages, keptFor, samples, visitorOf } from './samples.ts'

/** With "wmall" in the variable PAGES, `npx vitest run tests/pages` tries those of that folder. */
const wanted = process.env.PAGES ?? ''

/** What is tried, in an order in which a phone changes hands as seldom as can be. */
export function pagesToTry() {
  const found = builtPages.filter((path) => path.includes(wanted))
  if (!found.length) throw new Error(`No page is called "${wanted}".`)
  return found.toSorted((a, b) => visitorOf(a).localeCompare(visitorOf(b)))
}

/** Expects no fault but the known ones. Each begins with the name of its run. */
export function expectOnlyKnown(run: string, faults: ReadonlySet<string>) {
  const knownHere = known.filter((fault) => fault.startsWith(`${run} · `) && fault.includes(wanted))
  expect({
    'new faults': [...faults].filter((fault) => ![...known, ...sometimes].includes(fault)).sort(),
    'gone: take them out of tests/known.ts': knownHere.filter((fault) => !faults.has(fault)),
  }).toEqual({ 'new faults': [], 'gone: take them out of tests/known.ts': [] })
}

/** Opens every page by whom it is for, and expects no fault but the known ones. */
export async function tryAll(run: Run, openPhone: (who: { as: string }) => Promise<Phone>, phones = 1) {
  begin(run)
  const faults = new Set<string>()
  const queue = pagesToTry()
  const tryNext = async () => {
    let phone: Phone | undefined
    let holder = ''
    for (let path = queue.shift(); path; path = queue.shift()) {
      // Some pages sign out.
      if (!(await phone?.isSignedIn()) || holder !== visitorOf(path)) {
        holder = visitorOf(path)
        await phone?.close()
        phone = await openPhone({ as: holder })
        if (run !== 'good') await phone.skipPictures()
        await phone.start()
        // What went wrong on the home tab is told when its own turn comes.
        phone.errors.length = 0
        phone.refused.length = 0
      }
      await phone!.keep(keptFor(path))
      // What goes wrong with a page is a fault of its own, and the run goes on.
      const found = await faultsOf(run, phone!, path, samples[path]).catch((error: Error) => [error.message])
      for (const fault of found) {
        faults.add(`${run} · ${path} · ${fault.split('\n')[0]}`)
      }
    }
  }
  await Promise.all(Array.from({ length: phones }, tryNext))
  expectOnlyKnown(run, faults)
}
