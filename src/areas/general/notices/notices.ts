import { common, type Reply } from '@/api'
import { $navTo } from '@/actions/navigate'
import { waitForUser } from '@/actions/user'
import { openInBrowser } from '@/platform/app'
import { store } from '@/store'

/** A notice from the platform to the user. */
export interface NoticeRow {
  id?: number
  title?: string
  create_time?: string
  img?: string
  desc?: string
  /** What `url` opens: nothing (1), a page of the app (2), or a website (any other value). */
  url_type?: number
  url?: string
  /** HTML. */
  content?: string
}

/** Loads a page of notices of the given type. The server returns 15 notices per page. */
export async function loadNotices(typeId: string | undefined, page: number) {
  await waitForUser()
  const params = { uid: store.userInfo.id, id: typeId, page }
  return (await common.getWithoutToken('/api/UserNew/getNewsList', params)) as Reply<NoticeRow[]>
}

/** Opens the page or website that a notice links to. Does nothing if the notice has no link. */
export function openNoticeLink({ url_type, url = '' }: NoticeRow) {
  const linkType = Number(url_type)
  if (!url || linkType === 1) return
  if (linkType === 2) {
    const pageUrl = url.startsWith('/') ? url : `/${url}`
    $navTo(pageUrl)
  } else {
    const hasProtocol = /^https?:\/\//i.test(url)
    void openInBrowser(hasProtocol ? url : `http://${url}`)
  }
}
