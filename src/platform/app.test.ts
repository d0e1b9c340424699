import { expect, test, vi } from 'vitest'

vi.mock('./native', () => ({ isNative: true, system: 'ios' }))
const link = 'lumaro://chipnub=156002600000120'
/** What an iPhone has kept until the app listens. */
const kept = [{ url: link }]
const later = () => new Promise((resolve) => setTimeout(resolve, 20))
vi.mock('@capacitor/app', () => ({
  App: {
    addListener: async (_: string, listener: (event: { url: string }) => void) =>
      void later().then(() => kept.splice(0).forEach(listener)),
    getLaunchUrl: () => later().then(() => ({ url: link })),
  },
}))

test('a link that starts the app on an iPhone leads at once, and not again when the page loads anew', async () => {
  const { takeDeepLink } = await import('./app')
  expect([await takeDeepLink(), await takeDeepLink()]).toEqual([link, ''])
  vi.resetModules()
  const again = await import('./app')
  expect(await again.takeDeepLink()).toBe('')
})
