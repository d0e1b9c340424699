import { reloadUserAfter } from '@/actions/profile'
import { api, withErrorToast } from '@/api'
import { askForPicture } from '@/components/content/askForPicture'

/** Lets the user take or choose a new avatar, and saves it. */
export async function changeAvatar() {
  const image = await askForPicture('头像')
  if (!image) return
  await withErrorToast(() => reloadUserAfter(api.user.editInfo({ image })), { loading: true, errorMessage: '修改失败' })
}
