import { getApiBaseUrl } from '@/api/request'
import { imageCompressionQuery } from '@/common/imageCompressionQuery'
import { previewPictures } from '@/platform/preview'
import { store } from '@/store'

/** An uploaded file as records keep it: its address without the image host, such as "/shop/1.jpg". */
export type StoredImagePath = string
/** Several stored paths in one field, joined with "|". */
export type ImagePathList = string

/**
 * The full address of a picture or video. Mode 3 is for pictures that the API server makes itself
 * (codes, emoji); `quality` 0 leaves out the image host's compression, as videos need it.
 *
 * There is none until the image host is known, or the app itself would be asked for the picture. The server knows its own
 * pictures by their paths, too, so in a request that doesn't matter: `$showImg(path) || path`.
 */
export function $showImg(path?: string | null, mode = 0, quality: boolean | 0 | 1 = 1): string {
  if (!path || typeof path !== 'string') return ''
  if (mode === 3) return getApiBaseUrl() + path
  if (!path.startsWith('/')) return path
  if (path.includes('/static')) return store.staticPath + path
  return store.httpImg && store.httpImg + path + (quality ? imageCompressionQuery : '')
}

/** Shows one picture over the whole screen, as sharp as it was stored. */
export const $preview = (path?: string | null) => (path ? previewPictures([$showImg(path, 0, 0)]) : undefined)

/** What a record keeps of an upload's address: the part behind the host's name. */
export const toStoredPath = (address: string): StoredImagePath =>
  address.replace(/^https?:\/\//, '').replace(/^[^/]*/, '')

export const splitImages = (list?: ImagePathList | null): StoredImagePath[] =>
  typeof list === 'string' ? list.split('|').filter(Boolean) : []
