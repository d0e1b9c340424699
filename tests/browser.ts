import { readFileSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import type { Browser } from 'playwright-core'
import { preview } from 'vite'
import { expect, inject } from 'vitest'
import { addContentSecurityPolicy } from '../build/contentSecurityPolicy.ts'
import { launchChromium } from '../scripts/chromium.ts'
import { createPhone, type Phone } from '../scripts/phone.ts'
import { createLocalServerPlugin } from '../server/plugin.ts'
import { createTokenForUser } from '../server/sessions.ts'
import { phones } from './phones.ts'

export type { Phone }

// Each test process starts one local server for all its test files. The server runs in the same process as the tests,
// so that a test can read and change the sample data, and make requests fail.
const server = await preview({
  configFile: false,
  logLevel: 'warn',
  build: { outDir: inject('built') },
  preview: { port: 0, host: 'localhost' },
  plugins: [createLocalServerPlugin()],
})
const { port } = server.httpServer.address() as AddressInfo

/** The browser that all tests of this process share, or undefined if none is running. */
let sharedBrowser: Promise<Browser> | undefined

/** Returns the shared browser. Starts a new one if it has crashed, so that only the current test fails. */
function getBrowser() {
  if (sharedBrowser) return sharedBrowser
  const forgetBrowser = () => (sharedBrowser = undefined)
  sharedBrowser = launchChromium(inject('chromium'))
  sharedBrowser.then((browser) => browser.once('disconnected', forgetBrowser), forgetBrowser)
  return sharedBrowser
}

interface Options {
  /** Nickname or phone number of the sample user to log in. By default, nobody is logged in. */
  as?: string
  /** Open the build in which every page only contains `Probe.vue`, which records the page's lifecycle events. */
  probes?: boolean
}

/**
 * Opens a new phone with the app. A test can use several phones at the same time:
 *
 *     const buyer = await openPhone({ as: '林小满' })
 *     await buyer.openPage('pages/index/newsDetail', { id: 301 })
 *     await buyer.tap('收藏')
 *     await buyer.expectText('已收藏')
 *
 * A test fails if the app logs an error. If a test causes errors on purpose, it has to clear `phone.errors` at the end.
 */
export async function openPhone({ as, probes }: Options = {}) {
  const appUrl = `http://localhost:${port}/${probes ? 'runtime/' : ''}`
  const phone = await createPhone(await getBrowser(), appUrl, createTokenForUser(as))
  phones.push(phone)
  return phone
}

/** Adds the API server's URL to the built index page. The build does the same if this URL is configured. */
function addApiUrlToPage(page: string, apiUrl: string) {
  const pageWithoutPolicy = page.replace(/<meta http-equiv.*? \/>/, '')
  // The page's inline script takes the URL as its first parameter.
  const pageWithApiUrl = pageWithoutPolicy.replace('})("",', `})("${apiUrl}",`)
  // The policy contains a hash of the inline script, which has just changed.
  return addContentSecurityPolicy(pageWithApiUrl)
}

/** Adds settings to the built entry script, as if the app had been built with them. */
function addSettingsToScript(script: string, settings: Record<string, string>) {
  const settingsWithoutBraces = JSON.stringify(settings).slice(1, -1)
  return script.replace('"BASE_URL"', `${settingsWithoutBraces}, "BASE_URL"`)
}

/**
 * Opens the app as an operator would deploy it: with the static files and the API on different origins, and without
 * mocked phone services. The file server adds the settings to the files of the normal build, which saves another build.
 */
export async function openDeployedApp(extraSettings: Record<string, string> = {}) {
  const apiUrl = `http://localhost:${port}`
  const settings = { VITE_HOST: apiUrl, VITE_CHAT_SERVER: `localhost:${port}/chat`, ...extraSettings }
  const buildFolder = inject('built')
  const fileServer = await preview({
    configFile: false,
    logLevel: 'warn',
    appType: 'mpa',
    build: { outDir: buildFolder },
    preview: { port: 0, host: 'localhost' },
    plugins: [
      {
        name: 'add-settings',
        configurePreviewServer({ middlewares }) {
          middlewares.use(({ url }, response, next) => {
            const isPage = url === '/'
            const isEntryScript = /^\/assets\/first-.*\.js$/.test(url!)
            if (isPage) {
              response.setHeader('content-type', 'text/html')
              response.end(addApiUrlToPage(readFileSync(`${buildFolder}/index.html`, 'utf8'), apiUrl))
            } else if (isEntryScript) {
              response.setHeader('content-type', 'text/javascript')
              response.end(addSettingsToScript(readFileSync(buildFolder + url, 'utf8'), settings))
            } else {
              next()
            }
          })
        },
      },
    ],
  })
  const { port: filePort } = fileServer.httpServer.address() as AddressInfo
  const phone = await createPhone(await getBrowser(), `http://localhost:${filePort}/`)
  phones.push(phone)
  return phone
}

/** A PNG file with a single pixel. */
const tinyPicture = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

/**
 * Taps the first button with this name, and chooses pictures in the file picker that it opens. Doesn't wait until the
 * pictures are uploaded.
 */
export async function startPictureUpload({ page }: Phone, buttonName: string, count = 1) {
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: buttonName }).first().tap()
  // The app keeps only one of several identical pictures, so add a different byte to each file. Browsers ignore this
  // byte.
  const pictures = Array.from({ length: count }, (_, index) => ({
    name: 'dot.png',
    mimeType: 'image/png',
    buffer: Buffer.concat([tinyPicture, Buffer.from([index])]),
  }))
  await (await chooser).setFiles(pictures)
}

/** Chooses pictures and waits until they are uploaded. Forms can't be submitted before that. */
export async function choosePicture(phone: Phone, buttonName: string, count?: number) {
  await startPictureUpload(phone, buttonName, count)
  await phone.waitUntilLoaded()
}

/** Returns the amount in the payment sheet or the mocked payment app with this title. */
export const findSheetAmount = ({ page }: Phone, sheetTitle: string) =>
  page.locator(`.sheet:has(b:text-is("${sheetTitle}")) .lm-price`)

/** Chooses WeChat in the payment sheet, and checks that WeChat charges the displayed amount. Returns this amount. */
export async function expectSameAmountInWeChat(phone: Phone) {
  const displayedAmount = await findSheetAmount(phone, '付款').innerText()
  await phone.tap('微信')
  expect(await findSheetAmount(phone, '微信小程序').innerText()).toBe(displayedAmount)
  return displayedAmount
}

/**
 * Records what the live region of the visible page announces to screen readers. Returns a function that returns all
 * announcements so far.
 */
export async function recordAnnouncements({ page, topPage }: Phone) {
  await topPage.getByRole('status').evaluate((liveRegion) => {
    globalThis.announcements = []
    const saveAnnouncement = () => liveRegion.textContent && globalThis.announcements.push(liveRegion.textContent)
    new MutationObserver(saveAnnouncement).observe(liveRegion, { childList: true, characterData: true, subtree: true })
  })
  return () => page.evaluate(() => globalThis.announcements)
}

declare global {
  /** Texts that `recordAnnouncements` has recorded on a phone. */
  var announcements: string[]
}

/** Takes a picture of the QR code on this phone's screen, so that another phone can scan it. */
export const photographQrCode = async ({ page }: Phone) => ({
  name: 'code.png',
  mimeType: 'image/png',
  // The pop-up around the code may still be fading in, so skip its animation.
  buffer: await page.getByAltText('二维码').screenshot({ animations: 'disabled' }),
})

/** Passes a photo of a QR code to the open scanner. */
export const scanPhoto = ({ page }: Phone, photo: Awaited<ReturnType<typeof photographQrCode>>) =>
  page.locator('input[type=file]').setInputFiles(photo)
