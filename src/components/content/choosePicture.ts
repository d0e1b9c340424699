import { pictureTexts } from '@/actions/upload'
import { askWhich } from '@/common/askWhich'
import { explainFirst } from './explainFirst'

/**
 * One picture from camera or album, as text for a request. The words say what it is for: `choosePicture('头像')`.
 * Nothing when the user changes his mind.
 */
export async function choosePicture(of: string) {
  const which = await askWhich(['拍摄', '相册图片'])
  if (which === undefined) return undefined
  const may = which ? explainFirst('album', `获取相册上传${of}`) : explainFirst('camera', `拍照上传${of}`)
  return (await may) ? (await pictureTexts({ type: which ? 2 : 1 }))[0] : undefined
}
