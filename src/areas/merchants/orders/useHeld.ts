import { computed, reactive, shallowRef } from 'vue'
import { withErrorToast, type Reply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { storage } from '@/common/storage'
import type { CouponEntry } from '@/components/pay/CouponSheet.vue'
import { onBeforeSubmit } from '@/runtime'
import { persist } from '@/runtime/persist'
import { worth } from './discounts'

/**
 * Coupons or cards that the user has, and those of them that he applies to an order:
 *
 *     const cards = useHeld(
 *       () => api.user.cardList({ page: 1, status: 1 }),
 *       ({ card_no, balance }) => ({ id: card_no, money: balance }),
 *     )
 *     <CouponSheet :entries="cards.all" :chosen="cards.ids" @choose="cards.toggle" />
 */
export function useHeld<Row>(
  request: () => Promise<Reply<{ list?: Row[] | null } | null>>,
  read: (row: Row) => CouponEntry,
) {
  const found = shallowRef<CouponEntry[]>()
  const all = computed(() => found.value ?? [])
  const wanted = persist(shallowRef<CouponEntry['id'][]>([]))
  const applied = computed(() => all.value.filter(({ id }) => wanted.value.includes(id)))
  const ids = computed(() => applied.value.map(({ id }) => id))

  /** Beforehand, so that they are there when they are wanted; nobody misses them yet. */
  const prepare = async () => storage.get('token_mobile') && take(await request().catch(() => false as const))

  /** Whether they can be shown. Those that are known already are brought up to date meanwhile. */
  async function open() {
    const coming = withErrorToast(request()).then(take)
    if (!found.value) await coming
    return found.value !== undefined
  }

  function take(reply: Reply<{ list?: Row[] | null } | null> | false) {
    if (!reply || reply.code !== 1) return
    const rows = arrayOrEmpty(reply.data?.list).map(read)
    found.value = rows.map((row) => ({ notes: [`NO.${row.id}`], ...row })).filter(({ id }) => id)
  }

  // What was applied when the phone closed the app comes off this order, too.
  onBeforeSubmit(async () => wanted.value.length && !found.value && take(await request()))

  return reactive({
    all,
    applied,
    ids,
    cents: computed(() => worth(applied.value)),
    prepare,
    open,
    toggle({ id }: CouponEntry) {
      wanted.value = ids.value.includes(id) ? ids.value.filter((one) => one !== id) : [...ids.value, id]
    },
  })
}
