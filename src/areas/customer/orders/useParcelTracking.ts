import { computed, shallowRef, watch } from 'vue'
import { acceptAnySuccessCode, api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { formatTime } from '@/common/time'
import { getMallProducts, type MallOrderProduct, type Order } from '@/records/order'

/** Tracking information for one product of a mall order. The server passes on the carrier's reply in `data`. */
export interface ExpressRecord {
  data?: {
    info?: { name?: string; no?: string } | null
    list?: { time?: Numeric; message?: string }[] | null
  } | null
}

/** Loads the carrier, waybill number and tracking history of a product. Returns undefined if it has no parcel yet. */
async function loadParcelTracking(orderNumber: string | undefined, { sku, title }: MallOrderProduct) {
  const reply = await acceptAnySuccessCode(api.third_goods.handleGetExpress({ sku, orderSn: orderNumber }))
  const { info: parcel, list: history } = reply.data?.data ?? {}
  if (!parcel) return undefined
  const steps = arrayOrEmpty(history).map(({ time, message }) => ({
    time: formatTime(time, 'YYYY-M-D h:m:s'),
    message,
  }))
  return { productTitle: title, carrier: parcel.name, number: parcel.no, steps }
}
type Parcel = Awaited<ReturnType<typeof loadParcelTracking>>

/**
 * Tracks the parcels of a mall order, one for each product. Whenever the order is reloaded, the tracking information is
 * reloaded too, and the previous information stays visible in the meantime.
 *
 *     const parcels = useParcelTracking(() => order.data)
 */
export function useParcelTracking(getOrder: () => Order | undefined) {
  const parcels = shallowRef<Parcel[]>([])

  watch(getOrder, (order) => {
    if (!order) return
    getMallProducts(order).forEach(async (product, index) => {
      const parcel = await loadParcelTracking(order.order_number, product)
      // If the order has been reloaded in the meantime, ignore this reply. The reload has requested newer information.
      if (!parcel || order !== getOrder()) return
      const updatedParcels = [...parcels.value]
      updatedParcels[index] = parcel
      parcels.value = updatedParcels
    })
  })
  return computed(() => parcels.value.filter((parcel) => parcel !== undefined))
}
