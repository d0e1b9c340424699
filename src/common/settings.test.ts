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

test.each([
  // An address of the page, the API server that is set; where links lead, all else is, and chats are.
  [
    'https://www.example.com/',
    'api.example.com',
    'https://www.example.com',
    'https://api.example.com',
    'api.example.com:2800',
  ],
  [
    'http://localhost:4000/',
    'http://127.0.0.1:5000',
    'http://localhost:4000',
    'http://127.0.0.1:5000',
    '127.0.0.1:2800',
  ],
  ['https://api.example.com/', undefined, 'https://api.example.com', 'https://api.example.com', 'api.example.com/chat'],
])(
  'at %s, with %s set, links lead to the page’s host, and all else to the API server',
  async (page, host, web, api, chat) => {
    vi.stubEnv('VITE_HOST', host)
    const { webHost, chatServer, uploadAddress, imageHost, staticPath, earTagDataHost } = await settingsAt(page, page)
    expect([webHost, chatServer]).toEqual([web, chat])
    expect([uploadAddress, imageHost, staticPath, earTagDataHost]).toEqual([
      `${api}/upload`,
      new URL(api).host,
      `${api}/h5`,
      api,
    ])
  },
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
