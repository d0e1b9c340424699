import { api, ask } from '@/api'
import { $showImg, type StoredImagePath } from './images'

/**
 * Lets the platform look at a picture that others will see, and gives it back if it may be shown. For fields of pictures:
 *
 *     { name: 'love_topimg', kind: 'picture', admit: passedPicture }
 */
export const passedPicture = async (path: StoredImagePath) =>
  (await ask(() => api.love.checkImg({ imgUrl: $showImg(path) || path }))) && path
