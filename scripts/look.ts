/**
 * Saves a screenshot of a page at phone size, and prints the problems that the tests of all pages would find there:
 *
 *     npm run look -- pages/index/newsDetail "id=301" --as 林小满 --tap 分享 --whole
 *
 * You can list several pages, each followed by its query. `tests/samples.ts` provides the stored values for each page,
 * and also the query and the user, unless you pass them.
 */
import { parseArgs } from 'node:util'
import { createServer } from 'vite'
import { createTokenForUser } from '../server/sessions.ts'
import { isPage, type PagePath } from '../src/runtime/pages.ts'
import { parseUrl, type QueryValues } from '../src/runtime/pageUrl.ts'
import { allPagePaths, getStoredSampleValues, sampleQueries, getSampleUser } from '../tests/samples.ts'
import { launchChromium } from './chromium.ts'
import { startTestRun, findPageProblems, testRuns, type TestRun } from './findPageProblems.ts'
import { safeAreaInsets, createPhone, type Phone } from './phone.ts'

const { values: options, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    /** Nickname or phone number of the signed-in user. Pass "" to open the page as a guest. */
    as: { type: 'string' },
    /** Text of a button to tap before the screenshot. Repeat the option to tap several buttons one after the other. */
    tap: { type: 'string', multiple: true, default: [] },
    /** Show the whole page in the screenshot, not only the part that fits on the screen. */
    whole: { type: 'boolean', default: false },
    /** Show the page on a narrow phone whose user has doubled the text size. */
    large: { type: 'boolean', default: false },
    /** Only save the screenshot, and don't look for problems. */
    quick: { type: 'boolean', default: false },
  },
})

/** How the server behaves in each test run. */
const serverBehaviour: Record<TestRun, string> = {
  good: 'the server sends valid replies',
  missing: "fields are missing from the server's replies",
  kinds: "fields of the server's replies have the wrong type",
  long: "the server's replies contain very long text",
  parts: "arrays and objects in the server's replies have the wrong type",
  payload: 'the whole data of each reply has the wrong type',
  refused: 'the server refuses all requests',
}

/** Reads the pages from the command line, each with the query that follows it. */
function parsePageArguments(args: string[]) {
  const pages: { url: string; query: string }[] = []
  for (const argument of args) {
    const lastPage = pages.at(-1)
    if (lastPage && !argument.startsWith('pages/')) lastPage.query = argument
    else pages.push({ url: argument, query: '' })
  }
  return pages
}

/** Returns the five pages whose paths are most similar to a mistyped one. */
function findSimilarPages(path: string) {
  // Compare pairs of neighbouring letters. A typing error only changes a few of these pairs.
  const getLetterPairs = (text: string) => {
    const letters = text.toLowerCase()
    return Array.from(letters, (letter, index) => letter + (letters[index + 1] ?? ''))
  }
  const searchedPairs = getLetterPairs(path)
  const countDifferences = (otherPath: string) => {
    const otherPairs = getLetterPairs(otherPath)
    const commonPairs = searchedPairs.filter((pair) => otherPairs.includes(pair))
    return searchedPairs.length + otherPairs.length - 2 * commonPairs.length
  }
  return allPagePaths.toSorted((a, b) => countDifferences(a) - countDifferences(b)).slice(0, 5)
}

const pages = parsePageArguments(positionals)
if (!pages.length) {
  console.info('Pass the path of a page, for example: npm run look -- pages/index/newsDetail "id=301"')
  process.exit(1)
}
for (const { url } of pages) {
  const { path } = parseUrl(url)
  if (isPage(path)) continue
  const suggestions = findSimilarPages(path).map((similarPath) => `  ${similarPath}`)
  console.info(`There is no page "${path}". Did you mean one of these?\n${suggestions.join('\n')}`)
  process.exit(1)
}

const server = await createServer({ logLevel: 'warn', cacheDir: 'node_modules/.cache/look', server: { port: 5180 } })
await server.listen()
const appUrl = server.resolvedUrls!.local[0]!
const screenHeight = 812
const browser = await launchChromium()

/** The phone that showed the previous page. Reusing it is much faster than starting the app on a new phone. */
let currentPhone: { phone: Phone; userName: string } | undefined
for (const { url, query } of pages) await lookAtPage(url, query)
await browser.close()
await server.close()

/** Returns the current phone if it can show the next page as well, and a new phone otherwise. */
async function getPhoneForUser(userName: string) {
  if (currentPhone) {
    const { phone } = currentPhone
    // Taps and the search for problems can change the user's data.
    const isUnchanged = options.quick && !options.tap.length
    if (isUnchanged && currentPhone.userName === userName) {
      // Some pages sign the user out.
      const hasExpectedLogin = (await phone.isSignedIn()) === Boolean(userName)
      if (hasExpectedLogin) return phone
    }
    await phone.close()
  }
  currentPhone = { phone: await createPhone(browser, appUrl, createTokenForUser(userName)), userName }
  return currentPhone.phone
}

/** Makes the screen so high that it shows the whole page without scrolling. */
async function showWholePage(phone: Phone) {
  const hiddenHeight = await phone.page
    .locator('.page:not(.away) .scroller')
    .evaluate(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight)
  const { width } = phone.page.viewportSize()!
  await phone.page.setViewportSize({ width, height: screenHeight + hiddenHeight })
  await phone.waitUntilLoaded()
}

/** Draws what a real phone shows in front of the app: the status bar, the notch and the home indicator. */
function drawPhoneParts(phone: Phone) {
  return phone.page.evaluate(({ top, bottom }) => {
    if (document.querySelector('#phone')) return
    const createPart = (style: string, text = '') =>
      `<div style="position:fixed;z-index:9999;pointer-events:none;${style}">${text}</div>`
    const parts = [
      createPart(`top:0;left:36px;font:600 16px/${top}px sans-serif`, '10:04'),
      createPart(`top:0;right:32px;font:600 12px/${top}px sans-serif`, '5G ▮▮▮'),
      createPart(
        'top:0;left:50%;width:150px;height:30px;margin-left:-75px;border-radius:0 0 18px 18px;background:#000',
      ),
      createPart(
        `bottom:${bottom / 4}px;left:50%;width:134px;height:5px;margin-left:-67px;border-radius:3px;background:#000`,
      ),
    ]
    document.body.insertAdjacentHTML('beforeend', `<div id="phone">${parts.join('')}</div>`)
  }, safeAreaInsets)
}

/** Opens a page, saves a screenshot of it, and prints its problems. */
async function lookAtPage(url: string, typedQuery: string) {
  const { path, query: parsedQuery } = parseUrl(`${url}?${typedQuery}`)
  if (!isPage(path)) return
  const query = typedQuery ? parsedQuery : sampleQueries[path]
  const phone = await getPhoneForUser(options.as ?? getSampleUser(path))

  // Let the server send valid replies again, after the search for problems on the previous page.
  startTestRun('good')
  await phone.startApp()
  if (options.large) await phone.enlargeText()
  await phone.setStoredValues(getStoredSampleValues(path))
  await phone.relaunch(path, query)
  await phone.waitUntilLoaded()
  for (const text of options.tap) {
    await phone.tap(text)
    await phone.waitUntilLoaded()
  }
  if (options.whole) await showWholePage(phone)
  await drawPhoneParts(phone)
  const file = `shots/${path.replace('pages/', '').replaceAll('/', '-')}.png`
  await phone.page.screenshot({ path: file, animations: 'disabled' })
  console.info(`Saved the screenshot as ${file}`)

  await phone.page.setViewportSize({ width: options.large ? 360 : 375, height: screenHeight })
  if (!options.quick) await printPageProblems(phone, path, query)
}

/** Opens a page under the conditions of each test run, and prints the problems that occur. */
async function printPageProblems(phone: Phone, path: PagePath, query?: QueryValues) {
  let problemCount = 0
  for (const run of Object.keys(testRuns) as TestRun[]) {
    startTestRun(run)
    const problems = await findPageProblems(run, phone, path, query)
    if (problems.length) console.info(`The page has these problems when ${serverBehaviour[run]}:`)
    for (const problem of problems) console.info(`  ${problem}`)
    problemCount += problems.length
  }
  if (!problemCount) console.info('Found no problems on this page.')
}
