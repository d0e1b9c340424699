import { api, validateRecord, type Reply } from '@/api'
import { useAsyncData } from '@/components/show/useAsyncData'
import { getCoordinates } from '@/platform/location'
import { usePageQuery } from '@/runtime'
import { readTakeaway, type TakeawayOrder } from './record'

/**
 * The order that a page was opened with, as it is at each show. Shops and riders are told how far away it is, so they
 * wait a moment for the phone to know where it is; customers don't.
 * `keeps`: an answer without an order leaves the page as it was, as for a rider who is on his way with it.
 */
export function useTakeaway({ placed, keeps }: { placed: boolean; keeps?: boolean }) {
  const { id } = usePageQuery()
  let place = { lat: '' as number | '', lng: '' as number | '' }
  const found = getCoordinates().then((here) => {
    if (here) place = { lat: here.latitude, lng: here.longitude }
  })
  const moment = new Promise((resolve) => setTimeout(resolve, 5000))

  const order = useAsyncData(
    async (): Promise<Reply<TakeawayOrder | null | undefined>> => {
      if (placed) await Promise.race([found, moment])
      const reply = await api.leg_work.getOrderDetail({ order_id: id, ...place })
      const record = validateRecord(reply.data)
      return { ...reply, data: record ? readTakeaway(record, true) : keeps && order.data ? order.data : null }
    },
    { reloadOnShow: true, ignoreCode: true },
  )
  return order
}
