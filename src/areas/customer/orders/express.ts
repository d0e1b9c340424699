import { computed, shallowRef, watch } from 'vue'
import { ignoreCode, api } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import type { Numeric } from '@/common/numeric'
import { getMallProducts, type Order } from '@/records/order'

/** Where a parcel is. */
export interface ExpressRecord {
  data?: {
    info?: { name?: string; no?: string } | null
    list?: { time?: Numeric; message?: string }[] | null
  } | null
}

/** 2023-5-7 9:3:5 */
function traceTime(seconds?: Numeric) {
  const time = new Date(Number(seconds) * 1000)
  if (!seconds || Number.isNaN(time.getTime())) return ''
  const day = [time.getFullYear(), time.getMonth() + 1, time.getDate()].join('-')
  return `${day} ${[time.getHours(), time.getMinutes(), time.getSeconds()].join(':')}`
}

async function trace(orderSn: string | undefined, sku: unknown, title?: string) {
  const { data } = await ignoreCode(api.third_goods.handleGetExpress({ sku, orderSn }))
  const { info, list } = data?.data ?? {}
  if (!info) return undefined
  const steps = arrayOrEmpty(list).map(({ time, message }) => ({ time: traceTime(time), message }))
  return { goods: title, carrier: info.name, number: info.no, steps }
}
type Parcel = Awaited<ReturnType<typeof trace>>

/**
 * Where the goods of a mall order are. Each comes by itself, and what stands gives way only to its successor:
 *
 *     const parcels = useExpress(() => order.data)
 */
export function useExpress(current: () => Order | undefined) {
  const parcels = shallowRef<Parcel[]>([])

  watch(current, (order) => {
    if (!order) return
    getMallProducts(order).forEach(async ({ sku, title }, place) => {
      const parcel = await trace(order.order_number, sku, title)
      // The order may have been loaded again meanwhile, and asks for itself.
      if (parcel && order === current()) parcels.value = Object.assign([...parcels.value], { [place]: parcel })
    })
  })
  return computed(() => parcels.value.filter((parcel) => parcel !== undefined))
}
