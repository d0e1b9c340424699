import { afterAll, afterEach, vi } from 'vitest'
import { startChange } from '../src/api/staleData.ts'

// The app renders toasts and dialogs into this element. Several test files can share one document, so only create the
// element once.
if (!document.querySelector('#frame')) document.body.innerHTML = '<div id="frame"></div>'

// With this cookie, the app uses the settings and the sample data of the local server.
document.cookie = `lumaro-town=${location.host}`

/** All timers that the tests of this file have started. */
const timers: NodeJS.Timeout[] = []
const originalFunctions = { setTimeout, setInterval }
for (const [name, startTimer] of Object.entries(originalFunctions)) {
  const startRecordedTimer = (...args: Parameters<typeof setTimeout>) => {
    const timer = startTimer(...args)
    timers.push(timer)
    return timer
  }
  Object.assign(globalThis, { [name]: startRecordedTimer })
}

// Pretend that the last change was long ago. Otherwise, the data of the next test would count as stale.
afterEach(() => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(-Infinity)
  const endChange = startChange()
  endChange()
  clock.mockRestore()
})

// Clean up after each test file, because the next file can run in the same process. Also stop all timers. A timer that
// runs after the last file would fail, because the document no longer exists.
afterAll(async () => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  localStorage.clear()
  await vi.dynamicImportSettled()
  timers.forEach(clearTimeout)
  Object.assign(globalThis, originalFunctions)
})
