import { computed, reactive, ref } from 'vue'
import { api, toSuccessReply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { toCents } from '@/common/money'
import { timeFMD } from '@/common/time'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { PlatformCoupon } from '@/records/coupon'
import { persist } from '@/runtime/persist'

/** Returns the coupons that are unused, haven't expired, and aren't worth more than `maxCents`. */
export const filterUsableCoupons = (coupons: PlatformCoupon[], maxCents: number) =>
  coupons.filter(({ coupon_money, over_time, status }) => {
    const isUnused = !Number(status)
    // Coupons without an expiry time never expire.
    const isValid = Number(over_time ?? Infinity) > Date.now() / 1000
    return isUnused && isValid && toCents(coupon_money) <= maxCents
  })

const couponTypes = { platformCoupon: 2, pickupCard: 3 } as const

/**
 * Loads the platform coupons or pickup cards (提货卡) that the user can apply to a mall order, and stores which one the
 * user has chosen. The largest platform coupon is applied automatically, but a pickup card only if the user chooses it.
 *
 *     const coupons = useOrderCoupons('platformCoupon', () => couponLimitInCents.value)
 *
 * Pass `isAllowed = false` if the order can't be paid with this type.
 */
export function useOrderCoupons(type: keyof typeof couponTypes, getMaxCents: () => number, isAllowed = true) {
  const isPickupCard = type === 'pickupCard'
  const couponData = useAsyncData(
    async () => (isAllowed ? api.coupon.couponMore({ status: 0, type: couponTypes[type] }) : toSuccessReply(null)),
    { acceptAnySuccessCode: true, errorMessage: false },
  )
  const mallCoupons = computed(() => {
    const coupons = arrayOrEmpty(couponData.data?.list)
    // Pickup cards with a category are for merchants, not for the mall.
    if (isPickupCard) return coupons.filter(({ classify_one }) => !Number(classify_one))
    return coupons.sort((first, second) => toCents(second.coupon_money) - toCents(first.coupon_money))
  })
  const usableCoupons = computed(() => filterUsableCoupons(mallCoupons.value, getMaxCents()))

  /** The user's choice. An ID of 0 means no coupon. `maxCents` is the limit at the time of the choice. */
  const userChoice = persist(ref<{ id: number; maxCents: number }>())
  const chosenCoupon = computed(() => {
    const tappedCoupon = usableCoupons.value.find(({ id }) => id === userChoice.value?.id)
    if (isPickupCard) {
      // A pickup card pays the rest of the order. If that amount changes, the user has to choose again.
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
 * Formats the date when a coupon expires. `addText` puts the date into a sentence:
 *
 *     formatCouponExpiry(card, (date) => `${date}过期`)
 */
export const formatCouponExpiry = ({ over_time }: PlatformCoupon, addText: (date: string) => string) =>
  over_time === null || over_time === undefined ? '无期限' : addText(timeFMD(over_time))
