import { choosePicturesAsDataUrls } from '@/actions/upload'
import { showActionSheet } from '@/common/showActionSheet'
import { confirmPermission } from './confirmPermission'

/**
 * One picture from camera or album, as text for a request. The words say what it is for: `choosePicture('头像')`.
 * Nothing when the user changes his mind.
 */
export async function askForPicture(of: string) {
  const which = await showActionSheet(['拍摄', '相册图片'])
  if (which === undefined) return undefined
  const may = which ? confirmPermission('album', `获取相册上传${of}`) : confirmPermission('camera', `拍照上传${of}`)
  return (await may) ? (await choosePicturesAsDataUrls({ type: which ? 2 : 1 }))[0] : undefined
}
