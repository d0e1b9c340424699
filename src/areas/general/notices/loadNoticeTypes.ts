import { reactive } from 'vue'
import { waitForUser } from '@/actions/user'
import { common, toSuccessReply, type Reply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { store } from '@/store'

/** A type of notice, such as order or payment notices. */
export interface NoticeTypeRow {
  uid?: number
  id?: number
  title?: string
  time?: string
  /** Title of the latest notice of this type. */
  content?: string
  headerimg?: string
  /** Number of unread notices. */
  badge?: number
}

/** Loads the types of notices, each with the latest notice. Returns an empty list for guests. */
export async function loadNoticeTypes(): Promise<Reply<NoticeTypeRow[]>> {
  await waitForUser()
  const uid = store.userInfo.id
  const reply = uid ? await common.getWithoutToken('/api/UserNew/getNewsType', { uid }) : toSuccessReply([])
  // The reply contains one list per user.
  const userLists = arrayOrEmpty<{ uid?: Numeric; list?: unknown }>(reply.data)
  const userList = userLists.find((entry) => isSameNumber(entry.uid, uid))
  const types = arrayOrEmpty<NoticeTypeRow>(userList?.list).map((type) => ({ ...type, badge: Number(type.badge) || 0 }))
  // The page resets the `badge` of a type when the user opens it, so the rows must be reactive.
  return { ...reply, data: reactive(types) }
}
