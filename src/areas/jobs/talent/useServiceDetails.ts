import { api } from '@/api'
import { useAsyncData, type LoadOptions } from '@/components/show/useAsyncData'
import { useSetTitle } from '@/runtime'

/** Loads a service together with its sub-services, and sets the page title to the name of the service. */
export function useServiceDetails(id?: string, options?: LoadOptions) {
  const setTitle = useSetTitle()
  return useAsyncData(async () => {
    const reply = await api.talent.getClassifyDetail({ id })
    const title = reply.code === 1 && reply.data?.classify?.title
    if (title) setTitle(title)
    return reply
  }, options)
}
