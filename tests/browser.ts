import { readFileSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { preview } from 'vite'
import { inject } from 'vitest'
import { launch } from '../scripts/chromium.ts'
import { addContentSecurityPolicy } from '../build/contentSecurityPolicy.ts'
import { newPhone, type Phone } from '../scripts/phone.ts'
import { localServer } from '../server/plugin.ts'
import { findTokenOf } from '../server/sessions.ts'
import { phones } from './phones.ts'

export type { Phone }

// Files run side by side, each process with a browser and a town of its own, which serve one file after the other and end
// with it. The town lives in the test's own process: a test may read its tables and turn its switches.
const server = await preview({
  configFile: false,
  logLevel: 'warn',
  build: { outDir: inject('built') },
  preview: { port: 0, host: 'localhost' },
  plugins: [localServer()],
})
const { port } = server.httpServer.address() as AddressInfo
const browser = await launch(inject('chromium'))

interface Options {
  /** Nickname or phone number of the person of the local town who is signed in. */
  as?: string
  /** Opens the build whose pages only note what they are told. */
  probes?: boolean
}

/**
 * A phone with the app. Several can be open at once:
 *
 *     const buyer = await openPhone({ as: '林小满' })
 *     await buyer.open('pages/index/newsDetail', { id: 301 })
 *     await buyer.tap('收藏')
 *     await buyer.sees('已收藏')
 *
 * What the app logs as an error fails the test; a test that means to cause some empties `errors`.
 */
export async function openPhone({ as, probes }: Options = {}) {
  const app = `http://localhost:${port}/${probes ? 'runtime/' : ''}`
  const phone = await newPhone(browser, app, findTokenOf(as))
  phones.push(phone)
  return phone
}

/**
 * The app as an operator has it: plain files, with the API on another origin, and nothing that plays a phone. The build is
 * the same; where its servers are, it is told on its way to the browser.
 */
export async function openPlainFiles(more: Record<string, string> = {}) {
  const api = `http://localhost:${port}`
  const settings = { VITE_HOST: api, VITE_CHAT_SERVER: `localhost:${port}/chat`, ...more }
  const built = inject('built')
  const files = await preview({
    configFile: false,
    logLevel: 'warn',
    appType: 'mpa',
    build: { outDir: built },
    preview: { port: 0, host: 'localhost' },
    plugins: [
      {
        name: 'tell-settings',
        configurePreviewServer({ middlewares }) {
          middlewares.use(({ url }, response, next) => {
            const isPage = url === '/'
            if (!isPage && !/^\/assets\/first-.*\.js$/.test(url!)) return next()
            const text = readFileSync(built + (isPage ? '/index.html' : url), 'utf8')
            response.setHeader('content-type', isPage ? 'text/html' : 'text/javascript')
            response.end(
              isPage
                ? addContentSecurityPolicy(
                    text.replace(/<meta http-equiv.*? \/>/, '').replace('})("",', `})("${api}",`),
                  )
                : text.replace('"BASE_URL"', `${JSON.stringify(settings).slice(1, -1)}, "BASE_URL"`),
            )
          })
        },
      },
    ],
  })
  const phone = await newPhone(browser, `http://localhost:${(files.httpServer.address() as AddressInfo).port}/`)
  phones.push(phone)
  return phone
}

const dot = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

/** Taps the button by which a picture is chosen (the first of its name), and chooses one, which is then on its way. */
export async function startPicture({ page }: Phone, button: string, count = 1) {
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: button }).first().tap()
  await (await chooser).setFiles(Array(count).fill({ name: 'dot.png', mimeType: 'image/png', buffer: dot }))
}

/** The same, and waits until it is there: before that no form is sent. */
export async function choosePicture(phone: Phone, button: string, count?: number) {
  await startPicture(phone, button, count)
  await phone.settles()
}

/** A photo of the code that this phone shows, for another one to scan. */
export const photoOfCode = async ({ page }: Phone) => ({
  name: 'code.png',
  mimeType: 'image/png',
  // The box around it may just be fading in.
  buffer: await page.getByAltText('二维码').screenshot({ animations: 'disabled' }),
})

/** Hands a photo to the scanner that is open. */
export const scanPhoto = ({ page }: Phone, photo: Awaited<ReturnType<typeof photoOfCode>>) =>
  page.locator('input[type=file]').setInputFiles(photo)
