import { reactive } from 'vue'
import { api, withErrorToast, AbortedError } from '@/api'
import { newId } from '@/common/newId'
import { settings } from '@/common/settings'
import { toDataUrl, choosePictures, chooseVideo, getVideoDuration } from '@/platform/camera'
import { createUploadRequest } from '@/platform/files'
import { toJpeg } from '@/platform/shrinkPicture'
import { toast } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import { isNative } from '@/platform/native'
import { stack } from '@/runtime/stack'

interface Progress {
  /** Bytes, over all files of the call. */
  sent: number
  total: number
}

interface UploadOptions {
  /** Shows the loading indicator until everything is there. */
  load?: boolean
  onEachUpdate?: (file: { url: string }) => void
  onProgressUpdate?: (progress: Progress) => void
}

const running = reactive<(string | undefined)[]>([])

/** How many files of a page, usually the one on top, are on their way: `submit` sends no form without its pictures. */
export const countUploads = (page = stack.top?.id) => running.filter((one) => one === page).length

/** Counts one more, until the returned function is called. */
export function trackUpload(page = stack.top?.id) {
  running.push(page)
  return () => void running.splice(running.indexOf(page), 1)
}

const kinds: Record<string, string> = { jpeg: 'jpg', quicktime: 'mov', mpeg: 'mp3' }

function newKey(file: Blob) {
  const kind = /\/(?:x-)?(\w+)/.exec(file.type)?.[1] ?? 'bin'
  return `app/${newId()}.${kinds[kind] ?? kind}`
}

/** A phone's photos are larger than any screen shows them, and slow to send from a village. */
async function shrink(file: Blob, longestSide = 2000, enough = 500_000): Promise<Blob> {
  if (!/^image\/(jpeg|png|webp)$/.test(file.type) || file.size < enough) return file
  try {
    const picture = await createImageBitmap(file)
    const scale = Math.min(1, longestSide / Math.max(picture.width, picture.height))
    const smaller = await toJpeg(picture, scale, 0.85)
    return smaller.size < file.size ? smaller : file
  } catch {
    return file
  }
}

/** Bytes a second. The phone's own client tells nothing until a file is there, so it gets the time of a poor network. */
const slowest = 50_000

/** Sends one file to the object store, as long as it moves on. Only this kind of request tells how far it is. */
function put(file: Blob, token: string, onProgress: (sent: number) => void) {
  const form = new FormData()
  const wanted = newKey(file)
  form.append('token', token)
  form.append('key', wanted)
  form.append('file', file, wanted.split('/').pop())
  let timer = 0
  return new Promise<string>((resolve, reject) => {
    const request = createUploadRequest(file)
    const waitFor = (ms: number) => {
      clearTimeout(timer)
      timer = window.setTimeout(() => {
        reject(new AbortedError('upload'))
        request.abort()
      }, ms)
    }
    request.open('POST', settings.uploadAddress)
    request.upload.onprogress = ({ loaded }) => {
      waitFor(settings.requestTimeout)
      onProgress(Math.min(loaded, file.size))
    }
    request.onerror = () => reject(new AbortedError('upload'))
    request.onload = () => {
      try {
        const { key } = JSON.parse(request.responseText) as { key?: string }
        if (request.status !== 200 || !key) throw new Error(request.responseText)
        resolve(`${settings.imageHost}/${key}`)
      } catch (cause) {
        reject(new AbortedError('upload', { cause }))
      }
    }
    waitFor(settings.requestTimeout + (isNative ? (file.size / slowest) * 1000 : 0))
    request.send(form)
  }).finally(() => clearTimeout(timer))
}

/**
 * Stores files one after the other and gives back the addresses of those that arrived. Nothing chosen and nothing stored
 * both reject with `NoAnswer`, at which whoever waits just stops.
 */
const storeAll = (files: Blob[], options: UploadOptions) =>
  withLoading(storeEach(files, options), options.load ? '上传中' : false)

async function storeEach(files: Blob[], { onEachUpdate, onProgressUpdate }: UploadOptions) {
  if (!files.length) throw new AbortedError('nothing chosen')
  const over = trackUpload()
  // Some phones tell nothing more until a file is there.
  onProgressUpdate?.({ sent: 0, total: files.reduce((sum, { size }) => sum + size, 0) })
  try {
    const credential = await withErrorToast(() => api.user.QiniuGetToken())
    if (!credential) throw new AbortedError('no credential')
    const ready = await Promise.all(files.map((file) => shrink(file)))
    const total = ready.reduce((sum, file) => sum + file.size, 0)
    const addresses: string[] = []
    let before = 0
    let lost = 0
    for (const file of ready) {
      const tell = (sent: number) => onProgressUpdate?.({ sent: before + sent, total })
      const url = await put(file, credential.data.token, tell).catch(() => '')
      before += file.size
      onProgressUpdate?.({ sent: before, total })
      lost = url ? 0 : lost + 1
      // Then there is no network, and each of the others would take its minute.
      if (lost === 2) break
      if (!url) continue
      onEachUpdate?.({ url })
      addresses.push(url)
    }
    const missing = ready.length - addresses.length
    if (missing) toast(addresses.length ? `有${missing}个没有上传成功，请再试一次` : '没有上传成功，请再试一次')
    if (!addresses.length) throw new AbortedError('upload')
    return addresses
  } finally {
    over()
  }
}

/** 1 takes the camera, 2 the album. */
export type SourceType = 1 | 2
const sourceOf = (type?: SourceType) => type && (type === 1 ? 'camera' : 'album')

interface VideoUpload extends UploadOptions {
  maxDuration?: number
  type?: SourceType
}

/** Chooses pictures that go to the server within a request, as text, and are therefore small. */
export async function choosePicturesAsDataUrls({ count = 1, type }: { count?: number; type?: SourceType } = {}) {
  const files = (await choosePictures({ count, source: sourceOf(type) })).slice(0, count)
  return Promise.all(files.map(async (file) => toDataUrl(await shrink(file, 1200, 200_000))))
}

/**
 * Chooses files and stores them. Each call gives back the addresses in the order chosen, the image host's name
 * first; records keep `toStoredPath(address)`. Forms have `PictureUploader` for all this.
 *
 *     const [address] = await $Qiniu.qnImgUpload({ count: 1, load: true })
 *     form.image = toStoredPath(address!)
 */
export const $Qiniu = {
  /** `type` 1 takes the camera, 2 the album; without it the user chooses. */
  async qnImgUpload({ count = 1, type, ...rest }: UploadOptions & { count?: number; type?: SourceType } = {}) {
    return storeAll((await choosePictures({ count, source: sourceOf(type) })).slice(0, count), rest)
  },

  /** One video of at most `maxDuration` seconds, recorded or chosen; `type` as for pictures. */
  async qnVideoUpload({ maxDuration = 60, type, ...rest }: VideoUpload = {}) {
    const video = await chooseVideo({ seconds: maxDuration, source: sourceOf(type) })
    // Recorders stop a little late.
    if (video && ((await getVideoDuration(video)) ?? 0) > maxDuration + 1) {
      toast(`视频最长${maxDuration}秒`)
      throw new AbortedError('too long')
    }
    return storeAll(video ? [video] : [], rest)
  },

  /** Files that are there already, such as a recording. */
  async qnFileUpload({ files, ...rest }: UploadOptions & { files: (Blob | { path: string })[] }) {
    const read = (file: Blob | { path: string }) => ('path' in file ? fetch(file.path).then((it) => it.blob()) : file)
    return storeAll(await Promise.all(files.map(read)), rest)
  },
}
