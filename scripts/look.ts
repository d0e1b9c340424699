/**
 * Saves the picture of a page at phone size, and tells what the runs over all pages would find wrong with it:
 *
 *     npm run look -- pages/index/newsDetail "id=301" --as 林小满 --tap 分享 --whole
 *
 * Several pages can stand side by side, each with its query behind it. Who opens it, with what, and what lies on his phone stands in `tests/samples.ts` and needn't be typed.
 */
import { parseArgs } from 'node:util'
import { createServer } from 'vite'
import { findTokenOf } from '../server/sessions.ts'
import { isPage } from '../src/runtime/pages.ts'
import { parseUrl } from '../src/runtime/pageUrl.ts'
import { builtPages, keptFor, samples, visitorOf } from '../tests/samples.ts'
import { launch } from './chromium.ts'
import { begin, faultsOf, runs, type Run } from './faults.ts'
import { edges, newPhone, type Phone } from './phone.ts'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    /** Nickname or phone number of who is signed in; "" for a guest. */
    as: { type: 'string' },
    /** A text to tap first; several are tapped one after the other. */
    tap: { type: 'string', multiple: true, default: [] },
    /** The page in its whole length. */
    whole: { type: 'boolean', default: false },
    /** With letters twice as large, on a narrow phone. */
    large: { type: 'boolean', default: false },
    /** Only the picture, without the runs. */
    quick: { type: 'boolean', default: false },
  },
})
/** Each page with the query that follows it. */
const wanted: [page: string, search: string][] = []
for (const text of positionals) {
  if (wanted.length && !text.startsWith('pages/')) wanted.at(-1)![1] = text
  else wanted.push([text, ''])
}
for (const [page] of wanted) {
  const { path } = parseUrl(page)
  if (isPage(path)) continue
  // A slip of the finger leaves most pairs of letters as they are.
  const pairs = (text: string) => Array.from(text.toLowerCase(), (letter, at) => letter + text.toLowerCase()[at + 1])
  const meant = pairs(path)
  const distance = (other: string) => {
    const found = pairs(other)
    return meant.length + found.length - 2 * meant.filter((pair) => found.includes(pair)).length
  }
  const nearest = builtPages.toSorted((a, b) => distance(a) - distance(b)).slice(0, 5)
  console.info(`There is no page "${path}". Near it:\n${nearest.join('\n')}`)
  process.exit(1)
}

const server = await createServer({ logLevel: 'warn', cacheDir: 'node_modules/.cache/look', server: { port: 5180 } })
await server.listen()
const app = server.resolvedUrls!.local[0]!
const browser = await launch()

/** Stays on for the next page of the same person, which opens much faster than the app starts. */
let last: { phone: Phone; name: string } | undefined
for (const one of wanted) await look(...one)
await browser.close()
await server.close()

async function look(page: string, search: string) {
  const { path, query: typed } = parseUrl(`${page}?${search}`)
  if (!isPage(path)) return
  const query = search ? typed : samples[path]
  const name = values.as ?? visitorOf(path)

  // Runs and taps leave things behind, and some pages sign out.
  const goesOn =
    last &&
    last.name === name &&
    values.quick &&
    !values.tap.length &&
    (await last.phone.isSignedIn()) === Boolean(name)
  if (!last || !goesOn) {
    await last?.phone.close()
    last = { phone: await newPhone(browser, app, findTokenOf(name)), name }
  }
  const { phone } = last
  // The runs over the page before have damaged them.
  begin('good')
  await phone.start()
  if (values.large) await phone.enlargeLetters()
  await phone.keep(keptFor(path))
  await phone.relaunch(path, query)
  await phone.settles()
  for (const text of values.tap) {
    await phone.tap(text)
    await phone.settles()
  }
  if (values.whole) {
    const hidden = await phone.page
      .locator('.page:not(.away) .scroller')
      .evaluate(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight)
    await phone.page.setViewportSize({ width: phone.page.viewportSize()!.width, height: 812 + hidden })
    await phone.settles()
  }
  // What the phone itself draws over the app.
  await phone.page.evaluate(({ top, bottom }) => {
    if (document.querySelector('#phone')) return
    const part = (style: string, text = '') =>
      `<div style="position:fixed;z-index:9999;pointer-events:none;${style}">${text}</div>`
    const parts = [
      part(`top:0;left:36px;font:600 16px/${top}px sans-serif`, '10:04'),
      part(`top:0;right:32px;font:600 12px/${top}px sans-serif`, '5G ▮▮▮'),
      part('top:0;left:50%;width:150px;height:30px;margin-left:-75px;border-radius:0 0 18px 18px;background:#000'),
      part(
        `bottom:${bottom / 4}px;left:50%;width:134px;height:5px;margin-left:-67px;border-radius:3px;background:#000`,
      ),
    ]
    document.body.insertAdjacentHTML('beforeend', `<div id="phone">${parts.join('')}</div>`)
  }, edges)
  const file = `shots/${path.replace('pages/', '').replaceAll('/', '-')}.png`
  await phone.page.screenshot({ path: file, animations: 'disabled' })
  console.info(file)

  await phone.page.setViewportSize({ width: values.large ? 360 : 375, height: 812 })

  for (const run of values.quick ? [] : (Object.keys(runs) as Run[])) {
    begin(run)
    const faults = await faultsOf(run, phone, path, query)
    for (const fault of faults) console.info(`${run} · ${fault}`)
  }
}
