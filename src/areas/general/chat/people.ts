import { $MdrPhone } from '@/common/masks'
import type { UserRecord } from '@/records/user'
import { push } from '@/runtime'

/** What people call somebody; of those who gave no name, part of the phone number. */
export const nameOf = (user?: UserRecord) => user?.user_nickname || $MdrPhone(user?.mobile)

export const faceOf = (user?: UserRecord) => user?.image || '/default_img.png'

export const openChat = (user?: UserRecord) =>
  push('pages/infomation/HM-chat', { toUid: user?.id, title: nameOf(user) })
