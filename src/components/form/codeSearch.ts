import { reactive, ref, shallowRef, watch } from 'vue'
import { onlyMerchants } from '@/actions/onlyFor'
import { forOwnShop } from '@/actions/user'
import type { Reply } from '@/api'
import { toast } from '@/common/feedback'
import type { Numeric } from '@/common/same'
import { whileLoading } from '@/common/whileLoading'
import { goesOn, onRenew, onReturn } from '@/runtime'
import { store } from '@/store'
import { formFields } from './fields'

/**
 * A merchant types the code that a customer reads out, and sees what he bought before he writes it off:
 *
 *     const { known, form, fields, found, look } = useCodeSearch((query) => api.coupon.getCouponGood(query))
 */
export function useCodeSearch<Found extends object>(
  ask: (query: { code: string; merchant_id?: Numeric }) => Promise<Reply<Found | null | undefined>>,
) {
  const known = ref(false)
  // Whoever has become a merchant since the app started has no shop in the store yet.
  void onlyMerchants()
    .then(forOwnShop)
    .catch(() => {})
    .then(() => (known.value = true))

  const form = reactive({ code: '' })
  const fields = formFields(form, [
    { name: 'code', label: '核验码', hint: '请输入订单核销码下的核验码', ask: '请输入核验码', must: false },
  ])
  /** What stands under this code, and is written off by it alone. */
  const found = shallowRef<Found>()
  watch(
    () => form.code,
    () => (found.value = undefined),
  )

  /** Whether something stands under the code, told after so many ms at least; nothing if another one is typed by then. */
  async function find(least = 0) {
    const { code } = form
    const [reply] = await Promise.all([
      ask({ code, merchant_id: store.merchantInfo.id }),
      new Promise((resolve) => setTimeout(resolve, least)),
    ])
    if (form.code !== code) return undefined
    if (reply.code !== 1 || !reply.data) return false
    found.value = reply.data
    return true
  }

  async function look() {
    if (!fields.check()) return
    if (!(await goesOn(forOwnShop()))) return
    // "确认核销" takes the place of this button: it must not come under the second tap of a double one.
    const there = await whileLoading(find(500))
    if (there === false) toast('未查询到订单')
  }
  // It may have been written off all the same, or on the page that a scanned code has opened.
  const lookAgain = () => (found.value ? find().catch(() => {}) : undefined)
  onRenew(lookAgain)
  onReturn(lookAgain)

  return { known, form, fields, found, look }
}
