import { EventEmitter } from 'node:events'
import { readdirSync, readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { pathToFileURL } from 'node:url'
import type { CDPSession, Page } from 'playwright-core'
import { inject, vi } from 'vitest'
import type { App } from 'vue'
import { Phone, installTestHooks } from '../scripts/phone.ts'
import { acceptChatConnections } from '../server/chat.ts'
import { handleRequest } from '../server/handleRequest.ts'
import { createTokenForUser } from '../server/sessions.ts'

/*
 * Runs the built app without a browser, in the process of the test. This is much faster, but elements have no size and
 * no styles. Therefore, this file simulates the browser features that lists need to load more rows, and that tests need
 * to find faults.
 */

/** Emits the requests and errors of the current phone, like a page of a real browser. */
let pageEvents = new EventEmitter()

const isHidden = (element: Element) => (element as HTMLElement).style?.display === 'none'

/** Returns the text of all text nodes inside a node. Leaves out hidden elements. */
function getVisibleTexts(node: Node): string[] {
  if (node.nodeType === Node.TEXT_NODE) return [node.textContent!]
  if (node.nodeType !== Node.ELEMENT_NODE || isHidden(node as Element)) return []
  return [...node.childNodes].flatMap(getVisibleTexts)
}

// Replace `innerText` and `checkVisibility`. The original versions compute all styles, which takes as long as in a
// browser.
Object.defineProperty(HTMLElement.prototype, 'innerText', {
  get(this: HTMLElement) {
    return getVisibleTexts(this).join('\n')
  },
})
Element.prototype.checkVisibility = function () {
  return this.isConnected && !isHidden(this) && (this.parentElement?.checkVisibility() ?? true)
}

// A list loads its next page when it has grown and its end is near. Without a layout, elements have no height. So use
// the length of their text instead.
Object.defineProperty(HTMLElement.prototype, 'offsetHeight', {
  get(this: HTMLElement) {
    return this.textContent.length
  },
})
globalThis.ResizeObserver = class {
  constructor(private readonly callback: ResizeObserverCallback) {}
  observe() {
    this.callback([], this)
  }
  unobserve() {}
  disconnect() {}
}

document.getAnimations = () => []
globalThis.CanvasRenderingContext2D = class {} as typeof CanvasRenderingContext2D
// Without a browser, `history.go` would reload the page. The app also works if the call has no effect.
history.go = () => {}
// Don't load stylesheets, but tell the app that they have loaded.
document.head.appendChild = (element) => {
  queueMicrotask(() => element.dispatchEvent(new Event('load')))
  return element
}
// Leave iframes empty, because they show external websites.
Object.defineProperty(HTMLIFrameElement.prototype, 'src', { set() {} })

// Pass requests directly to the local server's code, without a network.
globalThis.fetch = async (url, init) => {
  // Remember the current phone's events, because the test may open the next phone before the request ends.
  const currentPageEvents = pageEvents
  currentPageEvents.emit('request')
  try {
    return await handleRequest(new Request(new URL(String(url), location.href), init))
  } finally {
    currentPageEvents.emit('requestfinished')
  }
}
installTestHooks()

const chatServer = createServer().listen(0)
chatServer.unref()
acceptChatConnections(chatServer)
globalThis.WebSocket = class extends WebSocket {
  constructor(url: string | URL) {
    super(String(url).replace(location.host, `localhost:${(chatServer.address() as AddressInfo).port}`))
  }
}

for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockReturnValue()
vi.spyOn(console, 'error').mockImplementation((...values) =>
  pageEvents.emit('console', { type: () => 'error', text: () => values.join(' '), location: () => ({ url: '' }) }),
)
process.on('uncaughtException', (error) => pageEvents.emit('pageerror', error))
process.on('unhandledRejection', (reason) => {
  const event = Object.assign(new Event('unhandledrejection', { cancelable: true }), { reason })
  const isUnhandled = dispatchEvent(event)
  if (isUnhandled) pageEvents.emit('pageerror', reason)
})

// The app recognises the local server by this cookie.
document.cookie = `lumaro-town=${location.host}`
document.body.innerHTML = '<div id="app"></div>'
const built = inject('built')
const importBuiltFile = (path: string) => import(pathToFileURL(built + path).href)
const startScripts = readFileSync(`${built}/index.html`, 'utf8').matchAll(/<script type="module".*? src="(.+?)"/g)
for (const [, path] of startScripts) await importBuiltFile(path!)
// Load the code of all pages now, so that tests never have to wait for it.
const codeFiles = readdirSync(`${built}/assets`).filter((file) => file.endsWith('.js'))
await Promise.all(codeFiles.map((file) => importBuiltFile(`/assets/${file}`)))
const { $store } = document.querySelector<Element & { __vue_app__: App }>('#app')!.__vue_app__.config.globalProperties

/** A `Phone` for the app without a browser. Leaves out what only works in a browser. */
class PhoneWithoutBrowser extends Phone {
  /** Opens a page and reports a scroll event, so that its lists load their next rows. */
  override async relaunch(...page: Parameters<Phone['relaunch']>) {
    await super.relaunch(...page)
    document.querySelector('[data-page]:not(.away) .scroller')!.dispatchEvent(new Event('scroll'))
    await this.waitUntilLoaded()
  }
  override async startApp() {}
  override async blockPictures() {}
  override async close() {}
}

/**
 * Signs a user in and returns a phone without a browser. There is only one copy of the app, so this function first
 * deletes the data of the previous user.
 */
export async function openPhoneWithoutBrowser({ as }: { as: string }) {
  pageEvents = new EventEmitter()
  const page = {
    on: pageEvents.on.bind(pageEvents),
    evaluate: async (callback: (argument: unknown) => unknown, argument: unknown) => callback(argument),
    // Limit the number of checks instead of the time, because the app needs more time on a busy machine.
    waitForFunction: async (isReady: () => boolean) => {
      for (let checkCount = 0; checkCount < 400 && !isReady(); checkCount++) {
        await new Promise((resolve) => setTimeout(resolve, 5))
      }
    },
    locator: (selector: string) => ({ count: async () => document.querySelectorAll(selector).length }),
  }
  const phone = new PhoneWithoutBrowser(page as unknown as Page, location.origin, {} as CDPSession)
  $store.forgetUser()
  $store.forgetTyped()
  localStorage.clear()
  localStorage.setItem('token_mobile', JSON.stringify(createTokenForUser(as)))
  $store.findLogin()
  // When the app returns to the foreground, it loads the user's profile and connects to the chat.
  document.dispatchEvent(new Event('visibilitychange'))
  await phone.waitUntilLoaded()
  return phone
}
