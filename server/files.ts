import { randomUUID } from 'node:crypto'
import { keepAcrossReloads } from './tables.ts'

interface StoredFile {
  type: string
  bytes: ArrayBuffer
}

const files = keepAcrossReloads('files', () => new Map<string, StoredFile>())
/** Expiry times of the upload tokens, in milliseconds. */
const tokenExpiryTimes = keepAcrossReloads('uploadCredentials', () => new Map<string, number>())

const oneHour = 3600 * 1000
const maxFileSize = 100 * 1024 * 1024

/** Types of files that users may upload. HTML and SVG files aren't allowed, because they can contain scripts. */
const allowedTypes =
  /^(image\/(png|jpeg|gif|webp|avif|heic|bmp)|video\/(mp4|webm|quicktime)|audio\/(mpeg|mp4|aac|webm|ogg|wav|x-m4a|amr)|application\/(pdf|msword|vnd\.(ms-excel|openxmlformats-officedocument)[\w.-]*)|text\/plain)$/

/** Returns a token that allows uploads for one hour. */
export function createUploadToken(): string {
  const token = randomUUID()
  tokenExpiryTimes.set(token, Date.now() + oneHour)
  return token
}

const createErrorResponse = (status: number, error: string) => Response.json({ error }, { status })

/** Stores an uploaded file. The request contains a form with `token`, `key` and `file`. */
export async function handleUpload(request: Request): Promise<Response> {
  if (request.method !== 'POST') return createErrorResponse(405, 'POST only')
  if (Number(request.headers.get('content-length')) > maxFileSize) return createErrorResponse(413, 'file too large')
  const form = await request.formData().catch(() => undefined)
  const file = form?.get('file')
  if (!(file instanceof Blob)) return createErrorResponse(400, 'no file')
  const tokenExpiryTime = tokenExpiryTimes.get(String(form?.get('token'))) ?? 0
  if (tokenExpiryTime < Date.now()) return createErrorResponse(401, 'bad token')
  const key = String(form?.get('key') ?? '')
  const isStored = storeFile(key, file.type, await file.arrayBuffer())
  return isStored ? Response.json({ key }) : createErrorResponse(400, 'key or file type not allowed')
}

/** Stores a file. Returns false if the key is taken, or if the key, file type or size isn't allowed. */
export function storeFile(key: string, contentType: string, bytes: ArrayBuffer): boolean {
  const [type = ''] = contentType.split(';')
  const isAllowedFile = allowedTypes.test(type) && bytes.byteLength <= maxFileSize
  const isValidKey = /^[\w-]+([./][\w-]+)*$/.test(key)
  const isKeyTaken = files.has(key)
  if (!isAllowedFile || !isValidKey || isKeyTaken) return false
  files.set(key, { type, bytes })
  return true
}

/** Stores a picture that was sent as a data URL. Returns its path, or undefined if the picture is invalid. */
export function storePictureFromDataUrl(dataUrl: unknown, folder: string) {
  const match = /^data:(image\/[\w.+-]+);base64,(.+)$/s.exec(String(dataUrl))
  if (!match) return undefined
  const [, type, base64] = match
  const bytes = Uint8Array.from(Buffer.from(base64!, 'base64'))
  if (!bytes.length) return undefined
  const key = `${folder}/${randomUUID()}`
  return storeFile(key, type!, bytes.buffer) ? `/${key}` : undefined
}

/**
 * Returns the path of a picture from a submitted form, or undefined if there is no valid picture. The app sends new
 * pictures as data URLs, which are stored first. It sends unchanged pictures as the URLs that it loaded them from.
 */
export function storePictureIfNew(picture: unknown, folder: string) {
  const url = String(picture ?? '')
  if (url.startsWith('data:')) return storePictureFromDataUrl(url, folder)
  // Remove the host and the query: "https://example.com/img/face/1?size=2" becomes "/face/1".
  const path = url.replace(/^https?:\/\/[^/]+\/img|\?.*$/g, '')
  return path || undefined
}

/** Returns a response with a stored file, or undefined if there is no file with this key. */
export function serveStoredFile(key: string): Response | undefined {
  const file = files.get(key)
  if (!file) return undefined
  return new Response(file.bytes, {
    headers: {
      'content-type': file.type,
      // Users have uploaded these files, so don't let browsers run scripts in them.
      'x-content-type-options': 'nosniff',
      'content-security-policy': "default-src 'none'; sandbox",
    },
  })
}
