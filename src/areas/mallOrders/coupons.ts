import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { api } from '@/api'
import { toCents } from '@/common/money'
import { timeFMD } from '@/common/time'

/** What the mall takes: the platform's coupons, and pickup cards. */
export interface MallCoupon {
  id?: number
  coupon_money?: number | string
  /** Unix seconds; nothing when it holds for good. */
  over_time?: number | string | null
  /** 0 as long as it hasn't been used. */
  status?: number | string
  /** What it is called. */
  consume_bigtype?: string
  /** Only of pickup cards: what they are for; 0 for everything. */
  classify_one?: number | string
}

/** Those that still hold and take off no more than so many cents. */
export const usable = (coupons: MallCoupon[], most: number) =>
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
 */
export function useCoupons(kind: keyof typeof kinds, most: () => number) {
  const all = shallowRef<MallCoupon[]>([])
  const id = ref<number>()
  const list = computed(() => usable(all.value, most()))
  const chosen = computed(() => list.value.find((one) => one.id === id.value))

  async function load() {
    const { data } = await api.coupon.couponMore<{ list?: MallCoupon[] | null } | null>({
      status: 0,
      type: kinds[kind],
    })
    const found = (data?.list ?? []).filter(Boolean)
    if (kind === 'card') {
      all.value = found.filter(({ classify_one }) => !Number(classify_one))
    } else {
      all.value = found.sort((one, other) => toCents(other.coupon_money) - toCents(one.coupon_money))
      id.value = list.value[0]?.id
    }
  }
  watch(most, () => {
    // A card pays what is left of an order; when that changes, the buyer decides again.
    if (kind === 'card') id.value = undefined
    // A coupon that no longer fits gives way to the next.
    else if (id.value && !chosen.value) id.value = list.value[0]?.id
  })

  return reactive({
    list,
    chosen,
    load,
    /** Applies it, or takes it back. */
    pick: (picked: number | undefined) => void (id.value = id.value === picked ? undefined : picked),
  })
}

/** Until when it holds: `endOf(card, (day) => `${day}过期`)`. */
export const endOf = ({ over_time }: MallCoupon, words: (day: string) => string) =>
  over_time === null || over_time === undefined ? '无期限' : words(timeFMD(over_time))
