import { choosePicturesAsDataUrls } from '@/actions/upload'
import { showActionSheet } from '@/common/showActionSheet'
import { confirmPermission } from './confirmPermission'

/**
 * Lets the user take a photo or choose a picture from the album. Returns the picture as a data URL, or undefined if the
 * user cancels. `purpose` appears in the dialog that explains the permission: `takeOrChoosePicture('头像')`.
 */
export async function takeOrChoosePicture(purpose: string) {
  const sourceIndex = await showActionSheet(['拍摄', '相册图片'])
  if (sourceIndex === undefined) return undefined
  const isFromAlbum = sourceIndex === 1
  const isConfirmed = isFromAlbum
    ? await confirmPermission('album', `获取相册上传${purpose}`)
    : await confirmPermission('camera', `拍照上传${purpose}`)
  if (!isConfirmed) return undefined
  // Type 1 opens the camera, type 2 the album.
  const [picture] = await choosePicturesAsDataUrls({ type: isFromAlbum ? 2 : 1 })
  return picture
}
