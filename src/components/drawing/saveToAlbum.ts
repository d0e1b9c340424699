import { toast, toastSuccess } from '@/common/feedback'
import { confirmPermission } from '@/components/content/confirmPermission'
import { savePicture } from '@/platform/camera'

/**
 * Puts a picture, or the one at an address, into the phone's album and says how it went:
 *
 *     <ActionButton wide @click="saveToAlbum(poster)">保存图片</ActionButton>
 */
export async function saveToAlbum(
  picture?: Blob | string,
  why = '保存图片到相册,方便分享',
  { done = '保存成功', failed = '保存失败' } = {},
) {
  if (picture && !(await confirmPermission('album', why))) return
  const isSaved = picture ? await savePicture(picture) : false
  if (isSaved) toastSuccess(done)
  else if (isSaved === false) toast(failed)
}
