import { common, type Reply } from '@/api'
import { $navTo } from '@/actions/navigate'
import { waitForUser } from '@/actions/user'
import { openInBrowser } from '@/platform/app'
import { store } from '@/store'

/** One notice to the user. */
export interface NoticeRow {
  id?: number
  title?: string
  create_time?: string
  img?: string
  desc?: string
  /** What `url` is: 1 nothing, the notice is read here; 2 a page of the app; else an outside address. */
  url_type?: number
  url?: string
  /** HTML. */
  content?: string
}

/** Notices of one type, 15 a page. */
export async function getNotices(type: string | undefined, page: number) {
  await waitForUser()
  const fields = { uid: store.userInfo.id, id: type, page }
  return (await common.getWithoutToken('/api/UserNew/getNewsList', fields)) as Reply<NoticeRow[]>
}

/** Opens where a notice leads. Notices that are read here lead nowhere. */
export function openNotice({ url_type, url = '' }: NoticeRow) {
  if (!url || Number(url_type) === 1) return
  if (Number(url_type) === 2) $navTo(url.replace(/^\/?/, '/'))
  else void openInBrowser(/^https?:\/\//i.test(url) ? url : `http://${url}`)
}
