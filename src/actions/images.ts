import { getApiBaseUrl } from '@/api/request'
import { imageCompressionQuery } from '@/common/imageCompressionQuery'
import { previewPictures } from '@/platform/preview'
import { store } from '@/store'

/** Path of an uploaded file as the server stores it, without the image host: "/shop/1.jpg". */
export type StoredImagePath = string
/** Paths of several uploaded files in one field, separated by "|". */
export type ImagePathList = string

/**
 * Returns the full URL of a picture or video. Pass mode 3 for pictures from the API server, such as QR codes and emoji.
 * Pass quality 0 for videos, which turns off the image host's compression.
 *
 * Returns '' until the image host is known, because a path without a host would be loaded from the app itself. In
 * request parameters, use `$showImg(path) || path`, since the server accepts both URLs and paths.
 */
export function $showImg(path?: string | null, mode = 0, quality: boolean | 0 | 1 = 1): string {
  if (!path || typeof path !== 'string') return ''
  if (mode === 3) return getApiBaseUrl() + path
  if (!path.startsWith('/')) return path
  if (path.includes('/static')) return store.staticPath + path
  if (!store.httpImg) return ''
  return store.httpImg + path + (quality ? imageCompressionQuery : '')
}

/** Shows a picture in full screen and without compression. */
export function $preview(path?: string | null) {
  if (!path) return undefined
  const uncompressedUrl = $showImg(path, 0, 0)
  return previewPictures([uncompressedUrl])
}

/** Removes the scheme and host from an uploaded file's URL, because the server stores only the path. */
export function toStoredPath(url: string): StoredImagePath {
  const hostAndPath = url.replace(/^https?:\/\//, '')
  return hostAndPath.replace(/^[^/]*/, '')
}

/** Splits a field that contains several picture paths. Returns an empty array if the field is missing or isn't text. */
export const splitImagePaths = (paths?: ImagePathList | null): StoredImagePath[] =>
  typeof paths === 'string' ? paths.split('|').filter(Boolean) : []
