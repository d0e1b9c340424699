import { computed, reactive, ref } from 'vue'
import { api, toSuccessReply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { toCents } from '@/common/money'
import { timeFMD } from '@/common/time'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { PlatformCoupon } from '@/records/coupon'
import { persist } from '@/runtime/persist'

/** Those that still hold and take off no more than so many cents. */
export const usable = (coupons: PlatformCoupon[], most: number) =>
  coupons.filter(
    ({ coupon_money, over_time, status }) =>
      toCents(coupon_money) <= most && Number(over_time ?? Infinity) > Date.now() / 1000 && !Number(status),
  )

const kinds = { platform: 2, card: 3 } as const

/**
 * The user's coupons of one kind, as far as an order takes them, and the one that is applied.
 * Of the platform's coupons the largest is applied at once:
 *
 *     const coupons = useCoupons('platform', () => allowance.value)
 *
 * `taken` is whether the order takes any.
 */
export function useCoupons(kind: keyof typeof kinds, most: () => number, taken = true) {
  const loaded = useAsyncData(
    async () => (taken ? api.coupon.couponMore({ status: 0, type: kinds[kind] }) : toSuccessReply(null)),
    { ignoreCode: true, errorMessage: '' },
  )
  const all = computed(() => {
    const rows = arrayOrEmpty(loaded.data?.list)
    if (kind === 'card') return rows.filter(({ classify_one }) => !Number(classify_one))
    return rows.sort((one, other) => toCents(other.coupon_money) - toCents(one.coupon_money))
  })
  const list = computed(() => usable(all.value, most()))
  /** What the buyer has tapped, 0 for none, and how much it could take off then. The rest is reckoned anew after a restart. */
  const tapped = persist(ref<{ id: number; of: number }>())
  const chosen = computed(() => {
    const mine = list.value.find(({ id }) => id === tapped.value?.id)
    // A card pays what is left of an order; when that changes, the buyer decides again.
    if (kind === 'card') return tapped.value?.of === most() ? mine : undefined
    // A coupon that no longer fits gives way to the next.
    return tapped.value?.id === 0 ? undefined : (mine ?? list.value[0])
  })

  return reactive({
    loaded,
    list,
    chosen,
    /** Applies it, or takes it back. */
    pick: (id = 0) => void (tapped.value = { id: chosen.value?.id === id ? 0 : id, of: most() }),
  })
}

/** Until when it holds: `endOf(card, (day) => `${day}过期`)`. */
export const endOf = ({ over_time }: PlatformCoupon, words: (day: string) => string) =>
  over_time === null || over_time === undefined ? '无期限' : words(timeFMD(over_time))
