import { afterAll, vi } from 'vitest'

/** What unit tests find of the app's page: the frame that toasts and dialogs are drawn into. */
document.body.innerHTML = '<div id="frame"></div>'

afterAll(async () => {
  // The next file may run in the same process.
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  localStorage.clear()
  // What still loads when its test is over would find no page any more.
  await vi.dynamicImportSettled()
})
