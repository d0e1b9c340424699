import { api } from '@/api'
import { toText } from '@/common/coerce'
import { useAsyncData } from '@/components/show/useAsyncData'
import { usePageQuery } from '@/runtime'
import { useCommunity } from './community'

/** The community that an article belongs to. Whoever hasn't chosen one reads in the operator's own. */
export function useHeadCommunity() {
  const community = useCommunity()
  return useAsyncData(() => api.owner.getListDetail({ small_area_id: community() || 4 }), {
    ignoreCode: true,
    errorMessage: '',
    reloadOnShow: true,
    optional: true,
  })
}

/** A discussion or an activity, with what people say of it. */
export function usePost() {
  const { id } = usePageQuery()
  return useAsyncData(
    async () => {
      const reply = await api.owner.getDistxtDetail({ id })
      return { ...reply, data: reply.data?.distxt && { ...reply.data, distxt: reply.data.distxt } }
    },
    { ignoreCode: true, errorMessage: '', reloadOnShow: true },
  )
}

export const dayOf = (time: string | undefined) => toText(time).split(' ')[0]
