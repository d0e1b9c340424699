import { common, type Reply } from '@/api'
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
export async function getNoticeTypes(): Promise<NoticeTypeRow[]> {
  const uid = store.userInfo.id
  const { data } = (await common.get('/api/UserNew/getNewsType', { uid })) as Reply<
    ({ uid?: number; list?: NoticeTypeRow[] | null } | null)[] | null
  >
  if (!Array.isArray(data)) return []
  const own = data.find((entry) => Number(entry?.uid) === Number(uid))
  return Array.isArray(own?.list)
    ? own.list.filter(Boolean).map((type) => ({ ...type, badge: Number(type.badge) || 0 }))
    : []
}
