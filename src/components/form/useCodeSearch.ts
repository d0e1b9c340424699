import { reactive, ref, shallowRef, watch } from 'vue'
import { requireMerchant } from '@/actions/pageAccess'
import { getOwnShopParams } from '@/actions/user'
import type { Reply } from '@/api'
import { toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import { withLoading } from '@/common/withLoading'
import { ensureLoaded, onRefetch, onReturn } from '@/runtime'
import { store } from '@/store'
import { useFormFields } from './useFormFields'

/**
 * A merchant types the code that a customer reads out, and sees what he bought before he writes it off:
 *
 *     const { known, form, fields, found, look } = useCodeSearch((query) => api.coupon.getCouponGood(query))
 */
export function useCodeSearch<Found extends object>(
  ask: (query: { code: string; merchant_id?: Numeric }) => Promise<Reply<Found | null | undefined>>,
) {
  const isReady = ref(false)
  // Whoever has become a merchant since the app started has no shop in the store yet.
  void requireMerchant()
    .then(getOwnShopParams)
    .catch(() => {})
    .then(() => (isReady.value = true))

  const form = reactive({ code: '' })
  const fields = useFormFields(form, [
    {
      name: 'code',
      label: '核验码',
      placeholder: '请输入订单核销码下的核验码',
      required: '请输入核验码',
      markRequired: false,
    },
  ])
  /** What stands under this code, and is written off by it alone. */
  const result = shallowRef<Found>()
  watch(
    () => form.code,
    () => (result.value = undefined),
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
    result.value = reply.data
    return true
  }

  async function search() {
    if (!fields.check()) return
    if (!(await ensureLoaded(getOwnShopParams()))) return
    // "确认核销" takes the place of this button: it must not come under the second tap of a double one.
    const there = await withLoading(find(500))
    if (there === false) toast('未查询到订单')
  }
  // It may have been written off all the same, or on the page that a scanned code has opened.
  const lookAgain = () => (result.value ? find().catch(() => {}) : undefined)
  onRefetch(lookAgain)
  onReturn(lookAgain)

  return { isReady, form, fields, result, search }
}
