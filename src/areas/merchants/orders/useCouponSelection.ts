import { computed, reactive, shallowRef } from 'vue'
import { withErrorToast, type Reply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { storage } from '@/common/storage'
import type { CouponEntry } from '@/components/pay/CouponSheet.vue'
import { onBeforeSubmit } from '@/runtime'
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
  const loadedEntries = shallowRef<CouponEntry[]>()
  const entries = computed(() => loadedEntries.value ?? [])
  const chosenIds = persist(shallowRef<CouponEntry['id'][]>([]))
  /** The coupons applied to the order. Leaves out chosen coupons that the server no longer returns. */
  const applied = computed(() => entries.value.filter(({ id }) => chosenIds.value.includes(id)))
  const appliedIds = computed(() => applied.value.map(({ id }) => id))

  /** Replaces the entries with those in the reply. If the request has failed, keeps the previous entries. */
  function updateEntries(reply: CouponListReply<Row> | false) {
    const hasFailed = !reply || reply.code !== 1
    if (hasFailed) return
    const entriesWithId = arrayOrEmpty(reply.data?.list)
      .map(toCouponEntry)
      .filter(({ id }) => id)
    loadedEntries.value = entriesWithId.map((entry) => ({ notes: [`NO.${entry.id}`], ...entry }))
  }

  /** Loads the coupons before the user opens the list. Shows no error message if the request fails. */
  async function preload() {
    const isGuest = !storage.get('token_mobile')
    if (isGuest) return
    updateEntries(await sendRequest().catch(() => false as const))
  }

  /**
   * Reloads the coupons when the user opens the list. If coupons from an earlier request can be shown, doesn't wait for
   * the reply. Returns false if the request has failed and there are no earlier coupons.
   */
  async function ensureEntriesLoaded() {
    const refresh = withErrorToast(sendRequest()).then(updateEntries)
    if (!loadedEntries.value) await refresh
    return loadedEntries.value !== undefined
  }

  // If the phone closes the app in the background, only the ids of the chosen coupons are restored afterwards. Load the
  // coupons themselves before submitting the order, so that the order includes them.
  onBeforeSubmit(async () => {
    const areCouponsMissing = chosenIds.value.length > 0 && !loadedEntries.value
    if (areCouponsMissing) updateEntries(await sendRequest())
  })

  return reactive({
    entries,
    applied,
    appliedIds,
    sumInCents: computed(() => getCouponTotalInCents(applied.value)),
    preload,
    ensureEntriesLoaded,
    toggle({ id }: CouponEntry) {
      const ids = appliedIds.value
      chosenIds.value = ids.includes(id) ? ids.filter((appliedId) => appliedId !== id) : [...ids, id]
    },
  })
}
