import { reactive, ref, watch } from 'vue'
import { api, getErrorMessage } from '@/api'
import { toast } from '@/common/feedback'
import { toErrandFeeParams, type ErrandForm } from './errandForm'

/**
 * Loads the rider's fee for an errand each time the customer changes the pickup place, the delivery address or the
 * weight. `yuan` is an empty string while the fee is unknown.
 */
export function useErrandFee(form: ErrandForm) {
  const yuan = ref('')
  let latestRequest = 0

  async function load() {
    const request = ++latestRequest
    yuan.value = ''
    const params = toErrandFeeParams(form)
    if (!params) return
    const reply = await api.leg_work.getMoney(params)
    const isOutdated = request !== latestRequest
    if (isOutdated) return
    if (reply.code === 1) yuan.value = String(reply.data ?? '')
    else toast(getErrorMessage(reply))
  }
  // `toErrandFeeParams` returns a new object each time, so the fee reloads even if the params stay the same. The
  // customer may have moved the chosen address on the map, which doesn't change its ID.
  watch(() => toErrandFeeParams(form), load)

  return reactive({ yuan, load })
}
