/**
 * Measures how fast the built app is: its first start, opening pages, and scrolling a long list.
 *
 *     npm run speed                            measures everything
 *     npm run speed -- --start                 only measures the first start
 *     npm run speed -- --far                   only measures opening about 30 pages on a slow network
 *     npm run speed -- --far pages/coupon      only measures opening the given pages on a slow network
 */
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { preview, type Plugin } from 'vite'
import { articles } from '../server/data/news.ts'
import { createLocalServerPlugin } from '../server/plugin.ts'
import { createTokenForUser } from '../server/sessions.ts'
import { isPage, type PagePath } from '../src/runtime/pages.ts'
import { pageUrl } from '../src/runtime/pageUrl.ts'
import { allPagePaths, getStoredSampleValues, sampleQueries, getSampleUser } from '../tests/samples.ts'
import { launchChromium } from './chromium.ts'
import { createPhone, type Phone } from './phone.ts'

const [option, ...selectedPages] = process.argv.slice(2)
const unknownPage = selectedPages.find((path) => !isPage(path))
if (unknownPage) {
  console.info(`There is no page "${unknownPage}". All page paths are listed in src/runtime/pages.ts.`)
  process.exit(1)
}

/** Compresses the app's files, as the web server of the real app does. */
const compressionPlugin: Plugin = {
  name: 'compression',
  configurePreviewServer({ config, middlewares }) {
    middlewares.use(({ url = '' }, response, next) => {
      const extension = /^\/assets\/[^?]+\.(js|css)$/.exec(url)?.[1]
      if (!extension) return next()
      response.writeHead(200, {
        'content-type': extension === 'js' ? 'text/javascript' : 'text/css',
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
  plugins: [compressionPlugin, createLocalServerPlugin()],
})
const appUrl = server.resolvedUrls!.local[0]!
const browser = await launchChromium()

// ---- conditions ----

const slowDownProcessor = ({ devtools }: Phone) => devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })

/** Simulates a mobile network with a weak signal, similar to the preset "Slow 4G" of Chrome's developer tools. */
async function slowDownNetwork({ devtools }: Phone) {
  await devtools.send('Network.enable')
  const bytesPerSecond = 1_500_000 / 8
  await devtools.send('Network.emulateNetworkConditions', {
    offline: false,
    downloadThroughput: bytesPerSecond,
    uploadThroughput: bytesPerSecond,
    latency: 562,
  })
}

// ---- output ----

const printMeasurement = (description: string, value: string, goal: string) =>
  console.info(`${description.padEnd(60)} ${value.padEnd(10)} goal: ${goal}`)
const printMeasurementDetail = (name: string, value: string) => console.info(`  ${name.padEnd(58)} ${value}`)
const formatSeconds = (milliseconds: number) => `${(milliseconds / 1000).toFixed(1)} s`
const formatMilliseconds = (milliseconds: number) => `${milliseconds.toFixed(0)} ms`

const getMedian = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

interface PageTime {
  path: PagePath
  /** Time from the start of the navigation until the page is visible, in milliseconds. */
  time: number
}
const getMedianTime = (pageTimes: PageTime[]) => getMedian(pageTimes.map(({ time }) => time))

function printSlowestPages(pageTimes: PageTime[]) {
  const slowestPages = pageTimes.toSorted((a, b) => b.time - a.time).slice(0, 5)
  for (const { path, time } of slowestPages) printMeasurementDetail(path, formatMilliseconds(time))
}

// ---- first start ----

/** Matches the code that the app loads after the home tab is visible. */
const laterFiles = /\/(every-page|catalogue|core|looks|lazyGlobals|sanitizeHtml|rolldown-runtime)-/

/** Measures the compressed size of all files that the home tab needs, except for pictures. */
async function measureStartSize() {
  const phone = await createPhone(browser, appUrl)
  const downloads: Promise<{ name: string; kilobytes: number }>[] = []
  phone.page.on('response', (response) => {
    const name = new URL(response.url()).pathname
    const isPicture = response.request().resourceType() === 'image'
    if (isPicture || laterFiles.test(name)) return
    downloads.push(response.body().then((body) => ({ name, kilobytes: gzipSync(body).length / 1000 })))
  })
  await phone.openPage('pages/tabBar/index/index')
  await phone.waitUntilLoaded()

  const files = (await Promise.all(downloads)).sort((a, b) => b.kilobytes - a.kilobytes)
  const totalSize = files.reduce((sum, { kilobytes }) => sum + kilobytes, 0)
  printMeasurement('Download size of the home tab without pictures', `${totalSize.toFixed(0)} kB`, 'at most 118 kB')
  for (const { name, kilobytes } of files.slice(0, 5)) printMeasurementDetail(name, `${kilobytes.toFixed(1)} kB`)
  await phone.close()
}

/** Measures how long a new user waits for the home tab on a slow phone with a slow network. */
async function measureStartTime() {
  const phone = await createPhone(browser, appUrl)
  await slowDownProcessor(phone)
  await slowDownNetwork(phone)
  const startTime = performance.now()
  await phone.page.goto(appUrl, { waitUntil: 'commit' })
  await phone.expectText('扫一扫')
  const menuTime = performance.now() - startTime
  // The launch logo is the first content of the page.
  const logoTime = await phone.page.evaluate(() => performance.getEntriesByName('first-contentful-paint')[0]!.startTime)
  printMeasurement('Time until the logo is visible (slow phone and network)', formatSeconds(logoTime), 'at most 1 s')
  printMeasurement('Time until the menu is visible', formatSeconds(menuTime), 'at most 2.6 s')

  await phone.waitUntilLoaded()
  const largestPictureTime = await phone.page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const observer = new PerformanceObserver((list) => resolve(list.getEntries().at(-1)!.startTime))
        observer.observe({ type: 'largest-contentful-paint', buffered: true })
      }),
  )
  printMeasurement('Time until the largest picture is visible', formatSeconds(largestPictureTime), 'at most 3.5 s')
  await phone.close()
}

// ---- opening pages ----

/**
 * Opens a page on a phone that is already running the app. Returns the time until the page is visible, in milliseconds.
 */
async function measureOpeningTime(phone: Phone, path: PagePath) {
  const time = await phone.page.evaluate(
    async ([path, url]) => {
      const startTime = performance.now()
      // Pretend that the user has gone back to a point in the browser's history where only this page was open.
      history.replaceState({ stack: [[crypto.randomUUID(), url]] }, '', `#${url}`)
      dispatchEvent(new PopStateEvent('popstate'))
      // Some pages immediately open another one and never appear themselves, so stop waiting after three seconds.
      while (!document.querySelector(`[data-page="${path}"]`) && performance.now() - startTime < 3000) {
        await new Promise(requestAnimationFrame)
      }
      await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
      return performance.now() - startTime
    },
    [path, pageUrl(path, sampleQueries[path])] as const,
  )
  await phone.waitUntilLoaded()
  return time
}

/**
 * Opens pages one after the other, and measures how long each of them takes. Calls `preparePhone` once for every new
 * phone. With `openCount`, opens each page several times and returns the last time.
 */
async function measurePageOpeningTimes(paths: PagePath[], preparePhone: (phone: Phone) => unknown, openCount = 1) {
  const pageTimes: PageTime[] = []
  let phone: Phone | undefined
  let phoneUser = ''
  // Sort the pages by user, so that few phones are needed.
  for (const path of paths.toSorted((a, b) => getSampleUser(a).localeCompare(getSampleUser(b)))) {
    const user = getSampleUser(path)
    // Some pages sign the user out.
    const canReusePhone = phone && (await phone.isSignedIn()) && phoneUser === user
    if (!canReusePhone) {
      await phone?.close()
      phoneUser = user
      phone = await createPhone(browser, appUrl, createTokenForUser(user))
      await phone.startApp()
      await preparePhone(phone)
    }
    await phone!.setStoredValues(getStoredSampleValues(path))
    let time = 0
    for (let count = 0; count < openCount; count++) time = await measureOpeningTime(phone!, path)
    pageTimes.push({ path, time })
  }
  await phone?.close()
  return pageTimes
}

async function measureOpeningAllPages() {
  const secondTimes = await measurePageOpeningTimes(allPagePaths, () => {}, 2)
  const median = formatMilliseconds(getMedianTime(secondTimes))
  printMeasurement('Opening a page for the second time (median)', median, 'at most 50 ms for each page')
  printSlowestPages(secondTimes.filter(({ time }) => time > 50))

  const firstTimes = await measurePageOpeningTimes(allPagePaths, slowDownProcessor)
  const slowMedian = formatMilliseconds(getMedianTime(firstTimes))
  printMeasurement('Opening a page for the first time on a slow phone (median)', slowMedian, 'at most 150 ms')

  await measureOpeningOnSlowNetwork()
}

/** Measures how long pages take to open on a slow network. By default, opens about 30 pages from the whole app. */
async function measureOpeningOnSlowNetwork(selectedPages: string[] = []) {
  const hasSelection = selectedPages.length > 0
  const sampleInterval = Math.ceil(allPagePaths.length / 30)
  const paths = allPagePaths.filter((path, index) =>
    hasSelection ? selectedPages.includes(path) : index % sampleInterval === 0,
  )

  // Restart the app before opening each of these pages. Restarts take a long time, so only use every sixth page by
  // default.
  const pagesAfterStart = paths.filter((_, index) => hasSelection || index % 6 === 0)
  const timesAfterStart: PageTime[] = []
  for (const path of pagesAfterStart) timesAfterStart.push(...(await measurePageOpeningTimes([path], slowDownNetwork)))
  const medianAfterStart = formatSeconds(getMedianTime(timesAfterStart))
  printMeasurement(
    'Opening a page right after the start on a slow network',
    medianAfterStart,
    'at most 1.5 s for each page',
  )
  printSlowestPages(timesAfterStart)

  const laterTimes = await measurePageOpeningTimes(paths, async (phone) => {
    // Wait until the app has preloaded the code that most pages need. It starts to do so after 2.5 seconds.
    await phone.page.waitForTimeout(3000)
    await phone.waitUntilLoaded()
    await slowDownNetwork(phone)
  })
  printMeasurement(
    'Opening a page later on a slow network (median)',
    formatSeconds(getMedianTime(laterTimes)),
    'at most 0.7 s',
  )
  printSlowestPages(laterTimes)
}

// ---- scrolling ----

/** Scrolls through a list of 1000 articles, and prints the percentage of frames that take longer than 50 ms. */
async function measureScrolling() {
  const sampleArticle = articles[0]!
  const longList = Array.from({ length: 1000 }, (_, index) => ({
    ...sampleArticle,
    id: 10_000 + index,
    title: `${index + 1} 新闻`,
  }))
  // The local server runs in this process, so it returns the longer list from now on.
  articles.splice(0, Infinity, ...longList)

  const phone = await createPhone(browser, appUrl)
  await phone.openPage('pages/index/news')
  await phone.waitUntilLoaded()
  const rowCount = await phone.page.getByText(/^\d+ 新闻$/).count()
  await slowDownProcessor(phone)
  // Scroll quickly without a pause, so that new rows appear in every frame.
  const frameTimes = await phone.page.locator('.page:not(.away) .scroller').evaluate(async (scroller) => {
    const times: number[] = []
    let previousTime = performance.now()
    while (times.length < 300) {
      scroller.scrollBy(0, 60)
      await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
      const time = performance.now()
      times.push(time - previousTime)
      previousTime = time
    }
    return times
  })
  const slowFrames = frameTimes.filter((time) => time > 50)
  const slowFrameShare = (slowFrames.length / frameTimes.length) * 100
  const description = `Slow frames while scrolling ${rowCount} rows on a slow phone`
  printMeasurement(description, `${slowFrameShare.toFixed(0)} %`, 'at most 10 %')
}

if (option === '--far') {
  await measureOpeningOnSlowNetwork(selectedPages)
} else {
  await measureStartSize()
  await measureStartTime()
  if (option !== '--start') {
    await measureOpeningAllPages()
    await measureScrolling()
  }
}
await browser.close()
await server.close()
