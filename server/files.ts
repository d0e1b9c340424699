import { randomUUID } from 'node:crypto'
import { keepAcrossReloads } from './tables.ts'

interface StoredFile {
  type: string
  bytes: ArrayBuffer
}

const files = keepAcrossReloads('files', () => new Map<string, StoredFile>())
const credentials = keepAcrossReloads('uploadCredentials', () => new Map<string, number>())

const hour = 3600 * 1000
const largest = 100 * 1024 * 1024

/** What may be stored. A page or a drawing with scripts is neither picture nor document. */
const allowed =
  /^(image\/(png|jpeg|gif|webp|avif|heic|bmp)|video\/(mp4|webm|quicktime)|audio\/(mpeg|mp4|aac|webm|ogg|wav|x-m4a|amr)|application\/(pdf|msword|vnd\.(ms-excel|openxmlformats-officedocument)[\w.-]*)|text\/plain)$/

/** Lets its holder store files for an hour. */
export function createUploadToken(): string {
  const token = randomUUID()
  credentials.set(token, Date.now() + hour)
  return token
}

const refused = (status: number, error: string) => Response.json({ error }, { status })

/** The object store: a form with `token`, `key` and `file`. A stored file is never replaced. */
export async function upload(request: Request): Promise<Response> {
  if (request.method !== 'POST') return refused(405, 'POST only')
  if (Number(request.headers.get('content-length')) > largest) return refused(413, 'file too large')
  const form = await request.formData().catch(() => undefined)
  const file = form?.get('file')
  if (!(file instanceof Blob)) return refused(400, 'no file')
  if ((credentials.get(String(form?.get('token'))) ?? 0) < Date.now()) return refused(401, 'bad token')
  const key = String(form?.get('key') ?? '')
  return storeFile(key, file.type, await file.arrayBuffer())
    ? Response.json({ key })
    : refused(400, 'key or kind of file not allowed')
}

/** Keeps a file under its key; says whether it did. */
export function storeFile(key: string, type: string, bytes: ArrayBuffer): boolean {
  const kind = type.split(';')[0]!
  if (!/^[\w-]+([./][\w-]+)*$/.test(key) || files.has(key) || !allowed.test(kind) || bytes.byteLength > largest)
    return false
  files.set(key, { type: kind, bytes })
  return true
}

/** A picture that came as text within the request; gives back the path under which it is served. */
export function storeDataUrl(text: unknown, folder: string) {
  const [, type = '', content = ''] = /^data:(image\/[\w.+-]+);base64,(.+)$/s.exec(String(text)) ?? []
  const bytes = Uint8Array.from(Buffer.from(content, 'base64'))
  const key = `${folder}/${randomUUID()}`
  return bytes.length && storeFile(key, type, bytes.buffer) ? `/${key}` : undefined
}

/** A picture of a form that is sent again: a new one comes as text, an old one as the address under which it was shown. */
export function toPicturePath(given: unknown, folder: string) {
  const text = String(given ?? '')
  if (text.startsWith('data:')) return storeDataUrl(text, folder)
  return text.replace(/^https?:\/\/[^/]+\/img|\?.*$/g, '') || undefined
}

export function findStoredFile(key: string): Response | undefined {
  const file = files.get(key)
  if (!file) return undefined
  return new Response(file.bytes, {
    headers: {
      'content-type': file.type,
      // Whatever the bytes are, no browser takes them for a page of ours.
      'x-content-type-options': 'nosniff',
      'content-security-policy': "default-src 'none'; sandbox",
    },
  })
}
