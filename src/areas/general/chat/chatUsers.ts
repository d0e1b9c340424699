import { $MdrPhone } from '@/common/masks'
import type { UserRecord } from '@/records/user'
import { push } from '@/runtime'

/** Returns a user's nickname, or the masked phone number if the user has no nickname. */
export const getDisplayName = (user?: UserRecord) => user?.user_nickname || $MdrPhone(user?.mobile)

export const getAvatarPath = (user?: UserRecord) => user?.image || '/default_img.png'

export function openChatRoom(peer?: UserRecord) {
  return push('pages/infomation/HM-chat', { toUid: peer?.id, title: getDisplayName(peer) })
}
