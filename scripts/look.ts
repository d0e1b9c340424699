/**
 * Saves the picture of a page at phone size:
 *
 *     npm run look -- pages/index/newsDetail "id=301" --as 林小满 --tap 分享 --whole
 */
import { parseArgs } from 'node:util'
import { createServer } from 'vite'
import { people } from '../server/town/people.ts'
import { isPage } from '../src/runtime/pages.ts'
import { parseUrl } from '../src/runtime/address.ts'
import { launch } from './chromium.ts'
import { newPhone } from './phone.ts'

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    /** Nickname or phone number of who is signed in. */
    as: { type: 'string' },
    /** A text to tap first; several are tapped one after the other. */
    tap: { type: 'string', multiple: true, default: [] },
    /** The page in its whole length. */
    whole: { type: 'boolean', default: false },
  },
})
const [page = '', search = ''] = positionals
const { path, query } = parseUrl(`${page}?${search}`)
if (!isPage(path)) throw new Error(`There is no page "${path}".`)

const server = await createServer({ logLevel: 'warn', cacheDir: 'node_modules/.cache/look', server: { port: 5180 } })
await server.listen()
const app = server.resolvedUrls!.local[0]!

async function signIn(name: string) {
  const person = people.find(({ mobile, record }) => [mobile, record.user_nickname].includes(name))
  if (!person) throw new Error(`Nobody is called ${name}.`)
  const body = JSON.stringify({ mobile: person.mobile, password: person.password })
  const headers = { 'content-type': 'application/json' }
  const reply = await fetch(`${app}api/user/login`, { method: 'POST', headers, body })
  return ((await reply.json()) as { data: { token: string } }).data.token
}

const browser = await launch()
const phone = await newPhone(browser, app, values.as && (await signIn(values.as)))
await phone.open(path, query)
await phone.settles()
for (const text of values.tap) {
  await phone.tap(text)
  await phone.settles()
}
if (values.whole) {
  const hidden = await phone.page
    .locator('.page:not(.away) .scroller')
    .evaluate(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight)
  await phone.page.setViewportSize({ width: 375, height: 812 + hidden })
  await phone.settles()
}
const file = `shots/${path.replace('pages/', '').replaceAll('/', '-')}.png`
await phone.page.screenshot({ path: file, animations: 'disabled' })
console.info([...phone.errors, file].join('\n'))
await browser.close()
await server.close()
