import { $navTo } from '@/actions/navigate'
import { waitForUser } from '@/actions/user'
import { common, type Reply } from '@/api'
import { openInBrowser } from '@/platform/app'
import { store } from '@/store'

/** Values of `url_type`. Any other value means that the notice links to a website. */
export const NoticeLinkType = { none: 1, appPage: 2 } as const

/** A notice from the platform to the user. */
export interface NoticeRow {
  id?: number
  title?: string
  create_time?: string
  img?: string
  desc?: string
  /** Type of page that the link opens, a `NoticeLinkType`. */
  url_type?: number
  url?: string
  /** Text of the notice, as HTML. */
  content?: string
}

/** Loads one page of the user's notices, with up to 15 notices of the given type. */
export async function loadNotices(typeId: string | undefined, page: number) {
  await waitForUser()
  const params = { uid: store.userInfo.id, id: typeId, page }
  return (await common.getWithoutToken('/api/UserNew/getNewsList', params)) as Reply<NoticeRow[]>
}

/** Opens the page or website that a notice links to. Does nothing if the notice has no link. */
export function openNoticeLink({ url_type, url = '' }: NoticeRow) {
  const linkType = Number(url_type)
  if (!url || linkType === NoticeLinkType.none) return
  if (linkType === NoticeLinkType.appPage) {
    const pageUrl = url.startsWith('/') ? url : `/${url}`
    $navTo(pageUrl)
  } else {
    const hasProtocol = /^https?:\/\//i.test(url)
    void openInBrowser(hasProtocol ? url : `http://${url}`)
  }
}
