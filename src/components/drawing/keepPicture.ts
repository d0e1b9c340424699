import { toast, toastDone } from '@/common/feedback'
import { explainFirst } from '@/components/content/explainFirst'
import { savePicture } from '@/platform/camera'

/**
 * Puts a picture, or the one at an address, into the phone's album and says how it went:
 *
 *     <ActionButton wide @click="keepPicture(poster)">保存图片</ActionButton>
 */
export async function keepPicture(
  picture?: Blob | string,
  why = '保存图片到相册,方便分享',
  { done = '保存成功', failed = '保存失败' } = {},
) {
  if (picture && !(await explainFirst('album', why))) return
  const isSaved = picture ? await savePicture(picture) : false
  if (isSaved) toastDone(done)
  else if (isSaved === false) toast(failed)
}
