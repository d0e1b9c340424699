import { choosePicturesAsDataUrls } from '@/actions/upload'
import { showActionSheet } from '@/common/showActionSheet'
import { confirmPermission } from './confirmPermission'

/**
 * Lets the user take a photo or choose a picture from the album. Returns the picture as a data URL, or undefined if the
 * user cancels. `purpose` completes the explanation of the permission: `askForPicture('头像')`.
 */
export async function askForPicture(purpose: string) {
  const sourceIndex = await showActionSheet(['拍摄', '相册图片'])
  if (sourceIndex === undefined) return undefined
  const isAlbum = sourceIndex === 1
  const isConfirmed = isAlbum
    ? await confirmPermission('album', `获取相册上传${purpose}`)
    : await confirmPermission('camera', `拍照上传${purpose}`)
  if (!isConfirmed) return undefined
  const [picture] = await choosePicturesAsDataUrls({ type: isAlbum ? 2 : 1 })
  return picture
}
