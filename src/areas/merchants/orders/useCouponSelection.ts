import { computed, reactive, shallowRef } from 'vue'
import type { Reply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { toast } from '@/common/feedback'
import type { CouponEntry } from '@/components/pay/CouponSheet.vue'
import { useAsyncData } from '@/components/show/useAsyncData'
import { ensureLoaded } from '@/runtime'
import { openLoginPage } from '@/runtime/login'
import { persist } from '@/runtime/persist'
import { getCouponTotalInCents } from './discounts'

type CouponListReply<Row> = Reply<{ list?: Row[] | null } | null>

/**
 * Loads the user's coupons or stored-value cards, and remembers which of them the user has applied to an order:
 *
 *     const cards = useCouponSelection(
 *       () => api.user.cardList({ page: 1, status: 1 }),
 *       ({ card_no, balance }) => ({ id: card_no, money: balance }),
 *     )
 *     <CouponSheet :entries="cards.entries" :chosen="cards.appliedIds" @choose="cards.toggle" />
 */
export function useCouponSelection<Row>(
  sendRequest: () => Promise<CouponListReply<Row>>,
  toCouponEntry: (row: Row) => CouponEntry,
) {
  const chosenIds = persist(shallowRef<CouponEntry['id'][]>([]))
  const list = useAsyncData(sendRequest, {
    transform: (data) => toCouponEntries(arrayOrEmpty(data?.list)),
    // Reload the coupons when the user returns from a payment in WeChat, to remove those that the user has just used.
    reloadOnShow: true,
    errorMessage: false,
    // If the phone closes the app in the background, only the ids of the chosen coupons are restored afterwards. An
    // order with chosen coupons therefore waits for the list.
    optional: () => !chosenIds.value.length,
  })
  const entries = computed(() => list.data ?? [])
  /** The coupons applied to the order. Leaves out chosen coupons that the server no longer returns. */
  const applied = computed(() => entries.value.filter(({ id }) => chosenIds.value.includes(id)))
  const appliedIds = computed(() => applied.value.map(({ id }) => id))

  function toCouponEntries(rows: Row[]): CouponEntry[] {
    const entriesWithId = rows.map(toCouponEntry).filter(({ id }) => id)
    return entriesWithId.map((entry) => ({ notes: [`NO.${entry.id}`], ...entry }))
  }

  /**
   * Reloads the coupons when the user opens the list. Doesn't wait for the reply if there are coupons from an earlier
   * request. Returns false and shows a message if no coupons can be loaded.
   */
  async function ensureEntriesLoaded() {
    if (list.data) {
      void list.reload()
      return true
    }
    if (!(await ensureLoaded(list.waitUntilLoaded()))) return false
    if (!list.data) toast(list.errorMessage || '网络不太好，请稍后再试')
    if (list.needsLogin) void openLoginPage()
    return Boolean(list.data)
  }

  return reactive({
    entries,
    applied,
    appliedIds,
    sumInCents: computed(() => getCouponTotalInCents(applied.value)),
    ensureEntriesLoaded,
    toggle({ id }: CouponEntry) {
      const ids = appliedIds.value
      chosenIds.value = ids.includes(id) ? ids.filter((appliedId) => appliedId !== id) : [...ids, id]
    },
  })
}
