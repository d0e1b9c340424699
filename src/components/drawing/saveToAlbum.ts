import { toast, toastSuccess } from '@/common/feedback'
import { confirmPermission } from '@/components/content/confirmPermission'
import { savePicture } from '@/platform/camera'

interface SaveMessages {
  /** Message after the picture has been saved. */
  done?: string
  /** Message if the picture is missing or can't be saved. */
  failed?: string
}

/**
 * Saves a picture to the phone's album and tells the user whether that has worked. Accepts a file or a URL:
 *
 *     <ActionButton wide @click="saveToAlbum(poster)">保存图片</ActionButton>
 */
export async function saveToAlbum(
  picture?: Blob | string,
  permissionReason = '保存图片到相册,方便分享',
  { done = '保存成功', failed = '保存失败' }: SaveMessages = {},
) {
  if (!picture) {
    toast(failed)
    return
  }
  if (!(await confirmPermission('album', permissionReason))) return
  const isSaved = await savePicture(picture)
  // In WeChat's browser, users save the picture themselves, so the result is unknown.
  if (isSaved === undefined) return
  if (isSaved) toastSuccess(done)
  else toast(failed)
}
