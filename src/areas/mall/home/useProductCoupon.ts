import { computed, reactive } from 'vue'
import { submit } from '@/actions/submit'
import { api, toSuccessReply } from '@/api'
import { toast } from '@/common/feedback'
import { useAsyncData } from '@/components/show/useAsyncData'
import { requireLoginWithToast } from './requireLoginWithToast'

/**
 * Loads the coupon that the mall offers for a single product. Users claim the coupon first and can then use it for a
 * limited time. Resellers get no coupon.
 */
export function useProductCoupon(product: { third_id?: string; type?: string }, isResale = false) {
  const couponData = useAsyncData(
    async () => (isResale ? toSuccessReply(null) : api.third_goods.handleGetGoodsCoupon(product)),
    // Reload when the user returns to the page, since they may have signed in or spent the coupon.
    { reloadOnShow: true, acceptAnySuccessCode: true, errorMessage: false },
  )
  const valueInYuan = computed(() => couponData.data?.goods?.single_money ?? 0)
  const isClaimed = computed(() => Number(couponData.data?.coupon) === 1)
  const getExpiryInMs = () => Number(couponData.data?.detail?.over_time) * 1000 || 0

  async function claim() {
    if (!(await requireLoginWithToast())) return
    const reply = await submit({ call: () => api.third_goods.handleReciveGoodsCoupon(product), loading: true })
    if (reply) toast('领取成功')
    // Reload after an error, too, because the user may already have claimed the coupon.
    await couponData.reload()
  }

  return reactive({
    isAvailable: computed(() => Number(valueInYuan.value) > 0 && Number(couponData.data?.goods?.single_coupon) === 1),
    valueInYuan,
    isClaimed,
    /** Time until the claimed coupon expires. */
    remainingMs: computed(() => Math.max(0, getExpiryInMs() - Date.now())),
    /** Returns the coupon if the user can use it for an order now. */
    findUsableCoupon() {
      const id = couponData.data?.detail?.id
      const isUsable = isClaimed.value && getExpiryInMs() > Date.now()
      return id && isUsable ? { id, money: valueInYuan.value } : undefined
    },
    claim,
  })
}
