import { api, withErrorToast } from '@/api'
import { $showImg, type StoredImagePath } from './images'

/**
 * Asks the server whether a picture may be shown to other users. Returns the picture's path, or false if the server
 * rejects it. Picture fields take this function as an option:
 *
 *     { name: 'love_topimg', kind: 'picture', beforeAdd: moderatePicture }
 */
export async function moderatePicture(path: StoredImagePath) {
  const imgUrl = $showImg(path) || path
  const approval = await withErrorToast(() => api.love.checkImg({ imgUrl }))
  return approval ? path : false
}
