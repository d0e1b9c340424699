import type { AddressInfo } from 'node:net'
import type { Page } from 'playwright-core'
import { preview } from 'vite'
import { afterAll, afterEach, beforeEach, expect, inject } from 'vitest'
import type { PagePath } from '@/app/pages'
import { pageUrl, type QueryValues } from '@/runtime/address'
import { launch, newPhone } from '../scripts/chromium.ts'
import { resetTables } from '../server/kept.ts'
import { localServer } from '../server/plugin.ts'
import { openSession } from '../server/sessions.ts'
import { resetSwitches } from '../server/switches.ts'
import { people } from '../server/town/people.ts'

// Each test file has a browser and a town of its own, so files run side by side. The town lives in
// the test's own process: a test may import its tables and switches.
const server = await preview({
  configFile: false,
  logLevel: 'warn',
  build: { outDir: inject('built') },
  preview: { port: 0, host: 'localhost' },
  plugins: [localServer()],
})
export const origin = `http://localhost:${(server.httpServer.address() as AddressInfo).port}`
const browser = await launch(inject('chromium'))
afterAll(() => Promise.all([browser.close(), server.close()]))

const phones = new Set<Phone>()
beforeEach(() => {
  resetTables()
  resetSwitches()
})
afterEach(async ({ task }) => {
  const all = [...phones]
  phones.clear()
  if (task.result?.state === 'fail') {
    for (const [n, { page }] of all.entries()) await page.screenshot({ path: `shots/failed/${task.name}-${n + 1}.png` })
  }
  await Promise.all(all.map(({ page }) => page.context().close()))
  expect(all.flatMap(({ errors }) => errors)).toEqual([])
})

interface Options {
  /** Nickname of the person of the local town who is signed in. */
  as?: string
  /** Opens the build whose pages only note what they are told. */
  probes?: boolean
}

/**
 * A phone with the app. Several can be open at once:
 *
 *     const buyer = await openPhone({ as: '林小满' })
 *     await buyer.open('pages/index/newsDetail', { id: 1 })
 *     await buyer.tap('收藏')
 *     await buyer.sees('已收藏')
 *
 * What the app logs as an error fails the test; a test that means to cause some empties `errors`.
 */
export async function openPhone({ as, probes }: Options = {}) {
  const person = people.find(({ record }) => record.user_nickname === as)
  if (as && !person) throw new Error(`nobody is called ${as}`)
  const context = await newPhone(browser, origin, person && openSession(person.id))
  context.setDefaultTimeout(5000)
  const phone = new Phone(await context.newPage(), probes ? `${origin}/runtime/` : `${origin}/`)
  phones.add(phone)
  return phone
}

export class Phone {
  readonly errors: string[] = []
  private requests = 0

  constructor(
    readonly page: Page,
    readonly app: string,
  ) {
    page.on('pageerror', (error) => this.errors.push(String(error.stack ?? error)))
    page.on('console', (message) => {
      if (message.type() === 'error') this.errors.push(`${message.text()} ${message.location().url}`)
    })
    page.on('request', () => this.requests++)
    page.on('requestfinished', () => this.requests--)
    page.on('requestfailed', () => this.requests--)
  }

  /** Types the address of a page; the first time that starts the app. */
  async open(path: PagePath, query?: QueryValues) {
    await this.page.goto(`${this.app}#${pageUrl(path, query)}`)
    await this.isAt(path)
  }

  /** What shows this text, or is named by it. */
  the(text: string | RegExp) {
    const { page } = this
    return page.getByText(text).or(page.getByLabel(text)).or(page.getByPlaceholder(text)).filter({ visible: true })
  }

  async tap(text: string | RegExp) {
    // Rather "删除" than "删除全部".
    const exact = this.page.getByText(text, { exact: true }).filter({ visible: true })
    await this.sees(text)
    await ((await exact.count()) ? exact : this.the(text)).first().tap()
  }

  /** Fills in the field with this label or placeholder. */
  async type(field: string | RegExp, text: string) {
    const { page } = this
    await page.getByLabel(field).or(page.getByPlaceholder(field)).filter({ visible: true }).first().fill(text)
  }

  sees(text: string | RegExp) {
    return this.until(this.the(text).first().waitFor(), `${text} doesn't show`)
  }

  /** The text is gone, or goes soon. */
  async misses(text: string | RegExp) {
    await expect.poll(() => this.the(text).count(), { message: `${text} still shows` }).toBe(0)
  }

  isAt(path: PagePath) {
    return this.until(this.page.locator(`[data-page="${path}"]:not(.away)`).waitFor(), `${path} isn't on top`)
  }

  /** Waits until all that was asked for has arrived and been drawn. */
  async settles() {
    let quiet = 0
    while (quiet < 2) {
      await this.page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))))
      quiet = this.requests > 0 ? 0 : quiet + 1
    }
  }

  private async until(wish: Promise<void>, complaint: string) {
    try {
      await wish
    } catch {
      const screen = await this.page.locator('body').innerText()
      throw new Error(`${complaint}. The screen says:\n${screen}`)
    }
  }
}
