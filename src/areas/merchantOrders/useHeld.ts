import { computed, reactive, shallowRef } from 'vue'
import { ask, type Reply } from '@/api'
import type { CouponEntry } from '@/components/pay/CouponSheet.vue'
import { worth } from './discounts'

/**
 * Coupons or cards that the user has, and those of them that he applies to an order:
 *
 *     const cards = useHeld(
 *       () => api.user.cardList<{ list?: StoredValueCard[] }>({ page: 1, status: 1 }),
 *       ({ card_no, balance }) => ({ id: card_no, money: balance }),
 *     )
 *     <CouponSheet :entries="cards.all" :chosen="cards.ids" @pick="cards.toggle" />
 */
export function useHeld<Row>(
  request: () => Promise<Reply<{ list?: Row[] | null } | null>>,
  read: (row: Row) => CouponEntry,
) {
  const all = shallowRef<CouponEntry[]>([])
  const wanted = shallowRef<CouponEntry['id'][]>([])
  const applied = computed(() => all.value.filter(({ id }) => wanted.value.includes(id)))
  const ids = computed(() => applied.value.map(({ id }) => id))

  async function load() {
    const reply = await ask(request())
    if (!reply) return
    const rows = Array.isArray(reply.data?.list) ? reply.data.list.filter(Boolean) : []
    all.value = rows.map((row) => ({ notes: [`NO.${read(row).id}`], ...read(row) })).filter(({ id }) => id)
  }

  return reactive({
    all: computed(() => all.value),
    applied,
    ids,
    cents: computed(() => worth(applied.value)),
    load,
    toggle({ id }: CouponEntry) {
      wanted.value = ids.value.includes(id) ? ids.value.filter((one) => one !== id) : [...ids.value, id]
    },
  })
}
