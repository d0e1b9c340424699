import { computed, shallowRef, watch } from 'vue'
import { acceptAnySuccessCode, api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { getMallProducts, type MallOrderProduct, type Order } from '@/records/order'

/** The carrier's tracking information for one product of a mall order. */
export interface ExpressRecord {
  data?: {
    info?: { name?: string; no?: string } | null
    list?: { time?: Numeric; message?: string }[] | null
  } | null
}

/** Formats Unix seconds without leading zeros, such as "2023-5-7 9:3:5". */
function formatTrackingTime(seconds?: Numeric) {
  const time = new Date(Number(seconds) * 1000)
  if (!seconds || Number.isNaN(time.getTime())) return ''
  const day = [time.getFullYear(), time.getMonth() + 1, time.getDate()].join('-')
  return `${day} ${[time.getHours(), time.getMinutes(), time.getSeconds()].join(':')}`
}

/** Loads the tracking information of a product, or returns undefined if the product has no parcel yet. */
async function loadParcel(orderNumber: string | undefined, { sku, title }: MallOrderProduct) {
  const { data } = await acceptAnySuccessCode(api.third_goods.handleGetExpress({ sku, orderSn: orderNumber }))
  const { info, list } = data?.data ?? {}
  if (!info) return undefined
  const steps = arrayOrEmpty(list).map(({ time, message }) => ({ time: formatTrackingTime(time), message }))
  return { productTitle: title, carrier: info.name, number: info.no, steps }
}
type Parcel = Awaited<ReturnType<typeof loadParcel>>

/**
 * Loads the parcels of a mall order, one for each product. After the order is reloaded, the old parcels stay visible
 * until their new tracking information arrives.
 *
 *     const parcels = useParcelTracking(() => order.data)
 */
export function useParcelTracking(getOrder: () => Order | undefined) {
  const parcels = shallowRef<Parcel[]>([])

  watch(getOrder, (order) => {
    if (!order) return
    getMallProducts(order).forEach(async (product, index) => {
      const parcel = await loadParcel(order.order_number, product)
      // Ignore the parcel if the order has been reloaded, because the reload also requests new tracking information.
      if (!parcel || order !== getOrder()) return
      const updatedParcels = [...parcels.value]
      updatedParcels[index] = parcel
      parcels.value = updatedParcels
    })
  })
  return computed(() => parcels.value.filter((parcel) => parcel !== undefined))
}
