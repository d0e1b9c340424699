import { shallowRef } from 'vue'
import { api } from '@/api'
import type { AdRecord } from '@/records/public'
import { onShow } from '@/runtime'

/** A cell of the home tab, as the operator sets it up. */
export type Entry = AdRecord & { name?: string; description?: string }

/** What the home tab shows, by the slot under which the operator files it. */
export const slots = { banner: 1, carousel: 2, services: 3, startAd: 13, top: 15, chosen: 40, town: 55 } as const

/**
 * Asks once, and again at the next show as long as no answer came: the home tab lives as long as the
 * app, and one bad moment must not leave it empty until then.
 */
export function useOnce(ask: () => Promise<{ code: number }>) {
  let asked = false
  onShow(async () => {
    if (asked) return
    asked = true
    try {
      asked = (await ask()).code === 1
    } catch (error) {
      asked = false
      throw error
    }
  })
}

/** The entries of one slot, in the operator's order. */
export function useEntries(type: number) {
  const entries = shallowRef<Entry[]>([])
  useOnce(async () => {
    const reply = await api.user.AdList<Entry[] | null>({ type })
    if (reply.code === 1) entries.value = (reply.data ?? []).filter(Boolean)
    return reply
  })
  return entries
}
