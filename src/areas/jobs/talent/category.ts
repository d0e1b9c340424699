import { api } from '@/api'
import { useAsyncData, type LoadOptions } from '@/components/show/useAsyncData'
import { useSetTitle } from '@/runtime'

/** One category with what belongs to it, for a page that is called like it. */
export function useCategory(id?: string, options?: LoadOptions) {
  const setTitle = useSetTitle()
  return useAsyncData(async () => {
    const reply = await api.talent.getClassifyDetail({ id })
    const title = reply.code === 1 && reply.data?.classify?.title
    if (title) setTitle(title)
    return reply
  }, options)
}
