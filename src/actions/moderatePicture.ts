import { api, withErrorToast } from '@/api'
import { $showImg, type StoredImagePath } from './images'

/**
 * Lets the platform look at a picture that others will see, and gives it back if it may be shown. For fields of pictures:
 *
 *     { name: 'love_topimg', kind: 'picture', admit: moderatePicture }
 */
export const moderatePicture = async (path: StoredImagePath) =>
  (await withErrorToast(() => api.love.checkImg({ imgUrl: $showImg(path) || path }))) && path
