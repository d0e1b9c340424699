import type { Reply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { BeefLabel } from '../meatOrder'
import type { ListPage } from './replies'

const pageSize = 10

/** Loads the first page of the beef labels that are already bound. Call `openPage` to load another page. */
export function useBoundLabels(loadPage: (pageNumber: number) => Promise<Reply<ListPage<BeefLabel> | null>>) {
  let requestedPage = 1
  const labels = useAsyncData(
    async () => {
      const page = requestedPage
      const reply = await loadPage(page)
      const count = Number(reply.data?.count) || 0
      const pageCount = Math.ceil(count / pageSize)
      return { ...reply, data: { page, count, pageCount, rows: arrayOrEmpty(reply.data?.list) } }
    },
    { reloadOnShow: true, optional: true },
  )
  async function openPage(pageNumber: number) {
    requestedPage = pageNumber
    await labels.reload()
    // After a failed request, the previous page is still visible, so later reloads must request that page.
    requestedPage = labels.data?.page ?? 1
  }
  return { labels, openPage }
}
