import { loadingIndicator, toast } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import { withMock } from './mockPhone'
import { isNative } from './native'

/**
 * Downloads a file. Returns the response's status code, or 0 if there was no response. `file` is undefined if the
 * download has failed.
 */
export async function downloadFile(fileUrl: string): Promise<{ status: number; file?: Blob }> {
  // An empty URL would download the app's own page.
  if (!fileUrl) return { status: 0 }
  try {
    // `URL` encodes Chinese characters. Older iPhones can't load a URL that contains them.
    const url = new URL(fileUrl, location.href).href
    const options = { signal: AbortSignal.timeout(60_000) }
    // If a page has already shown a picture from another host, the app can't read the browser's cached copy, and
    // `fetch` fails. So bypass the cache and download the picture again.
    const response = await fetch(url, options).catch(() => fetch(url, { ...options, cache: 'reload' }))
    return { status: response.status, file: response.ok ? await response.blob() : undefined }
  } catch {
    return { status: 0 }
  }
}

/** Converts a file to a data URL, because the phone's plugins only accept files as text. */
export function toDataUrl(blob: Blob) {
  return new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error ?? new Error('unreadable'))
    reader.readAsDataURL(blob)
  })
}

/** Files of at least this size, in bytes, aren't uploaded through Capacitor. */
const largeFileSize = 10_000_000

/**
 * Creates a request for uploading a file.
 *
 * In the phone app, Capacitor replaces the methods of `XMLHttpRequest`. Its versions keep several copies of the file in
 * memory, so a long video would crash the app. Large files are therefore sent with the web view's original methods.
 * This only works if the file server allows requests from other origins.
 */
export function createUploadRequest(file: Blob) {
  type RequestPrototype = Pick<XMLHttpRequest, 'open' | 'send' | 'abort'> & { constructor: typeof XMLHttpRequest }
  // Capacitor keeps the original methods under this name. In browsers, the variable is undefined.
  const original = (window as { CapacitorWebXMLHttpRequest?: RequestPrototype }).CapacitorWebXMLHttpRequest
  if (!original || file.size < largeFileSize) return new XMLHttpRequest()
  const { constructor: OriginalRequest, open, send, abort } = original
  // Make sure that the new request uses the original methods.
  return Object.assign(new OriginalRequest(), { open, send, abort })
}

/**
 * Downloads a file to the phone's storage and returns its path. The loading indicator shows the progress. A plugin
 * saves the file directly, because the web view would have to keep the whole file in memory.
 */
async function downloadToPhone(fileUrl: string, fileName: string) {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const url = new URL(fileUrl, location.href).href
  const { title } = loadingIndicator
  const listener = await Filesystem.addListener('progress', ({ bytes, contentLength }) => {
    if (contentLength > 0) loadingIndicator.title = `${title} ${Math.floor((100 * bytes) / contentLength)}%`
  })
  const timeouts = { connectTimeout: 15_000, readTimeout: 60_000 }
  const target = { path: fileName, directory: Directory.Cache }
  return Filesystem.downloadFile({ url, ...target, ...timeouts, progress: true })
    .then(({ path = '' }) => path)
    .finally(() => void listener.remove())
}

/** Opens a file on the phone in the default app for this type of file. */
async function openFileInDefaultApp(filePath: string, contentType?: string) {
  const { FileOpener } = await import('@capacitor-community/file-opener')
  return FileOpener.open({ filePath, contentType })
}

/** The plugin's error codes if no app on the phone can open the file. */
const noAppErrorCodes = ['8', '10']

async function downloadAndOpenDocument(url: string) {
  const { pathname } = new URL(url, location.href)
  const extension = /\.(\w+)$/.exec(pathname)?.[1] ?? 'pdf'
  // Phones detect a file's type by its name, which fails if the name contains Chinese characters. So use a plain name.
  const filePath = await withLoading(downloadToPhone(url, `document.${extension}`), '正在下载')
  await openFileInDefaultApp(filePath).catch((error: { code?: string }) => {
    if (!noAppErrorCodes.includes(error.code ?? '')) throw error
    toast('手机上没有能打开这个文件的应用')
  })
}

/** Opens a document in another app on the phone, or in a new browser tab. Throws an error if the download fails. */
export async function openDocument(url: string) {
  if (isNative) return downloadAndOpenDocument(url)
  return withMock('document', url, () => void window.open(url, '_blank', 'noopener'))
}

/**
 * Downloads an update of the app and opens the phone's installer. Returns status 200, or 0 if the download fails.
 * Throws an error if the phone refuses to open the installer.
 */
export async function installAppUpdate(url: string): Promise<{ status: number }> {
  if (!isNative) return withMock('install', url, () => ({ status: 200 }))
  const path = await downloadToPhone(url, 'update.apk').catch(console.info)
  if (!path) return { status: 0 }
  await openFileInDefaultApp(path, 'application/vnd.android.package-archive')
  return { status: 200 }
}
