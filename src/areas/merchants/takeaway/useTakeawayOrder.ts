import { api, validateRecord, type Reply } from '@/api'
import { useAsyncData } from '@/components/show/useAsyncData'
import { getCoordinates } from '@/platform/location'
import { usePageQuery } from '@/runtime'
import { parseTakeawayOrder, type TakeawayOrder } from './takeawayOrder'

interface TakeawayOrderOptions {
  /** Wait up to five seconds for the phone's coordinates, so that the first request contains them. */
  waitForCoordinates?: boolean
  /** Keep showing the order if the server stops returning it, because the rider may still be delivering it. */
  keepLastOrder?: boolean
}

/** Loads the takeaway or errand whose ID is in the page's URL, and reloads it each time the page is shown. */
export function useTakeawayOrder({ waitForCoordinates, keepLastOrder }: TakeawayOrderOptions = {}) {
  const { id } = usePageQuery()
  let coordinates: { lat: number | ''; lng: number | '' } = { lat: '', lng: '' }
  const coordinatesLookup = getCoordinates().then((phoneCoordinates) => {
    if (phoneCoordinates) coordinates = { lat: phoneCoordinates.latitude, lng: phoneCoordinates.longitude }
  })
  const timeout = new Promise((resolve) => setTimeout(resolve, 5000))

  const order = useAsyncData(
    async (): Promise<Reply<TakeawayOrder | null | undefined>> => {
      if (waitForCoordinates) await Promise.race([coordinatesLookup, timeout])
      const reply = await api.leg_work.getOrderDetail({ order_id: id, ...coordinates })
      const record = validateRecord(reply.data)
      if (record) return { ...reply, data: parseTakeawayOrder(record, { preferAddressData: true }) }
      return { ...reply, data: keepLastOrder ? (order.data ?? null) : null }
    },
    { reloadOnShow: true, acceptAnySuccessCode: true },
  )
  return order
}
