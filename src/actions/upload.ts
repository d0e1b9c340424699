import { reactive } from 'vue'
import { api, withErrorToast, AbortedError } from '@/api'
import { createRandomId } from '@/common/createRandomId'
import { settings } from '@/common/settings'
import { toDataUrl, choosePictures, chooseVideo, getVideoDuration } from '@/platform/camera'
import { createUploadRequest } from '@/platform/files'
import { toJpeg } from '@/platform/shrinkPicture'
import { toast } from '@/common/feedback'
import { withLoading } from '@/common/withLoading'
import { isNative } from '@/platform/native'
import { stack } from '@/runtime/stack'

/** Bytes uploaded so far and total bytes, summed over all files. */
interface Progress {
  sent: number
  total: number
}

interface UploadOptions {
  /** Show the loading indicator until all files are uploaded. */
  load?: boolean
  onEachUpdate?: (file: { url: string }) => void
  onProgressUpdate?: (progress: Progress) => void
}

/** For each running upload, the id of the page that started it. A page with several uploads appears several times. */
const pageIdsOfRunningUploads = reactive<(string | undefined)[]>([])

/** Returns how many uploads of a page are still running. The page's form can't be submitted until they are complete. */
export const countRunningUploads = (pageId = stack.top?.id) =>
  pageIdsOfRunningUploads.filter((id) => id === pageId).length

/** Counts a new upload as running. Call the returned function once the upload has ended. */
export function trackUpload(pageId = stack.top?.id) {
  pageIdsOfRunningUploads.push(pageId)
  return function stopTracking() {
    pageIdsOfRunningUploads.splice(pageIdsOfRunningUploads.indexOf(pageId), 1)
  }
}

const extensionsBySubtype: Record<string, string> = { jpeg: 'jpg', quicktime: 'mov', mpeg: 'mp3' }

/** Creates a unique path for a file, such as "app/….jpg". The extension depends on the media type. */
function createUploadPath(file: Blob) {
  // Take the part of the media type after the slash, without an "x-" prefix: "msvideo" from "video/x-msvideo".
  const subtype = /\/(?:x-)?(\w+)/.exec(file.type)?.[1] ?? 'bin'
  const extension = extensionsBySubtype[subtype] ?? subtype
  return `app/${createRandomId()}.${extension}`
}

/**
 * Whether a photo contains EXIF data, such as the place where the photo was taken. Other users could read this data,
 * because they can download uploaded pictures.
 */
async function hasExifData(picture: Blob) {
  const content = await new Response(picture).text()
  // JPEG, PNG and WebP files spell the name differently.
  return /Exif|eXIf|EXIF/.test(content)
}

/** iPhones can't draw larger pictures. */
const maxPixels = 16_000_000

/** Returns the factor by which to shrink a picture so that its longer side is at most `maxSideLength` px long. */
function getPictureScale({ width, height }: ImageBitmap, maxSideLength: number) {
  // A very long picture, such as a screenshot of a whole chat, would become too narrow to read. Limit its shorter side
  // to half of `maxSideLength` instead.
  const limitedSide = Math.min(Math.max(width, height), 2 * Math.min(width, height))
  return Math.min(1, maxSideLength / limitedSide, Math.sqrt(maxPixels / (width * height)))
}

/**
 * Shrinks large pictures, because uploads are slow in rural areas. Also converts photos with EXIF data, which removes
 * this data. Returns small pictures and other files unchanged.
 */
async function shrinkPicture(file: Blob, { maxSideLength = 2000, maxBytes = 500_000 } = {}): Promise<Blob> {
  const isPicture = /^image\/(jpeg|png|webp)$/.test(file.type)
  if (!isPicture) return file
  const mustRemoveExifData = await hasExifData(file)
  if (file.size < maxBytes && !mustRemoveExifData) return file
  try {
    const picture = await createImageBitmap(file)
    const jpegQuality = 0.85
    const convertedFile = await toJpeg(picture, getPictureScale(picture, maxSideLength), jpegQuality)
    return mustRemoveExifData || convertedFile.size < file.size ? convertedFile : file
  } catch {
    // The browser can't read the picture, so upload it as it is.
    return file
  }
}

/** Upload speed on a poor network, in bytes per second. */
const minUploadSpeed = 50_000

/**
 * Uploads a file to the object storage and returns its URL. Gives up if there is no progress for too long. Doesn't use
 * `fetch`, which can't report the progress of an upload.
 */
function uploadFile(file: Blob, token: string, onProgress: (sentBytes: number) => void) {
  const form = new FormData()
  const requestedKey = createUploadPath(file)
  form.append('token', token)
  form.append('key', requestedKey)
  form.append('file', file, requestedKey.split('/').pop())
  let timer = 0
  return new Promise<string>((resolve, reject) => {
    const request = createUploadRequest(file)
    const restartTimeout = (ms: number) => {
      clearTimeout(timer)
      timer = window.setTimeout(() => {
        reject(new AbortedError('upload'))
        request.abort()
      }, ms)
    }
    request.open('POST', settings.uploadAddress)
    request.upload.onprogress = ({ loaded }) => {
      restartTimeout(settings.requestTimeout)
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
    // Some phones report no progress until the upload is complete, so allow enough time for a poor network.
    const maxUploadTime = isNative ? (file.size / minUploadSpeed) * 1000 : 0
    restartTimeout(settings.requestTimeout + maxUploadTime)
    request.send(form)
  }).finally(() => clearTimeout(timer))
}

/**
 * Uploads files one after the other and returns the URLs of the successful uploads. Throws an `AbortedError` if there
 * are no files or if all uploads fail. This error ends the calling function without another error message.
 */
const uploadFiles = (files: Blob[], options: UploadOptions) =>
  withLoading(uploadFilesOneByOne(files, options), options.load ? '上传中' : false)

async function uploadFilesOneByOne(files: Blob[], { onEachUpdate, onProgressUpdate }: UploadOptions) {
  if (!files.length) throw new AbortedError('nothing chosen')
  const stopTracking = trackUpload()
  // Show 0% right away, because some phones don't report any progress until a file is complete.
  onProgressUpdate?.({ sent: 0, total: getTotalFileSize(files) })
  try {
    const credential = await withErrorToast(() => api.user.QiniuGetToken())
    if (!credential) throw new AbortedError('no credential')
    const shrunkFiles = await Promise.all(files.map((file) => shrinkPicture(file)))
    const total = getTotalFileSize(shrunkFiles)
    const urls: string[] = []
    let finishedBytes = 0
    let consecutiveFailures = 0
    for (const file of shrunkFiles) {
      const reportProgress = (sentBytes: number) => onProgressUpdate?.({ sent: finishedBytes + sentBytes, total })
      const url = await uploadFile(file, credential.data.token, reportProgress).catch(() => '')
      finishedBytes += file.size
      onProgressUpdate?.({ sent: finishedBytes, total })
      if (url) {
        consecutiveFailures = 0
        onEachUpdate?.({ url })
        urls.push(url)
      } else {
        consecutiveFailures++
        // Two failures in a row mean that there is probably no network. Don't wait for each remaining file to time out.
        if (consecutiveFailures === 2) break
      }
    }
    const failedCount = shrunkFiles.length - urls.length
    if (failedCount) toast(urls.length ? `${failedCount}个文件上传失败，请重试` : '上传失败，请重试')
    if (!urls.length) throw new AbortedError('upload')
    return urls
  } finally {
    stopTracking()
  }
}

const getTotalFileSize = (files: Blob[]) => files.reduce((sum, { size }) => sum + size, 0)

/** Source of a picture or video: 1 is the camera, 2 is the album. */
export type SourceType = 1 | 2

/** Converts a source type to "camera" or "album". Returns undefined if the user may choose between them. */
function toMediaSource(type?: SourceType) {
  if (!type) return undefined
  return type === 1 ? 'camera' : 'album'
}

interface VideoUpload extends UploadOptions {
  /** In seconds. */
  maxDuration?: number
  type?: SourceType
}

/**
 * Lets the user choose pictures and returns them as data URLs, for requests that contain the picture data. Shrinks the
 * pictures to keep these requests small.
 */
export async function choosePicturesAsDataUrls({ count = 1, type }: { count?: number; type?: SourceType } = {}) {
  const files = await choosePictures({ count, source: toMediaSource(type) })
  const toSmallDataUrl = async (file: Blob) => {
    const smallFile = await shrinkPicture(file, { maxSideLength: 1200, maxBytes: 200_000 })
    return toDataUrl(smallFile)
  }
  return Promise.all(files.slice(0, count).map(toSmallDataUrl))
}

/**
 * Uploads files that the user chooses. Each method returns the URLs in the order in which the user has chosen the
 * files. Before saving a URL, shorten it to its path with `toStoredPath`. In forms, use `PictureUploader` instead.
 *
 *     const [url] = await $Qiniu.qnImgUpload({ count: 1, load: true })
 *     form.image = toStoredPath(url!)
 */
export const $Qiniu = {
  /** Uploads pictures. Without a `type`, the user can choose between the camera and the album. */
  async qnImgUpload({ count = 1, type, ...options }: UploadOptions & { count?: number; type?: SourceType } = {}) {
    const files = await choosePictures({ count, source: toMediaSource(type) })
    return uploadFiles(files.slice(0, count), options)
  },

  /** Uploads a video. Without a `type`, the user can choose between the camera and the album. */
  async qnVideoUpload({ maxDuration = 60, type, ...options }: VideoUpload = {}) {
    const video = await chooseVideo({ seconds: maxDuration, source: toMediaSource(type) })
    if (!video) return uploadFiles([], options)
    // Allow one extra second, because phones stop recording a little late.
    const duration = (await getVideoDuration(video)) ?? 0
    if (duration > maxDuration + 1) {
      toast(`视频最长${maxDuration}秒`)
      throw new AbortedError('too long')
    }
    return uploadFiles([video], options)
  },

  /** Uploads existing files, such as a voice recording. */
  async qnFileUpload({ files, ...options }: UploadOptions & { files: (Blob | { path: string })[] }) {
    const toBlob = (file: Blob | { path: string }) =>
      'path' in file ? fetch(file.path).then((response) => response.blob()) : file
    return uploadFiles(await Promise.all(files.map(toBlob)), options)
  },
}
