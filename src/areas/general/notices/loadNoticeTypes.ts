import { reactive } from 'vue'
import { waitForUser } from '@/actions/user'
import { common, toSuccessReply, type Reply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { store } from '@/store'

/** A type of notice, such as order notices or payment notices. */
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

/** Loads the notice types, each with its latest notice and unread count. Guests get an empty list. */
export async function loadNoticeTypes(): Promise<Reply<NoticeTypeRow[]>> {
  await waitForUser()
  // Check `login` as well, because the store keeps the user's data after the login has expired.
  const uid = store.login ? store.userInfo.id : undefined
  const reply = uid ? await common.getWithoutToken('/api/UserNew/getNewsType', { uid }) : toSuccessReply([])
  // The reply contains one list per user.
  const userLists = arrayOrEmpty<{ uid?: Numeric; list?: unknown }>(reply.data)
  const userList = userLists.find((entry) => isSameNumber(entry.uid, uid))
  const rows = arrayOrEmpty<NoticeTypeRow>(userList?.list)
  const types = rows.map((type) => ({ ...type, badge: Number(type.badge) || 0 }))
  // The rows must be reactive, because the page sets `badge` (the unread count) to 0 when the user opens a notice type.
  return { ...reply, data: reactive(types) }
}
