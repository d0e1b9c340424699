import { saveAndReloadUser } from '@/actions/profile'
import { api, withErrorToast } from '@/api'
import { takeOrChoosePicture } from '@/components/content/takeOrChoosePicture'

/** Lets the user take a photo or choose a picture, and saves it as the user's avatar. */
export async function changeAvatar() {
  const image = await takeOrChoosePicture('头像')
  if (!image) return
  await withErrorToast(() => saveAndReloadUser(api.user.editInfo({ image })), {
    loading: true,
    errorMessage: '修改失败',
  })
}
