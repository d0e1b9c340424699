import { EventEmitter } from 'node:events'
import { readdirSync, readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { pathToFileURL } from 'node:url'
import type { CDPSession, Page } from 'playwright-core'
import { inject, vi } from 'vitest'
import type { App } from 'vue'
import { Phone, prepare } from '../scripts/phone.ts'
import { attachChat } from '../server/chat.ts'
import { handle } from '../server/handle.ts'
import { findTokenOf } from '../server/sessions.ts'

/*
 * The built app without a browser, in the test's own process: far faster, but nothing has a size or a style there. What a
 * page must find to ask for more, and what tells what is wrong with it, stands in for the browser's.
 */

/** The phone that is open hears of its requests and of what goes wrong. */
let events = new EventEmitter()

const isHidden = (one: Element) => (one as HTMLElement).style?.display === 'none'
const wordsIn = (node: Node): string[] =>
  node.nodeType === Node.TEXT_NODE
    ? [node.textContent!]
    : node.nodeType === Node.ELEMENT_NODE && !isHidden(node as Element)
      ? [...node.childNodes].flatMap(wordsIn)
      : []
// The ones that are there reckon every style anew, which takes as long as a browser.
Object.defineProperty(HTMLElement.prototype, 'innerText', {
  get(this: HTMLElement) {
    return wordsIn(this).join('\n')
  },
})
Element.prototype.checkVisibility = function () {
  return this.isConnected && !isHidden(this) && (this.parentElement?.checkVisibility() ?? true)
}

// A list asks for its next page when it has grown and its end is near.
Object.defineProperty(HTMLElement.prototype, 'offsetHeight', {
  get(this: HTMLElement) {
    return this.textContent.length
  },
})
globalThis.ResizeObserver = class {
  constructor(private readonly tell: ResizeObserverCallback) {}
  observe() {
    this.tell([], this)
  }
  unobserve() {}
  disconnect() {}
}

document.getAnimations = () => []
globalThis.CanvasRenderingContext2D = class {} as typeof CanvasRenderingContext2D
// It would load the page anew; the app goes on without it.
history.go = () => {}
// Styles don't matter here.
document.head.appendChild = (one) => {
  queueMicrotask(() => one.dispatchEvent(new Event('load')))
  return one
}
// Frames lead outside, and stay empty.
Object.defineProperty(HTMLIFrameElement.prototype, 'src', { set() {} })

globalThis.fetch = async (target, init) => {
  const phone = events
  phone.emit('request')
  try {
    return await handle(new Request(new URL(String(target), location.href), init))
  } finally {
    phone.emit('requestfinished')
  }
}
prepare()

const chat = createServer().listen(0)
chat.unref()
attachChat(chat)
globalThis.WebSocket = class extends WebSocket {
  constructor(address: string | URL) {
    super(String(address).replace(location.host, `localhost:${(chat.address() as AddressInfo).port}`))
  }
}

for (const quiet of ['info', 'warn'] as const) vi.spyOn(console, quiet).mockReturnValue()
vi.spyOn(console, 'error').mockImplementation((...said) =>
  events.emit('console', { type: () => 'error', text: () => said.join(' '), location: () => ({ url: '' }) }),
)
process.on('uncaughtException', (error) => events.emit('pageerror', error))
process.on('unhandledRejection', (reason) => {
  const event = Object.assign(new Event('unhandledrejection', { cancelable: true }), { reason })
  if (dispatchEvent(event)) events.emit('pageerror', reason)
})

// As the local server's pages do.
document.cookie = `lumaro-town=${location.host}`
document.body.innerHTML = '<div id="app"></div>'
const built = inject('built')
const load = (file: string) => import(pathToFileURL(built + file).href)
const start = readFileSync(`${built}/index.html`, 'utf8').matchAll(/<script type="module".*? src="(.+?)"/g)
for (const [, file] of start) await load(file!)
// All code at once: then no page waits for its own, and nobody has to know when that has come.
const code = readdirSync(`${built}/assets`).filter((file) => file.endsWith('.js'))
await Promise.all(code.map((file) => load(`/assets/${file}`)))
const { $store } = document.querySelector<Element & { __vue_app__: App }>('#app')!.__vue_app__.config.globalProperties

class PlainPhone extends Phone {
  override async relaunch(...page: Parameters<Phone['relaunch']>) {
    await super.relaunch(...page)
    document.querySelector('[data-page]:not(.away) .scroller')!.dispatchEvent(new Event('scroll'))
    await this.settles()
  }
  override async start() {}
  override async skipPictures() {}
  override async close() {}
}

/** The same phone, in the hands of somebody else. */
export async function openPlainPhone({ as }: { as: string }) {
  events = new EventEmitter()
  const page = {
    on: events.on.bind(events),
    evaluate: async (deed: (given: unknown) => unknown, given: unknown) => deed(given),
    // Counted in looks: on a busy machine they take longer, and so does what is waited for.
    waitForFunction: async (isSo: () => boolean) => {
      for (let looks = 0; looks < 400 && !isSo(); looks++) await new Promise((done) => setTimeout(done, 5))
    },
    locator: (name: string) => ({ count: async () => document.querySelectorAll(name).length }),
  }
  const phone = new PlainPhone(page as unknown as Page, location.origin, {} as CDPSession)
  $store.forgetUser()
  $store.forgetTyped()
  localStorage.clear()
  localStorage.setItem('token_mobile', JSON.stringify(findTokenOf(as)))
  $store.findLogin()
  // Coming to the front, the app asks who that is, and opens his chat.
  document.dispatchEvent(new Event('visibilitychange'))
  await phone.settles()
  return phone
}
