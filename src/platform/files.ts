import { loadingIndicator, toast } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import { isNative } from './native'
import { withMock } from './mockPhone'

/** Downloads a file; without an answer there is no status. */
export async function download(address: string): Promise<{ status: number; file?: Blob }> {
  // It would get the app's own page.
  if (!address) return { status: 0 }
  try {
    // Older iPhones load nothing whose address has Chinese letters.
    const url = new URL(address, location.href).href
    const init = { signal: AbortSignal.timeout(60_000) }
    // A picture of another host that a page has shown is kept without that host's leave to read it, and then refused.
    const response = await fetch(url, init).catch(() => fetch(url, { ...init, cache: 'reload' }))
    return { status: response.status, file: response.ok ? await response.blob() : undefined }
  } catch {
    return { status: 0 }
  }
}

/** In bytes. */
const large = 10_000_000

/**
 * What sends a file. The phone's own client would hold it in memory several times over, as text, and a film would end the
 * app: large ones leave by the web view's, which the store must allow.
 */
export function createUploadRequest(file: Blob) {
  type Client = Pick<XMLHttpRequest, 'open' | 'send' | 'abort'> & { constructor: typeof XMLHttpRequest }
  const webView = (window as { CapacitorWebXMLHttpRequest?: Client }).CapacitorWebXMLHttpRequest
  if (!webView || file.size < large) return new XMLHttpRequest()
  const { constructor: Request, open, send, abort } = webView
  return Object.assign(new Request(), { open, send, abort })
}

/**
 * Puts a file down on the phone; the loading indicator says how far it is. The file never passes through the page, which
 * would have to hold all of it in memory.
 */
async function fetchFile(address: string, name: string) {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const url = new URL(address, location.href).href
  const words = loadingIndicator.title
  const listener = await Filesystem.addListener('progress', ({ bytes, contentLength }) => {
    if (contentLength > 0) loadingIndicator.title = `${words} ${Math.floor((100 * bytes) / contentLength)}%`
  })
  const times = { connectTimeout: 15_000, readTimeout: 60_000 }
  const place = { path: name, directory: Directory.Cache }
  return Filesystem.downloadFile({ url, ...place, ...times, progress: true })
    .then(({ path = '' }) => path)
    .finally(() => void listener.remove())
}

async function openFile(filePath: string, contentType?: string) {
  const { FileOpener } = await import('@capacitor-community/file-opener')
  return FileOpener.open({ filePath, contentType })
}

/** No app on the phone opens such a file. */
const noApp = ['8', '10']

async function openOnPhone(address: string) {
  const kind = /\.(\w+)$/.exec(new URL(address, location.href).pathname)?.[1] ?? 'pdf'
  // Phones tell the kind by the name, but not if it has Chinese letters.
  const path = await withLoading(fetchFile(address, `document.${kind}`), '正在下载')
  await openFile(path).catch((error: { code?: string }) => {
    if (!noApp.includes(error.code ?? '')) throw error
    toast('手机上没有能打开这个文件的应用')
  })
}

/** Opens a document in whatever the phone has for it. Fails when it can't be loaded. */
export const openDocument = (address: string) =>
  isNative ? openOnPhone(address) : withMock('document', address, () => void window.open(address, '_blank', 'noopener'))

/**
 * Downloads an installer and hands it to the system; gives back the download's status, 0 when it didn't work. Fails
 * when the system refuses the installer.
 */
export async function installPackage(address: string): Promise<{ status: number }> {
  if (!isNative) return withMock('install', address, () => ({ status: 200 }))
  const path = await fetchFile(address, 'update.apk').catch(console.info)
  if (path) await openFile(path, 'application/vnd.android.package-archive')
  return { status: path ? 200 : 0 }
}
