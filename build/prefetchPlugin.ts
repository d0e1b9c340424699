import { loadEnv, type Plugin } from 'vite'
import { imageCompressionQuery } from '../src/common/imageCompressionQuery.ts'

/*
 * The next two functions run as an inline script in the head of the HTML page, while the app's code is still loading.
 * They can't use imports or other variables of this file. The build doesn't convert their syntax for old web views, so
 * avoid `?.`, `??` and newer syntax.
 */

/**
 * Sends the first requests of the home tab, and loads the picture of its first banner. `src/api/prefetched.ts` passes
 * the responses to the app.
 */
function prefetchHomeTabData(apiBaseUrl: string, compressionQuery: string) {
  // Without a page path (an empty hash or `#/`), the app opens the home tab.
  const opensOtherPage = location.hash.length > 2 && !location.hash.includes('pages/tabBar/index/index')
  if (opensOtherPage) return

  const readStoredText = (key: string) => JSON.parse(localStorage.getItem(key) || '""') as string
  const token = readStoredText('talent_token') || readStoredText('token_mobile')

  const sendRequest = (path: string, params = {}) => {
    const body = JSON.stringify({ ...params, token })
    const headers = { 'content-type': 'application/json', token }
    const response = fetch(apiBaseUrl + path, { method: 'POST', credentials: 'same-origin', headers, body })
    return { key: path + body, response }
  }
  const imageHostRequest = sendRequest('/api/index/GetHttpName')
  const bannerRequest = sendRequest('/api/ad/AdList', { type: 1 })
  // `AdList` also returns the menu below the banner. Load it as well, because users often tap one of its entries first.
  const menuRequests = [sendRequest('/api/ad/AdList', { type: 15 }), sendRequest('/api/ad/AdList', { type: 3 })]
  const requests = [imageHostRequest, bannerRequest, ...menuRequests]
  window.prefetched = new Map(requests.map(({ key, response }) => [key, response] as const))

  // Load the first banner's picture now. Later, it would have to wait for many other files.
  const loadFirstBanner = async () => {
    const [imageHostReply, bannerReply] = await Promise.all(
      // Read a copy of each response, because the app reads the original later.
      [imageHostRequest, bannerRequest].map(async ({ response }) => (await response).clone().json()),
    )
    // `msg` contains the URL of the image server, or an error message if the server has refused the request.
    const hasImageHost = /^http/.test(imageHostReply.msg)
    if (hasImageHost) new Image().src = imageHostReply.msg + bannerReply.data[0].image + compressionQuery
  }
  loadFirstBanner().catch(() => {})
}

/**
 * Starts loading the open pages and the unsent input that the app saved before the phone closed it.
 * `src/app/savedState.ts` restores them later.
 */
function loadSavedState() {
  const isPhoneApp = 'Capacitor' in window
  // In a browser, the app only restores the state after a reload. `history.state` is set in that case.
  if (!isPhoneApp && !history.state) return

  window.savedState = new Promise<string | undefined>((resolve) => {
    if (!isPhoneApp) return resolve(sessionStorage.getItem('left') || undefined)
    // Give up after five seconds. The limit is generous for slow phones, because the saved state contains the login.
    setTimeout(resolve, 5000)
    const databaseRequest = indexedDB.open('lumaro')
    // If there is no database yet, the browser starts to create one. Abort this, so that no empty database remains.
    databaseRequest.onupgradeneeded = () => databaseRequest.transaction!.abort()
    databaseRequest.onerror = () => resolve(undefined)
    databaseRequest.onsuccess = () => {
      const stateRequest = databaseRequest.result.transaction('left').objectStore('left').get(0)
      stateRequest.onsuccess = () => resolve(stateRequest.result)
    }
  }).catch(() => undefined)
}

/** Adds an inline script to the HTML page that loads data for the first screen before the app's code has loaded. */
export function prefetchPlugin(): Plugin {
  let apiBaseUrl = ''
  return {
    name: 'prefetch',
    configResolved({ mode, envDir }) {
      const { VITE_HOST = '', VITE_PROTOCOL = 'https' } = loadEnv(mode, envDir || process.cwd())
      const isCompleteUrl = /^https?:/i.test(VITE_HOST)
      apiBaseUrl = !VITE_HOST || isCompleteUrl ? VITE_HOST : `${VITE_PROTOCOL}://${VITE_HOST}`
    },
    transformIndexHtml(html) {
      const prefetchArguments = `${JSON.stringify(apiBaseUrl)}, '${imageCompressionQuery}'`
      const script = `(${loadSavedState})();(${prefetchHomeTabData})(${prefetchArguments})`
      return html.replace('<title>', (title) => `<script>${script}</script>${title}`)
    },
  }
}
