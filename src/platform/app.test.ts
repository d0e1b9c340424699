import { expect, test, vi } from 'vitest'

vi.mock('./native', () => ({ isNative: true, system: 'ios' }))
const link = 'lumaro://chipnub=156002600000120'
/** An iPhone keeps link events until the app listens, and then sends each of them once. */
const pendingEvents = [{ url: link }]
const waitBriefly = () => new Promise((resolve) => setTimeout(resolve, 20))
vi.mock('@capacitor/app', () => ({
  App: {
    addListener: async (_: string, listener: (event: { url: string }) => void) =>
      void waitBriefly().then(() => pendingEvents.splice(0).forEach(listener)),
    getLaunchUrl: () => waitBriefly().then(() => ({ url: link })),
  },
}))

test('opens the link that has started the app on an iPhone once, and not again after a reload', async () => {
  const { takeDeepLink } = await import('./app')
  expect([await takeDeepLink(), await takeDeepLink()]).toEqual([link, ''])
  vi.resetModules()
  const reloadedApp = await import('./app')
  expect(await reloadedApp.takeDeepLink()).toBe('')
})
