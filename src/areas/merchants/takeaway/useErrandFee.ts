import { reactive, ref, watch } from 'vue'
import { api, getErrorMessage } from '@/api'
import { toast } from '@/common/feedback'
import { toErrandFeeParams, type ErrandForm } from './errandForm'

/**
 * Loads the rider's fee for an errand, and loads it again whenever the customer changes the place, the address or the
 * weight. `yuan` is an empty string until the server has replied.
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
  // `toErrandFeeParams` returns a new object each time. Therefore, the fee also reloads if the customer moves the
  // chosen address on the map, which doesn't change the address ID.
  watch(() => toErrandFeeParams(form), load)

  return reactive({ yuan, load })
}
