import { api } from '@/api'
import { textOf } from '@/common/given'
import { useLoaded } from '@/components/show/loaded'
import { useQuery } from '@/runtime'
import { useCommunity } from './community'

/** The community that an article belongs to. Whoever hasn't chosen one reads in the operator's own. */
export function useHeadCommunity() {
  const community = useCommunity()
  return useLoaded(() => api.owner.getListDetail({ small_area_id: community() || 4 }), {
    anyCode: true,
    refused: '',
    show: true,
    beside: true,
  })
}

/** A discussion or an activity, with what people say of it. */
export function usePost() {
  const { id } = useQuery()
  return useLoaded(
    async () => {
      const reply = await api.owner.getDistxtDetail({ id })
      return { ...reply, data: reply.data?.distxt && { ...reply.data, distxt: reply.data.distxt } }
    },
    { anyCode: true, refused: '', show: true },
  )
}

export const dayOf = (time: string | undefined) => textOf(time).split(' ')[0]
