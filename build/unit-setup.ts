import { afterAll, vi } from 'vitest'

/** What unit tests find of the app's page: the frame that toasts and dialogs are drawn into. They keep the first one. */
if (!document.querySelector('#frame')) document.body.innerHTML = '<div id="frame"></div>'

// The app finds the local server's people and things, as it does in a browser.
document.cookie = `lumaro-town=${location.host}`

/** What a test has put off, and nobody waits for. */
const timers: NodeJS.Timeout[] = []
const real = { setTimeout, setInterval }
for (const [name, start] of Object.entries(real)) {
  const noted = (...given: Parameters<typeof setTimeout>) => {
    const timer = start(...given)
    timers.push(timer)
    return timer
  }
  Object.assign(globalThis, { [name]: noted })
}

// The next file may run in the same process, and after the last one there is no page any more.
afterAll(async () => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  localStorage.clear()
  await vi.dynamicImportSettled()
  timers.forEach(clearTimeout)
  Object.assign(globalThis, real)
})
