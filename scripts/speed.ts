/** Measures the built app: the first load, opening pages, scrolling a long list. */
import { gzipSync } from 'node:zlib'
import type { Page } from 'playwright-core'
import { preview } from 'vite'
import { localServer } from '../server/plugin.ts'
import { openSession } from '../server/sessions.ts'
import { articles } from '../server/town/news.ts'
import { people } from '../server/town/people.ts'
import type { PagePath } from '../src/runtime/pages.ts'
import { pageUrl } from '../src/runtime/address.ts'
import { builtPages, samples } from '../tests/samples.ts'
import { launch } from './chromium.ts'
import { newPhone, type Phone } from './phone.ts'

const server = await preview({ configFile: false, preview: { port: 4180 }, plugins: [localServer()] })
const app = server.resolvedUrls!.local[0]!
const browser = await launch()

/** Signed out, some pages make way for the login page before they are drawn. */
const signedIn = () => newPhone(browser, app, openSession(people[0]!.id))

const report = (what: string, value: string, goal: string) =>
  console.info(`${what.padEnd(52)} ${value.padEnd(16)} goal ${goal}`)
const half = (times: number[]) => times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)]!
const slowly = async (page: Page) =>
  (await page.context().newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: 4 })

/** All that arrives before the home tab stands, but for pictures, packed as a web host sends it. */
async function firstLoad() {
  const phone = await newPhone(browser, app)
  const loads: Promise<{ name: string; size: number }>[] = []
  phone.page.on('response', (response) => {
    if (response.request().resourceType() === 'image') return
    const name = new URL(response.url()).pathname
    loads.push(response.body().then((body) => ({ name, size: gzipSync(body).length / 1000 })))
  })
  await phone.open('pages/tabBar/index/index')
  await phone.settles()
  const files = (await Promise.all(loads)).sort((a, b) => b.size - a.size)
  const total = files.reduce((sum, { size }) => sum + size, 0)
  report('First load of the home tab, before pictures', `${total.toFixed(0)} kB`, 'up to 150 kB')
  for (const { name, size } of files.slice(0, 5)) console.info(`  ${name.padEnd(50)} ${size.toFixed(1)} kB`)
}

/** Milliseconds until a page has been drawn. */
async function openingTime(phone: Phone, path: PagePath) {
  const time = await phone.page.evaluate(
    async ([path, url]) => {
      const begin = performance.now()
      history.replaceState({ stack: [[crypto.randomUUID(), url]] }, '', `#${url}`)
      dispatchEvent(new PopStateEvent('popstate'))
      // A page that makes way for another at once is never seen.
      while (!document.querySelector(`[data-page="${path}"]`) && performance.now() - begin < 3000) {
        await new Promise(requestAnimationFrame)
      }
      await new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
      return performance.now() - begin
    },
    [path, pageUrl(path, samples[path])] as const,
  )
  await phone.settles()
  return time
}

async function opening() {
  const again = await signedIn()
  await again.page.goto(app)
  const times: { path: PagePath; time: number }[] = []
  for (const path of builtPages) {
    await openingTime(again, path)
    times.push({ path, time: await openingTime(again, path) })
  }
  const slow = times.filter(({ time }) => time > 50).sort((a, b) => b.time - a.time)
  report(
    'Opening a page again, half of the pages',
    `${half(times.map(({ time }) => time)).toFixed(0)} ms`,
    'up to 50 ms, each',
  )
  for (const { path, time } of slow.slice(0, 5)) console.info(`  ${path.padEnd(50)} ${time.toFixed(0)} ms`)

  const first = await signedIn()
  await first.page.goto(app)
  await first.settles()
  await slowly(first.page)
  const firsts: number[] = []
  for (const path of builtPages) firsts.push(await openingTime(first, path))
  report('… the first time, slowed 4 times', `${half(firsts).toFixed(0)} ms`, 'up to 150 ms')
}

async function scrolling() {
  const model = articles[0]!
  const rows = Array.from({ length: 1000 }, (_, n) => ({ ...model, id: 10_000 + n, title: `${n + 1} 新闻` }))
  articles.splice(0, Infinity, ...rows)
  const phone = await newPhone(browser, app)
  await phone.open('pages/index/news')
  await phone.settles()
  const shown = await phone.page.getByText(/^\d+ 新闻$/).count()
  await slowly(phone.page)
  // A fast swipe that doesn't end; every frame brings new rows.
  const times = await phone.page.locator('.page:not(.away) .scroller').evaluate(async (box) => {
    const frames: number[] = []
    for (let last = performance.now(); frames.length < 300;) {
      box.scrollBy(0, 60)
      const now = await new Promise<number>((drawn) =>
        requestAnimationFrame(() => setTimeout(() => drawn(performance.now()))),
      )
      frames.push(now - last)
      last = now
    }
    return frames
  })
  const late = (times.filter((time) => time > 50).length / times.length) * 100
  report(`Frames over 50 ms, scrolling ${shown} rows, slowed`, `${late.toFixed(0)} %`, 'up to 10 %')
}

await firstLoad()
await opening()
await scrolling()
await browser.close()
await server.close()
