import { reactive, ref, shallowRef, watch } from 'vue'
import { requireMerchant } from '@/actions/pageAccess'
import { getOwnShopParams } from '@/actions/user'
import type { Reply } from '@/api'
import { createStaleDataRefresher } from '@/api/staleData'
import { closeToast, toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import { withLoading } from '@/common/withLoading'
import { ensureLoaded, onRefetch, onReturn } from '@/runtime'
import { store } from '@/store'
import { useFormFields } from './useFormFields'

/**
 * Lets a merchant enter a customer's redemption code, and finds the purchase that the merchant can then redeem:
 *
 *     const { isReady, form, fields, result, search } = useRedemptionCodeSearch((params) =>
 *       api.coupon.getCouponGood(params),
 *     )
 */
export function useRedemptionCodeSearch<Purchase extends object>(
  findPurchase: (params: { code: string; merchant_id?: Numeric }) => Promise<Reply<Purchase | null | undefined>>,
) {
  const isReady = ref(false)
  // Load the merchant's shop. The store doesn't contain it yet if the user became a merchant after the app started.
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

  /** The purchase that belongs to the entered code. It is cleared when the merchant changes the code. */
  const result = shallowRef<Purchase>()
  watch(
    () => form.code,
    () => (result.value = undefined),
  )

  async function loadResult(): Promise<'found' | 'notFound' | 'codeChanged'> {
    const { code } = form
    const requestTime = performance.now()
    const reply = await findPurchase({ code, merchant_id: store.merchantInfo.id })
    void refreshIfStale(requestTime)
    if (form.code !== code) return 'codeChanged'
    if (reply.code !== 1 || !reply.data) return 'notFound'
    result.value = reply.data
    return 'found'
  }

  async function search() {
    if (!fields.check()) return
    if (!(await ensureLoaded(getOwnShopParams()))) return
    const outcome = await withLoading(loadResult())
    // Close the message about the previous customer's purchase. Otherwise, the merchant could think that the new
    // purchase has already been redeemed.
    if (outcome === 'found') closeToast()
    if (outcome === 'notFound') toast('未查询到订单')
  }

  // The merchant may have redeemed the purchase on another page, for example after scanning the customer's QR code.
  const reloadResult = () => (result.value ? loadResult().catch(() => {}) : undefined)
  const refreshIfStale = createStaleDataRefresher(reloadResult)
  onRefetch(reloadResult)
  onReturn(reloadResult)

  return { isReady, form, fields, result, search }
}
