import { computed, reactive, ref } from 'vue'
import { api, toSuccessReply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { toCents } from '@/common/money'
import { timeFMD } from '@/common/time'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { PlatformCoupon } from '@/records/coupon'
import { persist } from '@/runtime/persist'

/** Returns the unused, valid coupons that are worth `maxCents` or less. */
export const filterUsableCoupons = (coupons: PlatformCoupon[], maxCents: number) =>
  coupons.filter(({ coupon_money, over_time, status }) => {
    const isUnused = !Number(status)
    // Coupons without an expiry time never expire.
    const expiryTime = Number(over_time ?? Infinity)
    const isValid = expiryTime > Date.now() / 1000
    return isUnused && isValid && toCents(coupon_money) <= maxCents
  })

/** The server's numbers for the types of coupons. */
const couponTypes = { platformCoupon: 2, pickupCard: 3 } as const

/**
 * Loads the platform coupons or pickup cards (提货卡) for a mall order, and keeps track of the user's choice. By default,
 * the largest platform coupon is chosen, but no pickup card.
 *
 *     const coupons = useOrderCoupons('platformCoupon', () => couponLimitInCents.value)
 *
 * Pass `isAllowed = false` if the user can't pay the order with this type of coupon.
 */
export function useOrderCoupons(type: keyof typeof couponTypes, getMaxCents: () => number, isAllowed = true) {
  const isPickupCard = type === 'pickupCard'
  const couponData = useAsyncData(
    async () => (isAllowed ? api.coupon.couponMore({ status: 0, type: couponTypes[type] }) : toSuccessReply(null)),
    // Reload when the user returns to the page, because a coupon may have expired or been used since.
    { reloadOnShow: true, acceptAnySuccessCode: true, errorMessage: false },
  )
  const mallCoupons = computed(() => {
    const coupons = arrayOrEmpty(couponData.data?.list)
    // Pickup cards with a category are only valid at merchants, not in the mall.
    if (isPickupCard) return coupons.filter(({ classify_one }) => !Number(classify_one))
    return coupons.sort((first, second) => toCents(second.coupon_money) - toCents(first.coupon_money))
  })
  const usableCoupons = computed(() => filterUsableCoupons(mallCoupons.value, getMaxCents()))

  /** The coupon that the user has tapped, or ID 0 for no coupon. `maxCents` is the coupon limit at that time. */
  const userChoice = persist(ref<{ id: number; maxCents: number }>())
  const chosenCoupon = computed(() => {
    const tappedCoupon = usableCoupons.value.find(({ id }) => id === userChoice.value?.id)
    if (isPickupCard) {
      // A pickup card pays what remains after discounts. If that amount changes, the user has to choose a card again.
      const isAmountUnchanged = userChoice.value?.maxCents === getMaxCents()
      return isAmountUnchanged ? tappedCoupon : undefined
    }
    if (userChoice.value?.id === 0) return undefined
    const largestCoupon = usableCoupons.value[0]
    return tappedCoupon ?? largestCoupon
  })

  /** Applies a coupon to the order, or removes the coupon if it is already applied. */
  function toggle(id = 0) {
    const isApplied = chosenCoupon.value?.id === id
    userChoice.value = { id: isApplied ? 0 : id, maxCents: getMaxCents() }
  }

  return reactive({ couponData, usableCoupons, chosenCoupon, toggle })
}

/**
 * Describes when a coupon expires. `createSentence` puts the date into a sentence. For coupons that never expire, the
 * text is always "无期限" (no expiry date):
 *
 *     formatCouponExpiry(card, (date) => `${date}过期`)
 */
export function formatCouponExpiry({ over_time }: PlatformCoupon, createSentence: (date: string) => string) {
  const date = timeFMD(over_time)
  return date ? createSentence(date) : '无期限'
}
