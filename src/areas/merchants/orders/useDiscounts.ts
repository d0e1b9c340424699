import type { GroupCoupon } from '@/areas/customer/wallet/replies'
import type { Numeric } from '@/common/numeric'
import { computed, reactive } from 'vue'
import { ignoreCode, api } from '@/api'
import type { ConfirmGoodsLine } from '@/areas/merchants/shops/goods'
import { toast } from '@/common/feedback'
import type { CouponEntry } from '@/components/pay/CouponSheet.vue'
import { store } from '@/store'
import { lineSaving, refuseCoupon, type CouponKind } from './discounts'
import { useHeld } from './useHeld'

const entry = ({ id, coupon_money }: GroupCoupon): CouponEntry => ({ id, money: coupon_money })

/**
 * What is taken off an order at a merchant, and what is left to pay; amounts are cents. `DiscountRows`
 * draws it:
 *
 *     const discounts = useDiscounts({ merchant: 11, amount: () => amount.value, lines: () => lines.value })
 */
export function useDiscounts(order: { merchant: Numeric; amount: () => number; lines: () => ConfirmGoodsLine[] }) {
  const { merchant, amount } = order
  const voucher = useHeld(() => ignoreCode(api.coupon.couponThird({ merchant_id: merchant })), entry)
  const group = useHeld(() => api.user.myTuanzCoupon({ page: 1, page_num: 0, status: 0 }), entry)
  const applied = computed(() => ({ voucher: voucher.applied, group: group.applied }))

  const member = computed(() => Number(store.userInfo.vip) === 1)
  const saving = computed(() => (member.value ? order.lines().reduce((sum, line) => sum + lineSaving(line), 0) : 0))
  const bill = computed(() => ({ amount: amount(), saving: saving.value }))
  const reduced = computed(() => Math.max(0, amount() - voucher.cents - group.cents))

  function pick(kind: CouponKind, one: CouponEntry) {
    const refusal = refuseCoupon(kind, one, applied.value, bill.value)
    if (refusal) toast(refusal)
    else (kind === 'voucher' ? voucher : group).toggle(one)
  }

  return reactive({
    merchant,
    voucher,
    group,
    applied,
    bill,
    member,
    /** After coupons alone. */
    reduced,
    /** What is left to pay. */
    rest: computed(() => Math.max(0, reduced.value - saving.value)),
    pick,
  })
}

export type Discounts = ReturnType<typeof useDiscounts>
