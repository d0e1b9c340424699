import { computed, reactive } from 'vue'
import { submit } from '@/actions/submit'
import { api, toSuccessReply } from '@/api'
import { toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import { useAsyncData } from '@/components/show/useAsyncData'
import { requireLoginWithToast } from './requireLoginWithToast'

/**
 * Loads the coupon that the mall offers for a single product. After claiming the coupon, users have a limited time to
 * spend it. Resellers get no coupons.
 */
export function useProductCoupon(product: { third_id?: Numeric; type?: string }, isResale = false) {
  const couponData = useAsyncData(
    async () => (isResale ? toSuccessReply(null) : api.third_goods.handleGetGoodsCoupon(product)),
    // Reload when the user returns to the page after logging in or spending the coupon.
    { reloadOnShow: true, acceptAnySuccessCode: true, errorMessage: false },
  )
  const valueInYuan = computed(() => couponData.data?.goods?.single_money ?? 0)
  const isClaimed = computed(() => Number(couponData.data?.coupon) === 1)
  /** Returns the expiry time of the claimed coupon in ms since 1970, or 0 if the user hasn't claimed it. */
  const getExpiryInMs = () => (Number(couponData.data?.detail?.over_time) || 0) * 1000

  /** Reloads the coupon after a claim. Retries up to three times while the server still returns the old data. */
  async function reloadUntilClaimed() {
    await couponData.reload()
    for (let retry = 1; retry <= 3 && !isClaimed.value; retry++) {
      await new Promise((resolve) => setTimeout(resolve, 1000))
      await couponData.reload()
    }
  }

  let claimedCouponLoad: Promise<unknown> | undefined
  async function claim() {
    if (!(await requireLoginWithToast())) return
    const reply = await submit({ call: () => api.third_goods.handleReciveGoodsCoupon(product), loading: true })
    if (reply) toast('领取成功')
    // Also reload after an error, which may mean that the user has already claimed the coupon.
    claimedCouponLoad = reply ? reloadUntilClaimed() : couponData.reload()
    await claimedCouponLoad
  }

  return reactive({
    couponData,
    isAvailable: computed(() => Number(valueInYuan.value) > 0 && Number(couponData.data?.goods?.single_coupon) === 1),
    valueInYuan,
    isClaimed,
    /** Time until the claimed coupon expires. */
    remainingMs: computed(() => Math.max(0, getExpiryInMs() - Date.now())),
    /** Returns the user's coupon, or undefined if the user hasn't claimed it or if it has expired. */
    findUsableCoupon() {
      const id = couponData.data?.detail?.id
      const isUsable = isClaimed.value && getExpiryInMs() > Date.now()
      return id && isUsable ? { id, money: valueInYuan.value } : undefined
    },
    claim,
    /** Waits until a coupon that the user has just claimed has loaded. Otherwise, the user would pay the full price. */
    waitForClaimedCoupon: async () => claimedCouponLoad,
  })
}
