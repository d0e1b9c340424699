import { reactive } from 'vue'
import { waitForUser } from '@/actions/user'
import { common, toSuccessReply, type Reply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { store } from '@/store'

/** A kind of notice, with the latest of them. */
export interface NoticeTypeRow {
  uid?: number
  id?: number
  title?: string
  time?: string
  content?: string
  headerimg?: string
  /** Unread notices. */
  badge?: number
}

/** The answer lists the kinds of notices by user. */
export async function getNoticeTypes(): Promise<Reply<NoticeTypeRow[]>> {
  await waitForUser()
  const uid = store.userInfo.id
  const reply = uid ? await common.getWithoutToken('/api/UserNew/getNewsType', { uid }) : toSuccessReply([])
  const own = arrayOrEmpty<{ uid?: Numeric; list?: unknown }>(reply.data).find((entry) => isSameNumber(entry.uid, uid))
  const types = arrayOrEmpty<NoticeTypeRow>(own?.list).map((type) => ({ ...type, badge: Number(type.badge) || 0 }))
  // Those that are opened lose their mark.
  return { ...reply, data: reactive(types) }
}
