import { computed, reactive } from 'vue'
import { acceptAnySuccessCode, api, toSuccessReply } from '@/api'
import type { GroupCoupon } from '@/areas/customer/wallet/replies'
import type { PricedOrderLine } from '@/areas/merchants/shops/productPrices'
import { toast } from '@/common/feedback'
import { isSameNumber, type Numeric } from '@/common/numeric'
import { settings } from '@/common/settings'
import type { CouponEntry } from '@/components/pay/CouponSheet.vue'
import { store } from '@/store'
import { findApplyCouponError, getLineMemberDiscountInCents, type CouponKind } from './discounts'
import { useCouponSelection } from './useCouponSelection'

interface DiscountedOrder {
  merchantId: Numeric
  /** Returns the price of the order before all discounts. */
  getTotalInCents: () => number
  getLines: () => PricedOrderLine[]
}

const unusedCoupons = 0
const toCouponEntry = ({ id, coupon_money }: GroupCoupon): CouponEntry => ({ id, money: coupon_money })

/**
 * Calculates the discounts for an order in a shop, and the amount that the user has to pay. `DiscountRows` shows the
 * discounts and lets the user choose coupons:
 *
 *     const discounts = useDiscounts({
 *       merchantId: 11,
 *       getTotalInCents: () => total.value,
 *       getLines: () => lines.value,
 *     })
 *     <DiscountRows :discounts="discounts" />
 */
export function useDiscounts({ merchantId, getTotalInCents, getLines }: DiscountedOrder) {
  const pickupCards = useCouponSelection(
    () => acceptAnySuccessCode(api.coupon.couponThird({ merchant_id: merchantId })),
    toCouponEntry,
  )
  const acceptsGroupCoupons = isSameNumber(merchantId, settings.platformShopId)
  const groupCoupons = useCouponSelection(
    async () =>
      acceptsGroupCoupons
        ? api.user.myTuanzCoupon({ page: 1, page_num: 0, status: unusedCoupons })
        : toSuccessReply({ list: [] }),
    toCouponEntry,
  )
  const appliedCoupons = computed(() => ({ pickupCards: pickupCards.applied, groupCoupons: groupCoupons.applied }))

  const isMember = computed(() => Number(store.userInfo.vip) === 1)
  const memberDiscountInCents = computed(() =>
    isMember.value ? getLines().reduce((sum, line) => sum + getLineMemberDiscountInCents(line), 0) : 0,
  )
  const amounts = computed(() => ({
    totalInCents: getTotalInCents(),
    memberDiscountInCents: memberDiscountInCents.value,
  }))
  const totalAfterCouponsInCents = computed(() =>
    Math.max(0, getTotalInCents() - pickupCards.sumInCents - groupCoupons.sumInCents),
  )

  /** Applies the tapped coupon to the order, or removes it. If the coupon can't be applied, shows an error message. */
  function toggleCoupon(kind: CouponKind, coupon: CouponEntry) {
    const error = findApplyCouponError(kind, coupon, appliedCoupons.value, amounts.value)
    if (error) return toast(error)
    const selection = kind === 'pickupCards' ? pickupCards : groupCoupons
    return selection.toggle(coupon)
  }

  return reactive({
    pickupCards,
    /** Only the platform's own shop accepts coupons from group leaders. */
    acceptsGroupCoupons,
    groupCoupons,
    appliedCoupons,
    amounts,
    isMember,
    /** Price after coupons, but before the member discount. */
    totalAfterCouponsInCents,
    /** Price after all discounts. */
    amountDueInCents: computed(() => Math.max(0, totalAfterCouponsInCents.value - memberDiscountInCents.value)),
    toggleCoupon,
  })
}

export type Discounts = ReturnType<typeof useDiscounts>
