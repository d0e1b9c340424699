import { loadEnv, type Plugin } from 'vite'
import { imageCompressionQuery } from '../src/common/imageCompressionQuery.ts'

/**
 * Runs in the page's head. What the first screen shows is asked for while the app itself is still on its way;
 * `src/api/prefetched.ts` hands over the answers to whoever asks for the same. The first banner comes along, since
 * later many requests would stand before it. It goes into the page as it stands: the oldest web views must know each word.
 */
function askEarly(host: string, lighter: string) {
  // Another page than the home tab, which may not need them.
  if (location.hash.length > 2 && !location.hash.includes('pages/tabBar/index/index')) return
  const kept = (name: string) => JSON.parse(localStorage.getItem(name) || '""') as string
  const token = kept('talent_token') || kept('token_mobile')
  const headers = { 'content-type': 'application/json', token }
  const ask = (path: string, fields = {}) => {
    const body = JSON.stringify({ ...fields, token })
    return [path + body, fetch(host + path, { method: 'POST', credentials: 'same-origin', headers, body })] as const
  }
  const asked = [ask('/api/index/GetHttpName'), ask('/api/ad/AdList', { type: 1 })]
  // The entries below it, too: the first thing that people tap.
  window.prefetched = new Map([...asked, ask('/api/ad/AdList', { type: 15 }), ask('/api/ad/AdList', { type: 3 })])
  Promise.all(asked.map(async ([, answer]) => (await answer).clone().json()))
    // A refusal names no host, and the app itself has no such picture.
    .then(([{ msg }, { data }]) => /^http/.test(msg) && (new Image().src = msg + data[0].image + lighter))
    .catch(() => {})
}

/**
 * What the app left when the phone closed it in the back is read meanwhile, too, for `src/app/savedState.ts`. In a browser only
 * a reload finds anything.
 */
function readLeft() {
  if (!('Capacitor' in window || history.state)) return
  window.savedState = new Promise<string | undefined>((resolve) => {
    if (!('Capacitor' in window)) return resolve(sessionStorage.getItem('left') || undefined)
    // The login is part of it, so a slow phone may take its time.
    setTimeout(resolve, 5000)
    const request = indexedDB.open('lumaro')
    request.onupgradeneeded = () => request.transaction!.abort()
    request.onerror = () => resolve(undefined)
    request.onsuccess = () => {
      const left = request.result.transaction('left').objectStore('left').get(0)
      left.onsuccess = () => resolve(left.result)
    }
  }).catch(() => undefined)
}

export function prefetch(): Plugin {
  let host = ''
  return {
    name: 'early',
    configResolved({ mode, envDir }) {
      const { VITE_HOST = '', VITE_PROTOCOL = 'https' } = loadEnv(mode, envDir || process.cwd())
      host = !VITE_HOST || /^https?:/i.test(VITE_HOST) ? VITE_HOST : `${VITE_PROTOCOL}://${VITE_HOST}`
    },
    transformIndexHtml: (html) =>
      html.replace(
        '<title>',
        (title) =>
          `<script>(${readLeft})();(${askEarly})(${JSON.stringify(host)}, '${imageCompressionQuery}')</script>${title}`,
      ),
  }
}
