import { reactive } from 'vue'
import { api, withErrorToast, AbortedError } from '@/api'
import { createRandomId } from '@/common/createRandomId'
import { showConfirm, toast } from '@/common/feedback'
import { settings } from '@/common/settings'
import { withLoading } from '@/common/withLoading'
import { choosePictures, chooseVideo, getVideoDuration } from '@/platform/camera'
import { createUploadRequest, toDataUrl } from '@/platform/files'
import { isNative } from '@/platform/native'
import { removeVideoLocation } from '@/platform/removeVideoLocation'
import { shrinkPictureAndRemoveExif } from '@/platform/shrinkPictureAndRemoveExif'
import { createPageCheck, stack } from '@/runtime/stack'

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

/** Shrinks pictures, and removes the location from pictures and videos. */
const prepareForUpload = (file: Blob) =>
  file.type.startsWith('video/') ? removeVideoLocation(file) : shrinkPictureAndRemoveExif(file)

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
 * Uploads files and returns the URLs of the successful uploads. If an upload fails, asks the user whether to try again,
 * because a photo from the camera would otherwise be lost. Throws an `AbortedError` if there are no files or if all
 * uploads fail. This error ends the calling function without another error message.
 */
async function uploadFiles(files: Blob[], { load, onEachUpdate = () => {}, onProgressUpdate }: UploadOptions) {
  if (!files.length) throw new AbortedError('nothing chosen')
  const isStillHere = createPageCheck()
  const stopTracking = trackUpload()
  // If the user leaves while the phone is preparing the files, the loading indicator must not cover the next page.
  const getLoadingText = () => (load && isStillHere() ? '上传中' : false)
  // Show 0% right away, because some phones don't report any progress until a file is complete.
  onProgressUpdate?.({ sent: 0, total: getTotalFileSize(files) })
  try {
    const preparedFiles = await withLoading(Promise.all(files.map(prepareForUpload)), getLoadingText())
    /** The URL of each file, or an empty string until the file is uploaded. */
    const urls = files.map(() => '')
    let reportedCount = 0
    // Callers add files in the order in which `onEachUpdate` reports them. So only report a file once all earlier files
    // are uploaded.
    const reportFilesInOrder = () => {
      while (urls[reportedCount]) onEachUpdate({ url: urls[reportedCount++]! })
    }
    do {
      const uploading = uploadRemainingFiles(preparedFiles, urls, { reportFilesInOrder, onProgressUpdate })
      await withLoading(uploading, getLoadingText())
    } while (urls.includes('') && (await confirmRetry(urls, isStillHere)))

    for (const url of urls.slice(reportedCount)) if (url) onEachUpdate({ url })
    if (!urls.some(Boolean)) throw new AbortedError('upload')
    return urls.filter(Boolean)
  } finally {
    stopTracking()
  }
}

/** Uploads all files that have no URL yet, one after the other, and saves their URLs in `urls`. */
async function uploadRemainingFiles(
  files: Blob[],
  urls: string[],
  {
    reportFilesInOrder,
    onProgressUpdate,
  }: Pick<UploadOptions, 'onProgressUpdate'> & { reportFilesInOrder: () => void },
) {
  // Don't show an error message, because `confirmRetry` tells the user that the upload has failed.
  const credential = await withErrorToast(() => api.user.QiniuGetToken(), {
    errorMessage: false,
    noResponseMessage: '',
  })
  if (!credential) return
  const total = getTotalFileSize(files)
  let consecutiveFailures = 0
  for (const [index, file] of files.entries()) {
    if (urls[index]) continue
    const finishedBytes = getTotalFileSize(files.slice(0, index))
    const reportProgress = (sentBytes: number) => onProgressUpdate?.({ sent: finishedBytes + sentBytes, total })
    urls[index] = await uploadFile(file, credential.data.token, reportProgress).catch(() => '')
    reportProgress(urls[index] ? file.size : 0)
    reportFilesInOrder()
    consecutiveFailures = urls[index] ? 0 : consecutiveFailures + 1
    // Two failures in a row mean that there is probably no network. Don't wait for each remaining file to time out.
    if (consecutiveFailures === 2) return
  }
}

/**
 * Resolves to the user's answer in the dialog that offers to retry failed uploads. Undefined if the dialog isn't open.
 * Without a network, the uploads of several fields fail together, so they share one dialog.
 */
let retryAnswer: Promise<boolean> | undefined

/** Asks whether to upload the missing files again. If the user has left the page, only shows a message. */
async function confirmRetry(urls: string[], isStillHere: () => boolean) {
  if (isStillHere()) {
    const question = { content: '上传失败，是否重试？', confirmText: '重试', cancelText: '取消' }
    retryAnswer ??= showConfirm(question).finally(() => (retryAnswer = undefined))
    return retryAnswer
  }
  const failedCount = urls.filter((url) => !url).length
  toast(failedCount < urls.length ? `${failedCount}个文件上传失败，请重试` : '上传失败，请重试')
  return false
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
    const smallFile = await shrinkPictureAndRemoveExif(file, { maxSideLength: 1200, maxBytes: 200_000 })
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
