import { reactive, ref, watch } from 'vue'
import { AbortedError, api, getErrorMessage, retryOnce } from '@/api'
import { toast } from '@/common/feedback'
import { onBeforePayment } from '@/runtime'
import { toErrandFeeParams, type ErrandForm } from './errandForm'

/**
 * Loads the rider's fee for an errand each time the customer changes the pickup place, the delivery address or the
 * weight. `yuan` is an empty string while the fee is unknown.
 */
export function useErrandFee(form: ErrandForm) {
  const yuan = ref('')
  let latestRequest = 0
  let loadedRouteJson = ''

  /** Loads the fee. If the server refuses, shows the server's message and returns false. */
  async function load() {
    const request = ++latestRequest
    const params = toErrandFeeParams(form)
    // If the customer moves the address on the map, its ID stays the same, so compare the whole address.
    const routeJson = JSON.stringify([form.pickupPlace, form.deliveryAddress, form.weight])
    // While the fee for the same errand reloads, keep the old fee, so that an open payment sheet can stay open.
    if (routeJson !== loadedRouteJson) yuan.value = ''
    if (!params) return true
    const reply = await retryOnce(() => api.leg_work.getMoney(params))
    const isOutdated = request !== latestRequest
    if (isOutdated) return true
    if (reply.code !== 1) {
      toast(getErrorMessage(reply))
      return false
    }
    loadedRouteJson = routeJson
    yuan.value = String(reply.data ?? '')
    return true
  }
  // `toErrandFeeParams` returns a new object each time, so the fee reloads even if the params stay the same. The
  // customer may have moved the chosen address on the map, which doesn't change its ID.
  watch(() => toErrandFeeParams(form), load)
  onBeforePayment(async () => {
    // If the fee doesn't load, stop the payment, because the fee on the page may be outdated.
    if (!(await load())) throw new AbortedError()
  })

  return reactive({ yuan, load })
}
