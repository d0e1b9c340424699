import { afterEach, expect, test, vi } from 'vitest'
import { settings as ofTown } from './settings'

afterEach(() => {
  vi.unstubAllEnvs()
  vi.unstubAllGlobals()
})

/** The settings as a build has them, at this address. */
async function settingsAt(address: string, name: string) {
  vi.stubGlobal('location', new URL(address))
  const { settings } = (await import(/* @vite-ignore */ `./settings?${name}`)) as typeof import('./settings')
  return settings
}
const textsOf = (one: object): string[] =>
  Object.values(one).flatMap((value) =>
    typeof value === 'object' ? textsOf(value) : typeof value === 'string' ? value : [],
  )

test('a packed app that knows only its API server asks that one for all, and knows nobody of the town', async () => {
  vi.stubEnv('VITE_HOST', 'api.example.com')
  // The browser tests are built with one.
  vi.stubEnv('VITE_WECHAT_APP', '')
  const settings = await settingsAt('https://localhost/', 'packed')
  expect(settings.chatServer).toBe('api.example.com:2800')
  expect(settings.webHost).toBe('https://api.example.com')
  expect(textsOf(settings).filter((text) => text && !text.includes('api.example.com'))).toEqual([
    'https',
    'RV',
    'Lumaro 溯源',
    'Ilvaro人才综合服务平台',
    'lumaro://abc',
    '/4e9be153fcae15db53954e5586e2967c.png',
  ])
  expect(ofTown.transferPayee.account).not.toBe('')
})
