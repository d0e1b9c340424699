/*
 * Checks that a simulated iPhone's launch link is returned once, although `getLaunchUrl` keeps
 * reporting it.
 */
import { expect, test, vi } from 'vitest'

vi.mock('./native', () => ({ isNative: true, system: 'ios' }))
const link = 'lumaro://chipnub=156002600000120'
/** An iPhone keeps link events until the app listens, and then sends each of them once. */
const pendingEvents = [{ url: link }]
const waitBriefly = () => new Promise((resolve) => setTimeout(resolve, 20))
vi.mock('@capacitor/app', () => ({
  App: {
    // This timer starts before the one in `getLaunchUrl`, so the link arrives first. `splice(0)`
    // empties the queue.
    addListener: async (_: string, listener: (event: { url: string }) => void) =>
      void waitBriefly().then(() => pendingEvents.splice(0).forEach(listener)),
    getLaunchUrl: () => waitBriefly().then(() => ({ url: link })),
  },
}))

test('opens the link that has started the app on an iPhone once, and not again after a reload', async () => {
  const { consumeDeepLink } = await import('./app')
  expect([await consumeDeepLink(), await consumeDeepLink()]).toEqual([link, ''])
  // The new module instance starts without a link, and `pendingEvents` is already empty.
  vi.resetModules()
  const reloadedApp = await import('./app')
  expect(await reloadedApp.consumeDeepLink()).toBe('')
})
