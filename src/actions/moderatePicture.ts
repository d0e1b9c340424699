import { api, withErrorToast } from '@/api'
import { $showImg, type StoredImagePath } from './images'

/**
 * Asks the server whether a picture may be shown to other users. Returns the picture's path, or false if the server
 * rejects the picture. Use this function as the `beforeAdd` option of a picture field:
 *
 *     { name: 'love_topimg', kind: 'picture', beforeAdd: moderatePicture }
 */
export async function moderatePicture(path: StoredImagePath) {
  // The URL is empty until the image host is known. The server also accepts a path.
  const imgUrl = $showImg(path) || path
  const approval = await withErrorToast(() => api.love.checkImg({ imgUrl }))
  return approval ? path : false
}
