import { computed, reactive, shallowRef } from 'vue'
import { withErrorToast, type Reply } from '@/api'
import { arrayOrEmpty } from '@/common/coerce'
import { storage } from '@/common/storage'
import type { CouponEntry } from '@/components/pay/CouponSheet.vue'
import { onBeforeSubmit } from '@/runtime'
import { persist } from '@/runtime/persist'
import { sumCouponsInCents } from './discounts'

type CouponListReply<Row> = Reply<{ list?: Row[] | null } | null>

/**
 * Loads the user's coupons or cards, and keeps track of those that the user applies to an order:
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
  /** The chosen coupons. Leaves out coupons that the user can no longer use. */
  const applied = computed(() => entries.value.filter(({ id }) => chosenIds.value.includes(id)))
  const appliedIds = computed(() => applied.value.map(({ id }) => id))

  /** Keeps the previous entries if the request has failed. */
  function updateEntries(reply: CouponListReply<Row> | false) {
    if (!reply || reply.code !== 1) return
    const newEntries = arrayOrEmpty(reply.data?.list).map(toCouponEntry)
    loadedEntries.value = newEntries.map((entry) => ({ notes: [`NO.${entry.id}`], ...entry })).filter(({ id }) => id)
  }

  /** Loads the coupons in the background before the user needs them. Shows no error message if that fails. */
  async function preload() {
    const isGuest = !storage.get('token_mobile')
    if (isGuest) return
    updateEntries(await sendRequest().catch(() => false as const))
  }

  /**
   * Loads the current coupons before the page shows them. If the page can already show coupons from an earlier request,
   * doesn't wait for the reply. Returns false if there is nothing to show because the request has failed.
   */
  async function ensureEntriesLoaded() {
    const update = withErrorToast(sendRequest()).then(updateEntries)
    if (!loadedEntries.value) await update
    return loadedEntries.value !== undefined
  }

  // After the phone has closed the app, only the chosen ids are restored. Load the coupons, so that the order includes
  // them.
  onBeforeSubmit(async () => {
    const areCouponsMissing = chosenIds.value.length > 0 && !loadedEntries.value
    if (areCouponsMissing) updateEntries(await sendRequest())
  })

  return reactive({
    entries,
    applied,
    appliedIds,
    sumInCents: computed(() => sumCouponsInCents(applied.value)),
    preload,
    ensureEntriesLoaded,
    toggle({ id }: CouponEntry) {
      const ids = appliedIds.value
      chosenIds.value = ids.includes(id) ? ids.filter((appliedId) => appliedId !== id) : [...ids, id]
    },
  })
}
