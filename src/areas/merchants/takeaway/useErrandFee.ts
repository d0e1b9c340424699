import { reactive, ref, watch } from 'vue'
import { api, getErrorMessage } from '@/api'
import { toast } from '@/common/feedback'
import { feeQuery, type Errand } from './errand'

/** What the rider takes for just this errand: nothing until the server has said it, and nothing after a change. */
export function useErrandFee(errand: Errand) {
  const yuan = ref('')
  let asked = 0

  async function ask() {
    const current = ++asked
    yuan.value = ''
    const query = feeQuery(errand)
    if (!query) return
    const reply = await api.leg_work.getMoney(query)
    if (current !== asked) return
    if (reply.code === 1) yuan.value = String(reply.data ?? '')
    else toast(getErrorMessage(reply))
  }
  watch(() => feeQuery(errand), ask)

  return reactive({ yuan, ask })
}
