import { toast, toastSuccess } from '@/common/feedback'
import { confirmPermission } from '@/components/content/confirmPermission'
import { savePicture } from '@/platform/camera'

interface SaveMessages {
  /** Message after the picture has been saved. */
  successMessage?: string
  /** Message if the picture is missing or can't be saved. */
  errorMessage?: string
}

const defaultReason = '保存图片到相册，方便分享'

/**
 * Saves a picture to the phone's album and tells the user whether it worked. Accepts a file or a URL. `reason` explains
 * why the app needs access to the album:
 *
 *     <ActionButton wide @click="saveToAlbum(poster)">保存图片</ActionButton>
 */
export async function saveToAlbum(picture?: Blob | string, reason = defaultReason, messages: SaveMessages = {}) {
  const { successMessage = '保存成功', errorMessage = '保存失败' } = messages
  if (!picture) {
    toast(errorMessage)
    return
  }
  if (!(await confirmPermission('album', reason))) return
  const isSaved = await savePicture(picture)
  // In WeChat's browser, users save the picture themselves, so the app doesn't know the result.
  if (isSaved === undefined) return
  if (isSaved) toastSuccess(successMessage)
  else toast(errorMessage)
}
