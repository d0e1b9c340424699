import { changeUser } from '@/actions/ownRecord'
import { api, ask } from '@/api'
import { choosePicture } from '@/components/content/choosePicture'

/** The user takes or chooses another picture of himself. */
export async function changeFace() {
  const image = await choosePicture('头像')
  if (!image) return
  await ask(() => changeUser(api.user.editInfo({ image })), { loading: true, refused: '修改失败' })
}
