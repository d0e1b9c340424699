import { api } from '@/api'
import { useLoaded } from '@/components/show/loaded'
import { position } from '@/platform/location'
import { useQuery } from '@/runtime'
import { readTakeaway } from './record'

/**
 * The order that a page was opened with, as it is at each show. Shops and riders are told how far away it is, so they
 * wait until the phone knows where it is; customers don't.
 */
export function useTakeaway({ placed }: { placed: boolean }) {
  const { id } = useQuery()
  let place = { lat: '' as number | '', lng: '' as number | '' }
  const found = position().then((here) => {
    if (here) place = { lat: here.latitude, lng: here.longitude }
  })

  return useLoaded(
    async () => {
      if (placed) await found
      const reply = await api.leg_work.getOrderDetail({ order_id: id, ...place })
      return { ...reply, data: reply.data && readTakeaway(reply.data, true) }
    },
    { show: true, anyCode: true },
  )
}
