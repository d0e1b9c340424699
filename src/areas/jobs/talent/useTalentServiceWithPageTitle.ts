import { api } from '@/api'
import { useAsyncData, type LoadOptions } from '@/components/show/useAsyncData'
import { useSetTitle } from '@/runtime'

/** Loads a talent portal service with its sub-services, and shows the name of the service as the page title. */
export function useTalentServiceWithPageTitle(id?: string, options?: LoadOptions) {
  const setTitle = useSetTitle()
  return useAsyncData(async () => {
    const reply = await api.talent.getClassifyDetail({ id })
    const isSuccess = reply.code === 1
    const serviceName = reply.data?.classify?.title
    if (isSuccess && serviceName) setTitle(serviceName)
    return reply
  }, options)
}
