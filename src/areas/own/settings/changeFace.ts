import { own } from '@/actions/user'
import { api } from '@/api'
import { toast } from '@/common/feedback'
import { whileLoading } from '@/common/whileLoading'
import { choosePicture } from '@/components/content/choosePicture'
import { store } from '@/store'

/** The user takes or chooses another picture of himself. */
export async function changeFace() {
  const image = await choosePicture('头像')
  if (!image) return
  const reply = await whileLoading(own(api.user.editInfo({ image })))
  if (!reply) return
  if (reply.code === 1) store.userInfo.image = image
  else toast('修改失败')
}
