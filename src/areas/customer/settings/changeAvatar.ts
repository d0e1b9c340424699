import { reloadUserAfter } from '@/actions/profile'
import { api, withErrorToast } from '@/api'
import { askForPicture } from '@/components/content/askForPicture'

/** Lets the user take a photo or choose a picture, and saves it as the user's avatar. */
export async function changeAvatar() {
  const image = await askForPicture('头像')
  if (!image) return
  await withErrorToast(() => reloadUserAfter(api.user.editInfo({ image })), { loading: true, errorMessage: '修改失败' })
}
