import { reactive } from 'vue'
import { userKnown } from '@/actions/user'
import { common, found, type Reply } from '@/api'
import { listOf } from '@/common/given'
import { same, type Numeric } from '@/common/same'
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
  await userKnown()
  const uid = store.userInfo.id
  const reply = uid ? await common.getAsNobody('/api/UserNew/getNewsType', { uid }) : found([])
  const own = listOf<{ uid?: Numeric; list?: unknown }>(reply.data).find((entry) => same(entry.uid, uid))
  const types = listOf<NoticeTypeRow>(own?.list).map((type) => ({ ...type, badge: Number(type.badge) || 0 }))
  // Those that are opened lose their mark.
  return { ...reply, data: reactive(types) }
}
