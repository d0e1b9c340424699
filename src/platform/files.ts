import { loadingIndicator, toast } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import { isNative } from './native'
import { withMock } from './mockPhone'

/** Downloads a file. Returns the response's status, or 0 if there was no response. */
export async function downloadFile(fileUrl: string): Promise<{ status: number; file?: Blob }> {
  // An empty URL would load the app's own page.
  if (!fileUrl) return { status: 0 }
  try {
    // `URL` encodes Chinese characters. Older iPhones can't load a URL that contains them.
    const url = new URL(fileUrl, location.href).href
    const options = { signal: AbortSignal.timeout(60_000) }
    // If a page has shown a picture from another host, the browser has cached it without permission to read it. Loading
    // the picture again, without the cache, gets the permission.
    const response = await fetch(url, options).catch(() => fetch(url, { ...options, cache: 'reload' }))
    return { status: response.status, file: response.ok ? await response.blob() : undefined }
  } catch {
    return { status: 0 }
  }
}

/** Files of at least this size, in bytes, are uploaded by the web view itself. */
const largeFileSize = 10_000_000

/**
 * Creates a request for uploading a file. On phones, the app's normal requests would hold several copies of the file in
 * memory as text, and a long video would crash the app. So the web view sends large files itself. The file store must
 * allow requests from another origin for this.
 */
export function createUploadRequest(file: Blob) {
  type RequestPrototype = Pick<XMLHttpRequest, 'open' | 'send' | 'abort'> & { constructor: typeof XMLHttpRequest }
  // Capacitor replaces the methods of `XMLHttpRequest` on phones, and keeps the original ones under this name.
  const original = (window as { CapacitorWebXMLHttpRequest?: RequestPrototype }).CapacitorWebXMLHttpRequest
  if (!original || file.size < largeFileSize) return new XMLHttpRequest()
  const { constructor: OriginalRequest, open, send, abort } = original
  return Object.assign(new OriginalRequest(), { open, send, abort })
}

/**
 * Downloads a file to the phone's storage and returns its path. The loading indicator shows the progress. A plugin
 * saves the file directly, because the web view would have to hold all of it in memory.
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

/** Opens a file on the phone in the app that the phone uses for this type of file. */
async function openSavedFile(filePath: string, contentType?: string) {
  const { FileOpener } = await import('@capacitor-community/file-opener')
  return FileOpener.open({ filePath, contentType })
}

/** Error codes of the plugin if no app on the phone can open the file. */
const noAppErrorCodes = ['8', '10']

async function openDocumentOnPhone(url: string) {
  const extension = /\.(\w+)$/.exec(new URL(url, location.href).pathname)?.[1] ?? 'pdf'
  // Phones detect the type of a file by its name, but not if the name contains Chinese characters. So use a plain name.
  const path = await withLoading(downloadToPhone(url, `document.${extension}`), '正在下载')
  await openSavedFile(path).catch((error: { code?: string }) => {
    if (!noAppErrorCodes.includes(error.code ?? '')) throw error
    toast('手机上没有能打开这个文件的应用')
  })
}

/** Opens a document in another app on the phone, or in a new browser tab. Throws an error if the download fails. */
export async function openDocument(url: string) {
  if (isNative) return openDocumentOnPhone(url)
  return withMock('document', url, () => void window.open(url, '_blank', 'noopener'))
}

/**
 * Downloads an app update and opens the phone's installer. Returns status 200, or 0 if the download has failed. Throws
 * an error if the phone refuses to open the installer.
 */
export async function installPackage(url: string): Promise<{ status: number }> {
  if (!isNative) return withMock('install', url, () => ({ status: 200 }))
  const path = await downloadToPhone(url, 'update.apk').catch(console.info)
  if (!path) return { status: 0 }
  await openSavedFile(path, 'application/vnd.android.package-archive')
  return { status: 200 }
}
