/**
 * Measures the built app: the first load, opening pages, scrolling a long list. `npm run speed -- --far` only opens pages
 * on a slow network, a few of every area or those that are named: `npm run speed -- --far pages/coupon`.
 */
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { preview, type Plugin } from 'vite'
import { localServer } from '../server/plugin.ts'
import { findTokenOf } from '../server/sessions.ts'
import { articles } from '../server/data/news.ts'
import type { PagePath } from '../src/runtime/pages.ts'
import { pageUrl } from '../src/runtime/pageUrl.ts'
import { builtPages, keptFor, samples, visitorOf } from '../tests/samples.ts'
import { launch } from './chromium.ts'
import { newPhone, type Phone } from './phone.ts'

/** Sends the app's files packed, as a web host does. */
const packed: Plugin = {
  name: 'packed',
  configurePreviewServer({ config, middlewares }) {
    middlewares.use(({ url = '' }, response, next) => {
      const kind = /^\/assets\/[^?]+\.(js|css)$/.exec(url)?.[1]
      if (!kind) return next()
      response.writeHead(200, {
        'content-type': kind === 'js' ? 'text/javascript' : 'text/css',
        'content-encoding': 'gzip',
        'cache-control': 'max-age=86400',
      })
      response.end(gzipSync(readFileSync(config.build.outDir + url)))
    })
  },
}
const server = await preview({
  configFile: false,
  build: { outDir: 'node_modules/.cache/town' },
  preview: { port: 4180 },
  plugins: [packed, localServer()],
})
const app = server.resolvedUrls!.local[0]!
const browser = await launch()

/** Whoever a page isn't for is led away before it is drawn. */
const signedIn = (name: string) => newPhone(browser, app, findTokenOf(name))

const report = (what: string, value: string, goal: string) =>
  console.info(`${what.padEnd(52)} ${value.padEnd(16)} goal ${goal}`)
const seconds = (ms: number) => `${(ms / 1000).toFixed(1)} s`
const half = (times: number[]) => times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)]!
const slowDown = ({ devtools }: Phone) => devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
/** As in a valley with little signal. */
async function slowNetwork({ devtools }: Phone) {
  await devtools.send('Network.enable')
  const bytes = 1_500_000 / 8
  const speed = { downloadThroughput: bytes, uploadThroughput: bytes, latency: 562 }
  await devtools.send('Network.emulateNetworkConditions', { offline: false, ...speed })
}

/** All that arrives before the home tab stands, but for pictures, packed as a web host sends it. */
async function firstLoad() {
  const phone = await newPhone(browser, app)
  const loads: Promise<{ name: string; size: number }>[] = []
  phone.page.on('response', (response) => {
    if (response.request().resourceType() === 'image') return
    const name = new URL(response.url()).pathname
    // Fetched once the tab stands.
    if (/\/(every-page|catalogue|core|looks|lazyGlobals|sanitizeHtml)-/.test(name)) return
    loads.push(response.body().then((body) => ({ name, size: gzipSync(body).length / 1000 })))
  })
  await phone.open('pages/tabBar/index/index')
  await phone.settles()
  const files = (await Promise.all(loads)).sort((a, b) => b.size - a.size)
  const total = files.reduce((sum, { size }) => sum + size, 0)
  report('First load of the home tab, before pictures', `${total.toFixed(0)} kB`, 'up to 120 kB')
  for (const { name, size } of files.slice(0, 5)) console.info(`  ${name.padEnd(50)} ${size.toFixed(1)} kB`)
  await phone.close()
}

async function firstEntries() {
  const phone = await newPhone(browser, app)
  await slowDown(phone)
  await slowNetwork(phone)
  const begin = performance.now()
  await phone.page.goto(app, { waitUntil: 'commit' })
  await phone.sees('扫一扫')
  report('… its first entries, slow network, slowed 4 times', seconds(performance.now() - begin), 'up to 3 s')
  await phone.settles()
  const largest = await phone.page.evaluate(
    () =>
      new Promise<number>((done) =>
        new PerformanceObserver((list) => done(list.getEntries().at(-1)!.startTime)).observe({
          type: 'largest-contentful-paint',
          buffered: true,
        }),
      ),
  )
  report('… its largest picture', seconds(largest), 'up to 3.5 s')
  await phone.close()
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

/** Opens pages one after the other, each `times` times; the last time counts. */
async function openingTimes(paths: PagePath[], prepare: (phone: Phone) => unknown, times = 1) {
  const found: { path: PagePath; time: number }[] = []
  let phone: Phone | undefined
  let holder = ''
  for (const path of paths.toSorted((a, b) => visitorOf(a).localeCompare(visitorOf(b)))) {
    // Some pages sign out.
    if (!(await phone?.isSignedIn()) || holder !== visitorOf(path)) {
      holder = visitorOf(path)
      await phone?.close()
      phone = await signedIn(holder)
      await phone.start()
      await prepare(phone)
    }
    await phone!.keep(keptFor(path))
    let time = 0
    for (let n = 0; n < times; n++) time = await openingTime(phone!, path)
    found.push({ path, time })
  }
  await phone?.close()
  return found
}

async function opening() {
  const times = await openingTimes(builtPages, () => {}, 2)
  const slow = times.filter(({ time }) => time > 50).sort((a, b) => b.time - a.time)
  report(
    'Opening a page again, half of the pages',
    `${half(times.map(({ time }) => time)).toFixed(0)} ms`,
    'up to 50 ms, each',
  )
  for (const { path, time } of slow.slice(0, 5)) console.info(`  ${path.padEnd(50)} ${time.toFixed(0)} ms`)

  const first = await openingTimes(builtPages, slowDown)
  report('… the first time, slowed 4 times', `${half(first.map(({ time }) => time)).toFixed(0)} ms`, 'up to 150 ms')

  await openingFar()
}

function reportFar(what: string, found: Awaited<ReturnType<typeof openingTimes>>, goal: string) {
  report(what, seconds(half(found.map(({ time }) => time))), goal)
  for (const { path, time } of found.toSorted((a, b) => b.time - a.time).slice(0, 5)) {
    console.info(`  ${path.padEnd(50)} ${time.toFixed(0)} ms`)
  }
}

async function openingFar(named: string[] = []) {
  // A few from every area are enough: each takes seconds.
  const some = builtPages.filter((path, index) =>
    named.length ? named.includes(path) : index % Math.ceil(builtPages.length / 30) === 0,
  )
  // Each on a phone that has just started.
  const early: Awaited<ReturnType<typeof openingTimes>> = []
  for (const path of some.filter((_, index) => named.length || index % 6 === 0))
    early.push(...(await openingTimes([path], slowNetwork)))
  reportFar('Opening a page right after the start, slow network', early, 'up to 1.5 s, each')
  const far = await openingTimes(some, async (phone) => {
    // By then the app has fetched ahead what most pages need.
    await phone.page.waitForTimeout(3000)
    await phone.settles()
    await slowNetwork(phone)
  })
  reportFar('… the first time, on a slow network', far, 'up to 0.7 s')
}

async function scrolling() {
  const model = articles[0]!
  const rows = Array.from({ length: 1000 }, (_, n) => ({ ...model, id: 10_000 + n, title: `${n + 1} 新闻` }))
  articles.splice(0, Infinity, ...rows)
  const phone = await newPhone(browser, app)
  await phone.open('pages/index/news')
  await phone.settles()
  const shown = await phone.page.getByText(/^\d+ 新闻$/).count()
  await slowDown(phone)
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

const [only, ...named] = process.argv.slice(2)
if (only === '--far') await openingFar(named)
else {
  await firstLoad()
  await firstEntries()
  if (only !== '--start') {
    await opening()
    await scrolling()
  }
}
await browser.close()
await server.close()
