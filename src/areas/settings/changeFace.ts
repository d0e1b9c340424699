/*
 * Goes through the choice of source, the explanation and the picture, and stops without a change
 * if one of them yields nothing. The store changes only after the server has answered with code 1.
 */
import { pictureTexts } from '@/actions/upload'
import { api } from '@/api'
import { askWhich } from '@/common/askWhich'
import { $Loading, toast } from '@/common/feedback'
import { explainFirst } from '@/components/content/explainFirst'
import { store } from '@/store'

/** The user takes or chooses another picture of himself. */
export async function changeFace() {
  const which = await askWhich(['拍摄', '相册图片'])
  if (which === undefined) return
  // `which` is the index in the list above: 0 is the camera, 1 the album.
  const may = which ? explainFirst('album', '获取相册上传头像') : explainFirst('camera', '拍照上传头像')
  if (!(await may)) return
  const [image] = await pictureTexts({ type: which ? 2 : 1 })
  if (!image) return
  $Loading(true)
  try {
    const { code } = await api.user.editInfo({ image })
    if (code === 1) store.userInfo.image = image
    else toast('修改失败')
  } finally {
    $Loading(false)
  }
}
