import { afterEach, expect, test, vi } from 'vitest'
import { settings as localSettings } from './settings'

afterEach(() => {
  vi.unstubAllEnvs()
  vi.unstubAllGlobals()
})

/** Evaluates the settings module for a page with this URL. The name has to be different for each call. */
async function loadSettings(pageUrl: string, name: string) {
  vi.stubGlobal('location', new URL(pageUrl))
  const { settings } = (await import(/* @vite-ignore */ `./settings?${name}`)) as typeof import('./settings')
  return settings
}

const getAllStrings = (settings: object): string[] =>
  Object.values(settings).flatMap((value) => {
    if (typeof value === 'object') return getAllStrings(value)
    return typeof value === 'string' ? value : []
  })

test.each([
  // URL of the page, `VITE_HOST`, expected URL for shared links, expected URL of the API server, expected chat server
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
  'on the page %s with the API server %s, uses the page for shared links and the API server for everything else',
  async (page, host, web, api, chat) => {
    vi.stubEnv('VITE_HOST', host)
    const { webHost, chatServer, uploadAddress, imageHost, staticPath, earTagDataHost } = await loadSettings(page, page)
    expect([webHost, chatServer]).toEqual([web, chat])
    expect([uploadAddress, imageHost, staticPath, earTagDataHost]).toEqual([
      `${api}/upload`,
      new URL(api).host,
      `${api}/h5`,
      api,
    ])
  },
)

test('a packaged app without other settings uses the API server for everything and contains no sample data', async () => {
  vi.stubEnv('VITE_HOST', 'api.example.com')
  // The environment of the browser tests sets this variable.
  vi.stubEnv('VITE_WECHAT_APP', '')
  const settings = await loadSettings('https://localhost/', 'packaged')
  expect(settings.chatServer).toBe('api.example.com:2800')
  expect(settings.webHost).toBe('https://api.example.com')
  expect(getAllStrings(settings).filter((text) => text && !text.includes('api.example.com'))).toEqual([
    'https',
    'RV',
    'Lumaro 溯源',
    'Ilvaro人才综合服务平台',
    'lumaro://abc',
    '/4e9be153fcae15db53954e5586e2967c.png',
  ])
  expect(localSettings.transferPayee.account).not.toBe('')
})
